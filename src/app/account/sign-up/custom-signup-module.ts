/*
 * Routes the empty child path to the sign-up page component, making the module suitable for lazy
 * loading.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CustomSignUpPageComponent } from './custom-sign-up-page-component';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: CustomSignUpPageComponent }])] })
export class CustomSignupModule {}
