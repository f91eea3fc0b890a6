/*
 * Bundles the account area for loading as one module: the pages below "/account", its home and
 * Facebook login.
 */
import { NgModule } from '@angular/core';
import { FacebookLoginModule } from '../api/identity/facebook-login-module';
import { CustomAccountRoutingModule } from './custom-account-routing-module';
import { AccountHomeModule } from './home/account-home-module';

@NgModule({ imports: [CustomAccountRoutingModule, AccountHomeModule, FacebookLoginModule] })
export class CustomAccountModule {}
