import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { environment } from '../core/settings/environment';

/** What stands below "/account". */
const pages: Routes = [
  {
    path: 'dashboard',
    loadChildren: () => import('./dashboard/custom-dashboard-module').then((file) => file.CustomDashboardModule),
    data: { title: `Dashboard | ${environment.vendorName}` },
  },
];

@NgModule({ imports: [RouterModule.forChild(pages)] })
export class CustomAccountRoutingModule {}
