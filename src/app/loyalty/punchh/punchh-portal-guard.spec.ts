import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { Subject } from 'rxjs';
import { InAppBrowser } from '../../api/interceptors/native/in-app-browser';
import { PageAddress } from '../../api/interceptors/page-address';
import { PunchhApiService } from '../../api/loyalty/punchh-api-service';
import { PunchhLoyaltyService } from '../../api/loyalty/punchh-loyalty-service';
import { OrderService } from '../../core/flows/orders/order-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { PunchhPortalGuard } from './punchh-portal-guard';

describe('PunchhPortalGuard', () => {
  const loadStarts = new Subject<string>();
  const close = vi.fn();
  const leaveFor = vi.fn();
  const navigateByUrl = vi.fn();
  const before = { ...settingsStore };

  // The endpoint has a query of its own, so the web test shows that it is replaced and not added
  // to.
  beforeEach(() => {
    Object.assign(settingsStore, {
      guestOnly: false,
      ssoProvider: 'PUNCHH',
      punchhUseRedirectPortal: true,
      punchhEndpoint: 'https://loyalty.example.test/authorize?client_id=CLIENT_ID',
      punchhResponseType: 'code',
      punchhClientId: 'abc',
      punchhRedirectUri: 'https://compass.example.test/oauth/callback',
    });
    // `PunchhService` injects these when it is made, but building the address uses none of them,
    // so empty objects do.
    const unused = [DialogOpener, AppStateActions, OrderService, PunchhApiService, PunchhLoyaltyService];
    TestBed.configureTestingModule({
      providers: [
        { provide: InAppBrowser, useValue: { open: () => ({ loadStarts, close }) } },
        { provide: PageAddress, useValue: { leaveFor } },
        { provide: Router, useValue: { navigateByUrl } },
        ...unused.map((service) => ({ provide: service, useValue: {} })),
      ],
    });
  });
  // A setting that `before` lacks would keep the test's value, so three get a resting value first;
  // where `before` has them, it wins.
  afterEach(() =>
    Object.assign(settingsStore, { guestOnly: undefined, punchhUseRedirectPortal: false, isMobileApp: false }, before),
  );

  it('brings the guest back from the sign-in page in the phone app', () => {
    settingsStore.isMobileApp = true;
    expect(TestBed.inject(PunchhPortalGuard).canActivate()).toBe(false);
    const way = settingsStore.punchhRedirectUri!;
    // This address contains the way back only in its query, so it must not end the sign-in.
    loadStarts.next(`https://loyalty.example.test/authorize?redirect_uri=${way}`);
    expect(navigateByUrl).not.toHaveBeenCalled();
    loadStarts.next(`${way}?code=1`);
    expect(navigateByUrl).toHaveBeenCalledExactlyOnceWith('/oauth/callback?code=1');
    expect(close).toHaveBeenCalledOnce();
  });

  it('sends the page to the sign-in page on the web, and home where nobody has an account', () => {
    settingsStore.isMobileApp = false;
    expect(TestBed.inject(PunchhPortalGuard).canActivate()).toBe(false);
    expect(leaveFor).toHaveBeenCalledWith(
      'https://loyalty.example.test/authorize?response_type=code&client_id=abc' +
        '&redirect_uri=https%3A%2F%2Fcompass.example.test%2Foauth%2Fcallback&sso=true&force_logout=true&state=localhost',
    );
    settingsStore.guestOnly = true;
    expect(TestBed.inject(PunchhPortalGuard).canActivate()).toBe(false);
    expect(navigateByUrl).toHaveBeenLastCalledWith('/');
  });
});
