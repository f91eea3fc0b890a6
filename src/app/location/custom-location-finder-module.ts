import { NgModule } from '@angular/core';
import { CustomLocationFinderRoutingModule } from './custom-location-finder-routing-module';

/** The finder, the list of all restaurants and the page of each. The site shows them under several addresses. */
@NgModule({ imports: [CustomLocationFinderRoutingModule] })
export class CustomLocationFinderModule {}
