/*
 * Shows the logout page at the empty path, where a parent route loads it.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CustomLogoutComponent } from './custom-logout-component';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: CustomLogoutComponent }])] })
export class LogoutModule {}
