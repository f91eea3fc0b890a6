/*
 * Brings in the routes of the account's home, nothing more.
 */
import { NgModule } from '@angular/core';
import { AccountHomeRoutingModule } from './account-home-routing-module';

@NgModule({ imports: [AccountHomeRoutingModule] })
export class AccountHomeModule {}
