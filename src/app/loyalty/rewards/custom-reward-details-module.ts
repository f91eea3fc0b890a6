import { NgModule } from '@angular/core';
import { CustomRewardDetailsComponent } from './custom-reward-details-component';

/** Unused: the pages import the component itself. */
@NgModule({ imports: [CustomRewardDetailsComponent], exports: [CustomRewardDetailsComponent] })
export class CustomRewardDetailsModule {}
