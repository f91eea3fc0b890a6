import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { TabsPageRoutingModule } from './tabs-page-routing-module';

/** The whole site below its one root address. */
@NgModule({ imports: [RouterModule, TabsPageRoutingModule] })
export class TabsPageModule {}
