import { NgModule } from '@angular/core';
import { CustomAccountRoutingModule } from './custom-account-routing-module';

@NgModule({ imports: [CustomAccountRoutingModule] })
export class CustomAccountModule {}
