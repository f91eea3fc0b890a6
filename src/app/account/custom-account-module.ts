import { NgModule } from '@angular/core';
import { CustomAccountRoutingModule } from './custom-account-routing-module';
import { AccountHomeModule } from './home/account-home-module';

@NgModule({ imports: [CustomAccountRoutingModule, AccountHomeModule] })
export class CustomAccountModule {}
