/*
 * Makes the sign-in page loadable as a lazy route: its empty path adds nothing to the parent's.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CustomSignInPageComponent } from './custom-sign-in-page-component';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: CustomSignInPageComponent }])] })
export class CustomSigninModule {}
