/*
 * Maps the finder, the store list and a store's page to components that are fetched when their
 * route is first visited.
 */
import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';

/**
 * The redirect has no leading slash, so it swaps only its own segment and works under whichever
 * address this module is mounted.
 */
const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () =>
      import('./finder/custom-location-finder-component').then((file) => file.CustomLocationFinderComponent),
  },
  { path: 'locations', pathMatch: 'full', redirectTo: 'location' },
  {
    path: 'location',
    pathMatch: 'full',
    loadComponent: () =>
      import('./directory/custom-location-list-component').then((file) => file.CustomLocationListComponent),
  },
  {
    path: 'location/:slug',
    loadComponent: () =>
      import('./store-page/custom-location-item-detail-component').then(
        (file) => file.CustomLocationItemDetailComponent,
      ),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class CustomLocationFinderRoutingModule {}
