/*
 * Exercises the service together with the browser half of App Check, while fetch and grecaptcha
 * are faked. One test follows a token from loading the script to a forced renewal, the other
 * covers the outcomes without a token.
 */
import { TestBed } from '@angular/core/testing';
import { AppCheckService } from './app-check-service';

describe('AppCheckService in a browser', () => {
  const app = { apiKey: 'key', appId: '1:2:web:3', projectId: 'tarvos' };
  let service: AppCheckService;
  beforeEach(() => (service = TestBed.inject(AppCheckService)));
  afterEach(() => {
    vi.unstubAllGlobals();
    document.head.querySelectorAll('script').forEach((script) => script.remove());
  });

  it('exchanges one reCAPTCHA answer for as long as the token lasts', async () => {
    const answers = ['first', 'second'].map((token) => Response.json({ token, ttl: '3600s' }));
    const fetch = vi.fn(async (_address: string, _request: RequestInit) => answers.shift()!);
    vi.stubGlobal('fetch', fetch);
    vi.stubGlobal('grecaptcha', {
      ready: (done: () => void) => done(),
      execute: async (siteKey: string) => `by ${siteKey}`,
    });

    const ready = service.initializeWithApp(app, 'site');
    // The load event is sent by hand. The plugin's browser half is imported lazily, so the script
    // element appears late; until then querySelector gives null, the callback throws and waitFor
    // tries again.
    await vi.waitFor(() => document.head.querySelector('script')!.dispatchEvent(new Event('load')));
    await ready;
    // With a ttl of 3600s the first token counts as valid for 3540 seconds, so the second call
    // makes no exchange.
    expect([await service.getAppCheckToken(), await service.getAppCheckToken()]).toEqual(['first', 'first']);
    expect(await service.refreshToken()).toBe('second');
    expect(fetch.mock.calls[0][0]).toMatch(/\/projects\/tarvos\/apps\/1:2:web:3:exchangeRecaptchaV3Token\?key=key$/);
    expect(fetch.mock.calls[0][1].body).toBe('{"recaptcha_v3_token":"by site"}');
  });

  it('has no token before it is initialised, nor after that failed', async () => {
    expect(await service.getAppCheckToken()).toBeNull();
    await expect(service.initializeWithApp(app)).rejects.toThrow('reCAPTCHA site key');
    expect(await service.healthCheck()).toBe(false);
  });
});
