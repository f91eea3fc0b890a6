/*
 * Maps the addresses of the chain-wide menu to their pages. GlobalMenuGuard stands before the menu
 * and product pages, but not before the sitemap. The router takes the first route that fits, so
 * "sitemap" would be read as a category if it came after ":category".
 */
import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { CategoryService } from '../categories/category-service';
import { CustomGlobalMenuLayoutComponent } from './custom-global-menu-layout-component';
import { GlobalMenuGuard } from './global-menu-guard';

const metatags = { robots: '' };

/** The pages of the chain-wide menu. Fixed addresses stand before those with a category. */
const routes: Routes = [
  { path: 'sitemap', loadComponent: () => import('./sitemap-component').then((file) => file.SitemapComponent) },
  {
    path: '',
    component: CustomGlobalMenuLayoutComponent,
    canActivate: [GlobalMenuGuard],
    pathMatch: 'full',
    data: { metatags },
  },
  {
    path: ':category',
    component: CustomGlobalMenuLayoutComponent,
    canActivate: [GlobalMenuGuard],
    data: { reuse: true, metatags },
  },
  ...[':category/:product', 'modal/:category/:product'].map((path) => ({
    path, // the second is that of products that ask for a dialog
    // The product page is downloaded when a guest first opens a product, not together with the
    // menu.
    loadComponent: () =>
      import('./custom-global-menu-product-layout-component').then(
        (file) => file.CustomGlobalMenuProductLayoutComponent,
      ),
    canActivate: [GlobalMenuGuard],
    data: { reuse: true, metatags },
  })),
];

@NgModule({ imports: [RouterModule.forChild(routes)], providers: [CategoryService] })
export class CustomGlobalMenuModule {}
