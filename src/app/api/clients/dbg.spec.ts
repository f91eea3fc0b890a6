/*
 * Starts a sandbox server, sends one store search to it through the app's interceptors and prints
 * the interceptor names, the response headers and the first 300 characters of the body; it asserts
 * nothing, so it fails when a step throws or times out.
 */
import {
  HTTP_INTERCEPTORS,
  HttpClient,
  provideHttpClient,
  withFetch,
  withInterceptorsFromDi,
} from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { environment } from '../../core/settings/environment';
import { settingsStore } from '../../core/settings/settings-store';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { provideInterceptors } from '../interceptors/interceptor-chain';
import { firstValueFrom } from 'rxjs';
it('x', async () => {
  const sandbox = await RunningSandbox.start();
  // The sandbox's address is known once it runs, and stands last to win over the environment's
  // own.
  Object.assign(settingsStore, environment, { apiBaseUrl: `${sandbox.address}/api` });
  TestBed.configureTestingModule({
    providers: [provideHttpClient(withFetch(), withInterceptorsFromDi()), provideInterceptors(), provideAppStore()],
  });
  console.log(
    settingsStore.supportsAPIv5,
    (TestBed.inject(HTTP_INTERCEPTORS) as any[]).map((i) => i.constructor.name),
  );
  const r = await firstValueFrom(
    TestBed.inject(HttpClient).get(`${sandbox.address}/api/stores/near?lat=40.06&long=-82.94&radius=20&limit=6`, {
      observe: 'response',
    }),
  );
  console.log(r.headers.keys(), JSON.stringify(r.body).slice(0, 300));
  sandbox.stop();
});
