import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CustomLocationRoutingModule } from './custom-location-routing-module';

/** Everything that belongs to one store. */
@NgModule({ imports: [RouterModule, CustomLocationRoutingModule] })
export class CustomLocationModule {}
