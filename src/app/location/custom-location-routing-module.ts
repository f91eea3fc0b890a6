/*
 * Loads one menu module for a store's whole menu and for a single category; `key` in the route
 * data tells the two apart.
 */
import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';

const menu = () => import('../menu/store-menu/custom-menu-module').then((file) => file.CustomMenuModule);

const routes: Routes = [
  { path: ':slug/menu/:category', loadChildren: menu, data: { key: 'menu' } },
  { path: ':slug/menu', loadChildren: menu, data: { key: 'menu_all' } },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class CustomLocationRoutingModule {}
