/*
 * Opens two pages through the router and checks that each causes one HEAD request to the API host,
 * without the "/api" segment and without the query. The HTTP backend is a testing one, so the
 * answers are given by hand.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { settingsStore } from '../../../core/settings/settings-store';
import { provideAppStore } from '../../../core/state/store/provide-app-store';
import { CloudflareNotifyService } from './cloudflare-notify-service';

@Component({ template: '' })
class Page {}

it('tells the API host about each page, and goes on after a failure', async () => {
  // Has to happen before the service is injected, since its constructor reads these settings and
  // otherwise never subscribes.
  Object.assign(settingsStore, {
    apiBaseUrl: 'https://api.example.test/api',
    isMobileApp: true,
    notifyCloudflareOnRouteChange: true,
  });
  const routes = provideRouter([{ path: '**', component: Page }]);
  TestBed.configureTestingModule({
    providers: [provideHttpClient(), provideHttpClientTesting(), provideAppStore(), routes],
  });
  TestBed.inject(CloudflareNotifyService);
  for (const address of ['/menu/mains?token=1', '/order/my-bag']) {
    await TestBed.inject(Router).navigateByUrl(address);
    const notice = TestBed.inject(HttpTestingController).expectOne({ method: 'HEAD' });
    expect(notice.request.url).toBe(`https://api.example.test${address.split('?')[0]}`);
    // The first notice fails as well, so the second round shows that an error doesn't end the
    // subscription to the router.
    notice.flush(null, { status: 404, statusText: 'No such page' });
  }
});
