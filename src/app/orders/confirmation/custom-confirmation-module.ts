import { NgModule } from '@angular/core';
import { CustomConfirmationRoutingModule } from './custom-confirmation-routing-module';

/** The page after a placed order, loaded with its address. */
@NgModule({ imports: [CustomConfirmationRoutingModule] })
export class CustomConfirmationModule {}
