/*
 * Bundles the toolkit's routes for the lazily loaded "dev" address.
 */
import { NgModule } from '@angular/core';
import { DevRoutingModule } from './dev-routing-module';

@NgModule({ imports: [DevRoutingModule] })
export class DevModule {}
