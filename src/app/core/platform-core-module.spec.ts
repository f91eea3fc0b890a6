/*
 * Checks what the options of `forRoot` lead to. The first test sends one request through the
 * interceptors of two modules, each of which notes its name and whether the app's own chain came
 * before it, and then reads the push providers from the injector. The second needs no injector: it
 * calls `forRoot` and reads the log levels back from `settingsStore`.
 */
import {
  HttpClient,
  type HttpHandler,
  type HttpInterceptor,
  type HttpRequest,
  provideHttpClient,
  withInterceptorsFromDi,
} from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { NoopPushProvider } from '../api/push/noop-push-provider';
import { PunchhModule } from '../loyalty/punchh/punchh-module';
import { QuorvaPushProviders } from './contracts/tokens';
import { PlatformCoreModule } from './platform-core-module';
import { FocusMonitorService } from './services/page/focus-monitor-service';
import { settingsStore } from './settings/settings-store';
import { provideAppStore } from './state/store/provide-app-store';

describe("a deployment's options", () => {
  // The store outlives a test, and `||=` in `forRoot` would keep levels left over from an earlier
  // one.
  afterEach(() => delete settingsStore.loggerLevels);

  it('put its interceptors around the chain, the last one first, and take a single push provider', async () => {
    const passed: string[] = [];
    const named = (name: string) =>
      class implements HttpInterceptor {
        intercept(request: HttpRequest<unknown>, next: HttpHandler) {
          // The header tells the two places apart: a request without it hasn't passed the app's
          // own chain yet.
          passed.push(`${name} ${request.headers.has('quorva-platform') ? 'behind' : 'before'}`);
          return next.handle(request);
        }
      };
    const pushProviders = async () => NoopPushProvider;
    TestBed.configureTestingModule({
      imports: [
        PlatformCoreModule.forRoot({ environment: {}, pushProviders, httpInterceptors: [named('A'), named('B')] }),
        PunchhModule.forRoot({ httpInterceptors: [named('C'), named('D')] }),
      ],
      providers: [
        provideHttpClient(withInterceptorsFromDi()),
        provideHttpClientTesting(),
        provideRouter([]),
        provideTranslateService(),
        provideAppStore(),
        { provide: FocusMonitorService, useValue: {} },
      ],
    });
    TestBed.inject(HttpClient).get('/menu').subscribe();
    // The request may arrive later than `subscribe` returns; `expectOne` throws until then, and
    // `waitFor` tries again.
    await vi.waitFor(() => TestBed.inject(HttpTestingController).expectOne('/menu'));
    // In both modules the list runs from its end: B then A ahead of the chain, D then C after it.
    expect(passed).toEqual(['B before', 'A before', 'D behind', 'C behind']);
    expect(TestBed.inject(QuorvaPushProviders)).toEqual([pushProviders]);
  });

  // An `undefined` list takes the default of `forRoot`, hence error and fatal in the first case;
  // in the last, the setting wins over the list.
  it.each([
    [undefined, undefined, ['error', 'fatal']],
    [undefined, ['warn'], ['warn']],
    ['all', ['warn'], 'all'],
  ])('with the setting %s and the levels %s log %s', (setting, loggerLevels, levels) => {
    PlatformCoreModule.forRoot({ environment: { loggerLevels: setting }, loggerLevels });
    expect(settingsStore.loggerLevels).toEqual(levels);
  });
});
