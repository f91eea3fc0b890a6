/*
 * Runs the web sign-in from `FacebookService` through `FacebookLoginModule` against a stubbed `FB`
 * object, once completed and once closed by the guest.
 */
import { TestBed } from '@angular/core/testing';
import { TemplateService } from '../../core/services/page/template-service';
import { settingsStore } from '../../core/settings/settings-store';
import { FacebookLoginModule } from './facebook-login-module';
import { FacebookService } from './facebook-service';

it("signs in through Facebook's window on the web, unless the guest closes it", async () => {
  Object.assign(settingsStore, { isMobileApp: false, facebookAppId: '123456789012345' });
  // Each login takes the next answer off this list, so the order sets the outcome: first a
  // session, then the null that ends in a rejection.
  const answers = [{ authResponse: { accessToken: 'token', userID: '9' } }, { authResponse: null }];
  const init = vi.fn();
  vi.stubGlobal('FB', {
    init,
    login: (done: (answer: unknown) => void) => done(answers.shift()),
    api: (_path: string, _query: object, done: (profile: object) => void) => done({ first_name: 'Ida' }),
  });
  TestBed.configureTestingModule({
    imports: [FacebookLoginModule],
    providers: [{ provide: TemplateService, useValue: { loadScript: async () => ({ loaded: true }) } }],
  });
  const facebook = TestBed.inject(FacebookService);
  expect(await facebook.handleLogin()).toMatchObject({
    provider: 'FACEBOOK',
    id: '9',
    authToken: 'token',
    firstName: 'Ida',
  });
  await expect(facebook.handleLogin()).rejects.toThrow('not completed');
  // Two sign-ins but one `init`: the set-up with the app id must not be repeated.
  expect(init).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ appId: '123456789012345' }));
  vi.unstubAllGlobals();
});
