import type { HttpHeaders } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { SignInOptions, SsoProvider } from '../../core/contracts/sso-provider';
import type { AuthToken } from '../../core/models/guests/auth-token';
import type { Credentials, SocialCredentials } from '../../core/models/guests/credentials';
import { SsoProviderType } from '../../core/models/enumerations';
import { OAuthToken } from '../../core/models/guests/oauth-token';
import type { PasswordChange } from '../../core/models/guests/password-change';
import { PendingConfirmation } from '../../core/models/guests/pending-confirmation';
import { User } from '../../core/models/guests/user';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { SessionIdentity } from '../../core/state/session-identity';
import { SessionStateActions } from '../../core/state/session-state-actions';
import { failureStatus } from '../../core/util/failures';
import { loadCipher } from '../../core/util/session-cipher';
import { ApiHelper } from '../request/api-helper';
import type { QuorvaRequestOptions } from '../request/quorva-request-options';
import {
  type ProfileContext,
  newAccountBody,
  profileChangeBody,
  pushTokenFields,
  socialBody,
  withoutEmptyFields,
} from './profile-bodies';
import { endsSoon } from './session-token';

const READ: [string, string][] = [
  ['ui-cache-ttl', '600'],
  ['ui-cache-key', 'quorva-user'],
];
const STORE: [string, string][] = [...READ, ['ui-update-cache', '1']];

/**
 * The platform's own accounts. A sign-in answers a short-lived session token with a refresh token; the session travels as
 * bearer (`IdpAuthInterceptor`), so no operation here names the guest.
 */
@Injectable({ providedIn: 'root' })
export class ProfileApiService implements SsoProvider {
  private readonly apiHelper = inject(ApiHelper);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly sessionStateActions = inject(SessionStateActions);
  private readonly sessionIdentity = inject(SessionIdentity);
  private bundleIdentifier?: string;

  constructor() {
    if (settingsStore.isMobileApp) void this.readBundleIdentifier();
  }

  getProvider(): string {
    return SsoProviderType.QUORVA;
  }

  async verifyUser(details: unknown): Promise<User> {
    return new User(
      await this.send('post', '/profiles/verify', { headers: this.headers(STORE), body: withoutEmptyFields(details) }),
    );
  }

  async login(credentials: Credentials, challengeResponse?: string | null, options?: SignInOptions): Promise<User> {
    const wishes = Object.entries(options?.headers ?? {}).map(([name, value]): [string, string] => [
      name,
      String(value),
    ]);
    const context = this.context();
    const pushTokens: Record<string, unknown> = pushTokenFields(null, context);
    delete pushTokens['externalAccounts'];
    const body = {
      email: credentials?.login || credentials?.email,
      password: credentials?.password,
      basketId: context.basketId,
      ...pushTokens,
    };
    const headers = this.headers([...STORE, ...wishes]);
    return new User(
      await this.send('post', '/profiles/login', { headers, params: this.challenge(challengeResponse), body }),
    );
  }

  async createUser(signUp: object, challengeResponse?: string | null): Promise<User | PendingConfirmation> {
    const body = newAccountBody(signUp, this.context());
    const answer = await this.send<Partial<User & PendingConfirmation> | null>('post', '/profiles', {
      headers: this.headers(STORE),
      params: this.challenge(challengeResponse),
      body,
    });
    const { userId, deliveryMedium } = answer ?? {};
    return deliveryMedium ? new PendingConfirmation({ userId, deliveryMedium }) : new User(answer);
  }

  async updateUser(changes: object): Promise<User> {
    return new User(
      await this.send('put', '/profiles', {
        headers: this.headers(STORE),
        body: profileChangeBody(changes, this.context()),
      }),
    );
  }

  /**
   * Renews the session when it ends within a minute, or when the server has refused its token: the device's clock may be
   * wrong. Every caller at that time shares the one renewal.
   */
  async refreshAuthentication(refusedToken?: string | null): Promise<User> {
    const held = this.appStateSelectors.snapshot.authenticationOauth;
    if (!held) return Promise.reject();
    if (held.token === refusedToken || endsSoon(held, Date.now())) {
      const session = this.sessionIdentity.current;
      const answer = await this.send<AuthToken>('post', '/profiles/refresh', { body: {}, share: true });
      if (this.sessionIdentity.current === session) this.keepSession(new OAuthToken(answer));
    }
    return this.appStateSelectors.snapshot.authentication as User;
  }

