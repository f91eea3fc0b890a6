/*
 * Routes the empty child path to the page that sends a code's guest onward.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { DeeplinkWebComponent } from './deeplink-web-component';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: DeeplinkWebComponent }])] })
export class DeeplinkWebModule {}
