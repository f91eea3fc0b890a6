/*
 * Walks one guard through the phone app, the web and a deployment without Azure, changing the
 * shared settings between the steps. A subject plays the addresses that the in-app window starts
 * to load, so the test decides when the guest comes back.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { Subject } from 'rxjs';
import { AzureService } from '../../../api/identity/azure-service';
import { InAppBrowser } from '../../../api/interceptors/native/in-app-browser';
import { PageAddress } from '../../../api/interceptors/page-address';
import { settingsStore } from '../../settings/settings-store';
import { AppStateSelectors } from '../../state/app-state-selectors';
import { AzureGuardService } from './azure-guard-service';

it('brings guests of the phone app back from the hosted pages, and sends those of the web there', () => {
  // The settings are one object shared by all code, so a copy is kept to put them back at the end.
  const before = { ...settingsStore };
  const back = 'https://compass.example.test/account/callback';
  Object.assign(settingsStore, { azure: true, isMobileApp: true, azureRedirectUri: back });
  const loadStarts = new Subject<string>();
  const [close, leaveFor, navigateByUrl] = [vi.fn(), vi.fn(), vi.fn()];
  // The return address also stands in the query here, which must not count as having come back.
  const hosted = `https://sign-in.example.test/?redirect_uri=${back}`;
  TestBed.configureTestingModule({
    providers: [
      { provide: AppStateSelectors, useValue: { snapshot: {} } },
      { provide: AzureService, useValue: { redirectUri: () => hosted } },
      { provide: InAppBrowser, useValue: { open: () => ({ loadStarts, close }) } },
      { provide: PageAddress, useValue: { leaveFor } },
      { provide: Router, useValue: { navigateByUrl } },
    ],
  });
  const guard = TestBed.inject(AzureGuardService);
  expect(guard.canActivate({ data: {} })).toBe(false);
  loadStarts.next(hosted);
  expect(close).not.toHaveBeenCalled();
  // The route keeps path and query but drops the origin, so the code reaches the app's own
  // callback page.
  loadStarts.next(`${back}?code=1`);
  expect(navigateByUrl).toHaveBeenCalledExactlyOnceWith('/account/callback?code=1');
  expect(close).toHaveBeenCalledOnce();

  // The guard reads the settings on each call, so the same instance now takes the web's way.
  settingsStore.isMobileApp = false;
  expect(guard.canActivate({ data: {} })).toBe(false);
  expect(leaveFor).toHaveBeenCalledWith(hosted);
  settingsStore.azure = false;
  expect(guard.canActivate({ data: {} })).toBe(true);
  Object.assign(settingsStore, before);
});
