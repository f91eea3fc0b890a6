/*
 * Maps the empty child path to the reward history page, ready for a parent route to load.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CustomRewardHistoryComponent } from './custom-reward-history-component';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: CustomRewardHistoryComponent }])] })
export class CustomHistoryModule {}