  async authWithAccessCode(code: string, redirectUri: string): Promise<User> {
    const params = this.apiHelper.createParams([
      ['code', code],
      ['redirect_uri', redirectUri],
    ]);
    return new User(await this.send('get', '/cognito/authorization', { headers: this.headers(READ), params }));
  }

  async getUser(_user?: User | null, fresh = false): Promise<User> {
    return new User(await this.send('get', '/profiles', { headers: this.headers(fresh ? STORE : READ) }));
  }

  async updatePassword(change: PasswordChange): Promise<User> {
    const body = { currentPassword: change.currentpassword, newPassword: change.newpassword };
    await this.send('post', '/profiles/changepassword', { body });
    return new User(this.appStateSelectors.snapshot.authentication);
  }

  forgotPassword(email: string): Promise<unknown> {
    return this.send('post', '/profiles/resetpassword', { body: { email } });
  }

  confirmForgotPassword(details: unknown): Promise<unknown> {
    return this.send('post', '/profiles/confirmresetpassword', { body: details });
  }

  resendConfirmationCode(email: string): Promise<unknown> {
    return this.send('post', '/profiles/resendConfirmationCode', { body: { email } });
  }

  async getOrCreateFromSocial(login: SocialCredentials, phone?: string | null): Promise<User> {
    return new User(
      await this.send('post', '/profiles/sso', {
        headers: this.headers(STORE),
        body: socialBody(login, phone, this.context()),
      }),
    );
  }

  connectWithFacebook(login: SocialCredentials): Promise<User> {
    return this.getOrCreateFromSocial(login);
  }

  connectWithApple(login: SocialCredentials): Promise<User> {
    return this.getOrCreateFromSocial(login);
  }

  connectWithGoogle(login: SocialCredentials): Promise<User> {
    return this.getOrCreateFromSocial(login);
  }

  /** Never: the loyalty provider then builds its own record from the signed-in guest. */
  checkProfileInstance(): boolean {
    return false;
  }

  /** The device forgets the session meanwhile, so these requests carry it themselves. */
  async logout(): Promise<unknown> {
    const held = new OAuthToken(this.appStateSelectors.snapshot.authenticationOauth ?? {});
    const body = withoutEmptyFields(pushTokenFields(null, this.context()));
    const bearing = (token?: string | null) => this.headers([['Authorization', `Bearer ${token}`]]);
    const end = ({ token }: OAuthToken) =>
      this.send('delete', '/profiles/logout', { headers: bearing(token).set('ui-cache-clear', '1'), body });
    try {
      return await end(held);
    } catch (failure) {
      if (failureStatus(failure) !== 401) throw failure;
      await loadCipher(); // the token has run out, but its refresh token would live on
      const headers = bearing(held.getRefreshToken());
      return end(new OAuthToken(await this.send('post', '/profiles/refresh', { headers, body: {} })));
    }
  }

  async syncProfileToOlo(): Promise<undefined> {
    return undefined;
  }

  deleteUser(): Promise<unknown> {
    return this.send('delete', '/profiles');
  }

  /** The callers of one shared renewal all come here with the same token. */
  private keepSession(token: OAuthToken): void {
    const { authentication, authenticationOauth } = this.appStateSelectors.snapshot;
    if (token.token === authenticationOauth?.token) return;
    if (authentication) {
      const user = new User(authentication);
      user.authToken = token;
      this.sessionStateActions.setUser(user);
    }
    this.sessionStateActions.setOAuthToken(token);
  }

  private context(): ProfileContext {
    const { basket, pushTokens } = this.appStateSelectors.snapshot;
    return { basketId: basket?.id, pushTokens, bundleIdentifier: this.bundleIdentifier };
  }

  private headers(pairs: [string, string][]): HttpHeaders {
    return this.apiHelper.createHeaders(pairs);
  }

  private challenge(response?: string | null) {
    return response ? this.apiHelper.createParams([['challenge_response', response]]) : undefined;
  }

  private send<T>(method: string, path: string, options: Partial<QuorvaRequestOptions> = {}): Promise<T> {
    return firstValueFrom(
      this.apiHelper.quorvaRequest<T>({ method, url: settingsStore.apiBaseUrl + path, ...options }),
    );
  }

  private async readBundleIdentifier(): Promise<void> {
    try {
      const { App } = await import('@capacitor/app');
      this.bundleIdentifier = (await App.getInfo()).id;
    } catch {
      // outside the phone's shell the app has no identifier, and push tokens do without
    }
  }
}
