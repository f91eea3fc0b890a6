/*
 * Checks the route table as a whole: each address is navigated to in a real router that holds the
 * app's routes, and the matched route is compared with the expected one. The recognise helper
 * catches the match from the router's events, before guards decide, so pages behind a sign-in can
 * be checked without one. Further tests cover addresses without a page, links that come from
 * outside, and the developers' pages in production.
 */
import { TestBed } from '@angular/core/testing';
import { type ActivatedRouteSnapshot, Router, RoutesRecognized, provideRouter } from '@angular/router';
import { AuthenticatedGuard } from '../../core/flows/guards/authenticated-guard';
import { MobileAppGuard } from '../../core/flows/guards/mobile-app-guard';
import { environment } from '../../core/settings/environment';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { GlobalMenuGuard } from '../../menu/chain-menu/global-menu-guard';
import { CompleteProfileGuard } from './guards/complete-profile-guard';
import { FROM_LINK } from './guards/page-of-link';
import { CustomDefaultNotFoundComponent } from './not-found/custom-default-not-found-component';
import { TabsPageModule } from './tabs-page-module';

/** Which row takes an address. A new page adds its addresses, and those that it must not take from others. */
const rows: [address: string, row: string][] = [
  ['/', 'menu'],
  ['/menu', 'menu'],
  ['/menu?category=drinks#drinks', 'menu'],
  ['/menu/burgers', 'menu/:category'],
  ['/menu/sitemap', 'menu/sitemap'],
  ['/menu/not-found', 'menu/not-found'],
  ['/not-found', 'not-found'],
  ['/DL/4-downtown-burgers', 'DL/:id'],
  ['/dev', 'dev'],
  ['/dev/toolkit', 'dev/toolkit'],
  ['/dev/other', '**'],
  ['/order/app-home', 'order/app-home'],
  ['/order/confirmation', 'order/confirmation'],
  ['/order/finder', 'order/:product'],
  ['/order/search/Columbus', 'order/search/:query'],
  ['/order/actions/delivery', 'order/actions/:actions'],
  ['/order/action/carryout', 'order/:handoffMode/:actions'],
  ['/order/recents', 'order/recents'],
  ['/order/favorites', 'order/favorites'],
  ['/order/my-rewards', 'order/my-rewards'],
  ['/order/my-rewards/scan', 'order/my-rewards/:openScanReciept'],
  ['/order/dashboard', 'order/dashboard'],
  ['/my-rewards', 'my-rewards'],
  ['/whats-hot', 'whats-hot'],
  ['/order/recent/order-details/123', 'order/recent/order-details/:id'],
  ['/order/one/two/three', '**'],
  ['/location', 'location'],
  ['/locations', 'location'],
  ['/location/linden-grove', 'location/:slug'],
  ['/location/linden-grove/menu', 'location/:slug/menu'],
  ['/location/linden-grove/menu/sides', 'location/:slug/menu/:category'],
  ['/location/find-a-location/pizza', 'location/find-a-location/:query'],
  ['/account/dashboard', 'account/dashboard'],
  ['/account', 'account'],
  ['/account/complete-profile', 'account/complete-profile'],
  ['/account/signup?invite=ann', 'account/signup'],
  ['/account/nothing', '**'],
  ['/menus', '**'],
];

describe('The addresses of the site', () => {
  const recognise = async (address: string, info?: string) => {
    // The type says that a leaf is found, but if the router recognises nothing, undefined is
    // returned and the expectation fails on it.
    const router = TestBed.inject(Router);
    let leaf!: ActivatedRouteSnapshot;
    const listening = router.events.subscribe((event) => {
      // Walks from the root down the first children to the deepest route. When a guard redirects,
      // the new address is recognised too and overwrites the leaf, so the last match counts.
      if (event instanceof RoutesRecognized) for (leaf = event.state.root; leaf.firstChild;) leaf = leaf.firstChild;
    });
    // The info travels with the navigation without being part of the address; guards can read it
    // there.
    await router.navigateByUrl(address, { info });
    // Ends listening with this navigation, so that a later one in the same test can't change its
    // result.
    listening.unsubscribe();
    return leaf;
  };

  beforeEach(() => {
    // The settings object outlives a test, so it is filled afresh; this also undoes the production
    // flag set by the last test.
    Object.assign(settingsStore, environment, { production: false });
    TestBed.configureTestingModule({
      providers: [
        provideRouter([{ path: '', loadChildren: () => TabsPageModule }]),
        ...[AuthenticatedGuard, GlobalMenuGuard, CompleteProfileGuard, MobileAppGuard].map((guard) => ({
          provide: guard,
          useValue: { canActivate: () => false }, // which row takes the address is known before its guards are asked
        })),
        { provide: AppStateSelectors, useValue: { snapshot: {} } },
      ],
    });
  });

  it.each(rows)('%s belongs to %s', async (address, row) => {
    const { pathFromRoot } = await recognise(address);
    // The root has no route config, and wrapper routes have an empty path; both drop out. What is
    // left is joined, so a pattern may be split among nested routes.
    // "/menu?category=drinks#drinks" gives "menu", as query and fragment take no part in matching.
    const paths = pathFromRoot.map(({ routeConfig }) => routeConfig?.path).filter(Boolean);
    expect(paths.join('/')).toBe(row);
  });

  it.each(['/order', '/no/such/page'])('%s is no page', async (address) => {
    // Compares the component, because the path alone wouldn't tell which page is shown.
    expect((await recognise(address)).component).toBe(CustomDefaultNotFoundComponent);
  });

  it('leads a link to the brand’s sites to the menu where the app has no page', async () => {
    // The same "/order" ends at the not-found page in the test above; the info passed here makes
    // the difference. menuForLink isn't among the replaced guards, so its real answer is tested.
    const { pathFromRoot } = await recognise('/order?utm_source=mail', FROM_LINK);
    expect(pathFromRoot.map(({ routeConfig }) => routeConfig?.path)).toContain('menu');
  });

  it('names a page that does not exist, and keeps the developers’ pages out of production', async () => {
    // Has to be set before navigating, as beforeEach has just turned it off. With it off, the
    // table above expects "/dev" to have a route of its own.
    settingsStore.production = true;
    const { data } = await recognise('/dev');
    // The title is put together in CustomNotFoundModule from the vendor name in the environment,
    // so a change of that name changes this text.
    expect(data['title']).toBe("Page Not Found | Tarvo's");
    expect(data['metatags']).toEqual({ description: '', keywords: '' });
  });
});
