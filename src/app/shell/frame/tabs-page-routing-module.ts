import { Injector, NgModule, inject } from '@angular/core';
import { type CanMatchFn, type Route, RouterModule, type Routes, type UrlSegment } from '@angular/router';
import { AuthenticatedGuard } from '../../core/flows/guards/authenticated-guard';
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
  // Nothing stands at this address itself; its table would take it all the same and show an empty page.
  { path: 'order', pathMatch: 'full', loadChildren: notFound },
  {
    path: '',
    // Asked first, since every other address would else wait for this module, too.
    canMatch: [(_: Route, [first, ...rest]: UrlSegment[]) => /^locations?$/.test(first?.path) && rest.length < 2],
    loadChildren: () =>
      import('../../location/custom-location-finder-module').then((file) => file.CustomLocationFinderModule),
  },
  {
    path: 'location',
    loadChildren: () => import('./custom-location-module').then((file) => file.CustomLocationModule),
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
  {
    path: 'whats-hot',
    loadComponent: () => import('../../loyalty/messages/whats-hot-component').then((file) => file.WhatsHotComponent),
    data: { title: `What's Hot | ${environment.vendorName}` },
  },
  {
    path: 'my-rewards',
    loadChildren: () => import('../../loyalty/hub/custom-recent-module').then((file) => file.CustomRecentModule),
    canActivate: [AuthenticatedGuard],
    data: { title: `My Rewards  | ${environment.vendorName}` },
  },
  {
    path: 'paused',
    loadComponent: () => import('./kiosk-paused-component').then((file) => file.KioskPausedComponent),
    canMatch: [() => !!environment.isKiosk],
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

/** Whether a path lies in one of the app's sections. The brand's site has others, such as "/news". */
export const isInApp = (path: string): boolean =>
  ['locations', ...pages.map((page) => page.path)].some((section) => section && `${path}/`.startsWith(`/${section}/`));

const keepToKiosk: CanMatchFn = (_, segments) => {
  if (!environment.isKiosk) return true;
  const injector = inject(Injector);
  return import('./guards/kiosk-guard').then((file) => injector.get(file.KioskGuard).canMatch(segments));
};

@NgModule({
  imports: [RouterModule.forChild([{ path: '', component: TabsComponent, canMatch: [keepToKiosk], children: pages }])],
})
export class TabsPageRoutingModule {}
