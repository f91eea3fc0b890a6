import { NgModule, inject } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { environment } from '../../core/settings/environment';
import { CustomGlobalMenuModule } from '../../menu/chain-menu/custom-global-menu-module';
import { GlobalMenuGuard } from '../../menu/chain-menu/global-menu-guard';
import { DevOnlyGuard } from './guards/dev-only-guard';
import { TabsComponent } from './tabs-component';

const notFound = () => import('./not-found/custom-not-found-module').then((file) => file.CustomNotFoundModule);
const noRobots = { metatags: { robots: '' } };

/** Every page is a child of the frame. The first row that takes an address wins: fixed addresses stand before parameters. */
const pages: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'menu' },
  // Nothing stands at these addresses themselves; their tables would take them all the same and show an empty page.
  ...['location', 'order', 'account'].map((path) => ({ path, pathMatch: 'full' as const, loadChildren: notFound })),
  {
    path: 'location',
    loadChildren: () => import('../../location/custom-location-module').then((file) => file.CustomLocationModule),
    data: noRobots,
  },
  {
    path: 'order',
    loadChildren: () => import('./custom-order-module').then((file) => file.CustomOrderModule),
    data: noRobots,
  },
  {
    path: 'account',
    loadChildren: () => import('../../account/custom-account-module').then((file) => file.CustomAccountModule),
    data: noRobots,
  },
  { path: 'menu/not-found', loadChildren: notFound },
  {
    path: 'menu',
    loadChildren: () => CustomGlobalMenuModule, // most visits begin here: it comes with the first download
    canActivate: [GlobalMenuGuard],
    data: { breadcrumb: 'Menu' },
  },
  { path: 'not-found', loadChildren: notFound, data: noRobots },
  {
    path: 'DL/:id',
    loadChildren: () => import('../start/deep-links/deeplink-web-module').then((file) => file.DeeplinkWebModule),
  },
  {
    path: 'dev',
    loadChildren: () => import('./toolkit/dev-module').then((file) => file.DevModule),
    canMatch: [() => inject(DevOnlyGuard).canActivate()], // refused, the address is unknown; no blank page to a direct link
    data: { title: `UI Toolkit | ${environment.vendorName}` },
  },
  { path: '**', loadChildren: notFound, data: { title: `Page Not Found | ${environment.vendorName}` } },
];

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: TabsComponent, children: pages }])] })
export class TabsPageRoutingModule {}
