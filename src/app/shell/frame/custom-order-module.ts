/*
 * Wraps the routes of the order pages in one module.
 */
import { NgModule } from '@angular/core';
import { CustomOrderRoutingModule } from './custom-order-routing-module';

@NgModule({ imports: [CustomOrderRoutingModule] })
export class CustomOrderModule {}
