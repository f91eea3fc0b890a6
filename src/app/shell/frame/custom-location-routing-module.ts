/*
 * Maps the finder, a store's menu and its product pages to modules that load when an address first
 * needs them. Several addresses share one loader, and the row's data tells them apart where that
 * matters.
 */
import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { environment } from '../../core/settings/environment';

const finder = () =>
  import('../../location/custom-location-finder-module').then((file) => file.CustomLocationFinderModule);
const finderData = {
  title: `Online Ordering | ${environment.vendorName}`,
  metatags: { description: "Order Tarvo's today!", keywords: "Tarvo's", robots: 'index, follow' },
};

const menu = () => import('../../menu/store-menu/custom-menu-module').then((file) => file.CustomMenuModule);
const product = () => import('../../menu/product-page/custom-product-module').then((file) => file.CustomProductModule);

/**
 * Rows without pathMatch match by prefix, so the longer addresses stand first: ":slug/menu" would
 * also match the beginning of "elm/menu/sides/fries", which belongs to the product page.
 */
const routes: Routes = [
  ...['', 'find-a-location', 'find-a-location/:query'].map((path) => ({
    path,
    pathMatch: 'full' as const, // a store's menu must not wait for the finder
    loadChildren: finder,
    data: finderData,
  })),
  { path: ':slug/menu/:category/:product/:basketProductId', loadChildren: product },
  { path: ':slug/menu/:category/:product', loadChildren: product },
  { path: ':slug/modal/:category/:product', loadChildren: product }, // of products that ask for a dialog
  { path: ':slug/menu/:category', loadChildren: menu, data: { key: 'menu' } },
  { path: ':slug/menu', loadChildren: menu, data: { key: 'menu_all' } },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class CustomLocationRoutingModule {}
