import { NgModule } from '@angular/core';
import { CustomRewardDetailsComponent } from './custom-reward-details-component';

@NgModule({ imports: [CustomRewardDetailsComponent], exports: [CustomRewardDetailsComponent] })
export class CustomRewardDetailsModule {}
