/*
 * Joins the hub page's child route with the punchh dialogs; it declares nothing of its own.
 */
import { NgModule } from '@angular/core';
import { PunchhComponentsModule } from '../punchh/punchh-components-module';
import { CustomRecentRoutingModule } from './custom-recent-routing-module';

@NgModule({ imports: [CustomRecentRoutingModule, PunchhComponentsModule] })
export class CustomRecentModule {}
