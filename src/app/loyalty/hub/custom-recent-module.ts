import { NgModule } from '@angular/core';
import { CustomRecentRoutingModule } from './custom-recent-routing-module';

@NgModule({ imports: [CustomRecentRoutingModule] })
export class CustomRecentModule {}
