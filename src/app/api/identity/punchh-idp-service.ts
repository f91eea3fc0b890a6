import { HttpClient } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { SsoProvider } from '../../core/contracts/sso-provider';
import { AppleSignIn } from '../../core/models/providers/apple-sign-in';
import type { Credentials, SocialCredentials } from '../../core/models/guests/credentials';
import { SsoProviderType } from '../../core/models/enumerations';
import type { PasswordChange } from '../../core/models/guests/password-change';
import type { ProviderProfile } from '../../core/models/providers/provider-profile';
import { PunchhAuthResponse } from '../../core/models/providers/punchh-auth-response';
import { PunchhUser } from '../../core/models/providers/punchh-user';
import { SocialLogin } from '../../core/models/providers/social-login';
import { User } from '../../core/models/guests/user';
import type { UserProfile } from '../../core/models/guests/user-profile';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { SessionStateActions } from '../../core/state/session-state-actions';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import { LoggerService } from '../../core/util/logger-service';
import { ApiHelper } from '../request/api-helper';
import type { PunchhSignInAnswer, PunchhUserAnswer } from './proxy-answers';
import { punchhPasswordBody, punchhUserBody } from './punchh-user-body';

/**
 * Guests who sign in with their loyalty account. Each sign-in is followed by one at the ordering service, which keeps a
 * classic account behind the loyalty token; the signed-in `User` is that account with the loyalty tokens on it.
 */
@Injectable({ providedIn: 'root' })
export class PunchhIDPService implements SsoProvider {
  private readonly httpClient = inject(HttpClient);
  private readonly apiHelper = inject(ApiHelper);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly sessionStateActions = inject(SessionStateActions);
  private readonly stateDispatcher = inject(StateDispatcher);
  private readonly loggerService = inject(LoggerService).for('PunchhIDPService');

  constructor() {
    if (settingsStore.supportsAPIv5 && !settingsStore.production) {
      this.loggerService.warn('PunchhIDPService endpoints are deprecated in api v5');
    }
  }

  getProvider(): string {
    return SsoProviderType.PUNCHH;
  }

  /** Creates the loyalty account only. */
  async createUserAPI(signUp: unknown, challengeResponse?: string | null): Promise<PunchhAuthResponse> {
    return new PunchhAuthResponse(
      await this.send('post', '/punchhv2/create', signUp, { challenge_response: challengeResponse }),
    );
  }

  createUser(signUp: unknown, challengeResponse?: string | null): Promise<User>;
  createUser(
    signUp: unknown,
    challengeResponse: string | null | undefined,
    accountOnly: true,
  ): Promise<PunchhAuthResponse>;
  async createUser(
    signUp: unknown,
    challengeResponse?: string | null,
    accountOnly = false,
  ): Promise<User | PunchhAuthResponse> {
    const answer = await this.createUserAPI(signUp, challengeResponse);
    if (accountOnly) return answer;
    const { oauth, user } = answer;
    this.rememberLoyaltyUser(user);
    const account = await this.classicAccount(oauth?.access_token, user?.phone);
    return new User({ ...account, access_token: oauth?.access_token, refresh_token: oauth?.refresh_token });
  }

  async login(credentials: Credentials, challengeResponse?: string | null): Promise<User> {
    const { code, email, password } = credentials;
    const query = {
      ...(code && { redirect_uri: settingsStore.punchhRedirectUri, code }),
      challenge_response: challengeResponse,
    };
    const answer = await this.send<PunchhSignInAnswer>('post', '/punchhv2/login', { user: { email, password } }, query);
    this.rememberLoyaltyUser(answer.user);
    const { token, refresh_token } = answer.access_token;
    const account = await this.classicAccount(token, answer.user?.phone);
    const profiles = { loyaltyProfile: new PunchhUser(answer.user), idpProfile: new PunchhUser(answer.user) };
    return new User({ ...account, access_token: token, refresh_token, ...profiles });
  }

  async updateUser(changes: Partial<UserProfile>): Promise<ProviderProfile> {
    const { gcm_token_readability, sms_subscription } = changes;
    const user = { ...punchhUserBody(changes), gcm_token_readability, ...(sms_subscription && { sms_subscription }) };
    const answer = await this.send<PunchhUserAnswer>('put', '/punchhv2/update', { user });
    return answer.user ? new PunchhUser(answer.user) : answer;
  }

  async getUser(): Promise<PunchhUser> {
    const answer = await this.send<PunchhUserAnswer>('get', '/punchhv2/user');
    return new PunchhUser(answer.user ?? answer);
  }

  async updatePassword(change: PasswordChange): Promise<PunchhUser> {
    return new PunchhUser(await this.send('put', '/punchhv2/update', punchhPasswordBody(change)));
  }

  forgotPassword(email: string): Promise<unknown> {
    return this.send('post', '/punchhv2/password', { user: { email } });
  }

  /** Apple and Facebook go through the loyalty service first; any other record signs in to the classic account directly. */
  async getOrCreateFromSocial(login: SocialCredentials): Promise<User> {
    const answer = await this.connect(login);
    if (!answer) return this.apiHelper.authenticateWithSocial(new SocialLogin(login));
    const { oauth, user } = answer;
    const account = await this.classicAccount(oauth?.access_token, user?.phone);
    this.sessionStateActions.setOAuthToken(oauth);
    const tokens = { access_token: oauth?.access_token, refresh_token: oauth?.refresh_token };
    return new User({ ...account, ...tokens, loyalty: new PunchhUser(user), idpProfile: new PunchhUser(user) });
  }

  async connectWithFacebook(login: unknown): Promise<PunchhAuthResponse> {
    return new PunchhAuthResponse(await this.send('post', '/punchhv2/facebook', login));
  }

  async connectWithApple(login: unknown): Promise<PunchhAuthResponse> {
    return new PunchhAuthResponse(await this.send('post', '/apple/signin', login));
  }

  connectWithGoogle(): Promise<never> {
    return Promise.reject({ error: 'Google SSO Not Supported' });
  }

  authWithAccessCode(): Promise<never> {
    return Promise.reject({ error: 'Not Supported for punchh' });
  }

  async refreshAuthentication(): Promise<User> {
    return new User(this.appStateSelectors.snapshot.authentication);
  }

  checkProfileInstance(profile: unknown): boolean {
    return profile instanceof PunchhUser;
  }

  logout(user: User): Promise<unknown> {
    return this.apiHelper.logout(user);
  }

  syncProfileToOlo(login: SocialLogin): Promise<User> {
    return this.apiHelper.authenticateWithSocial(login);
  }

  deleteUser(): Promise<unknown> {
    return this.send('delete', '/user');
  }

  async verifyUser(): Promise<undefined> {
    return undefined;
  }

  async confirmForgotPassword(): Promise<undefined> {
    return undefined;
  }

  async resendConfirmationCode(): Promise<undefined> {
    return undefined;
  }

  private async connect(login: SocialCredentials): Promise<PunchhAuthResponse | null> {
    if (login instanceof AppleSignIn) return this.connectWithApple(login);
    if (login.provider !== 'FACEBOOK') return null;
    return this.connectWithFacebook({ user: { facebook_access_token: login.providertoken } });
  }

  private classicAccount(token: string | undefined, phone: string | undefined): Promise<User> {
    const login = { provider: settingsStore.oauthProvider, providertoken: token, contactnumber: phone ?? '' };
    return this.apiHelper.authenticateWithSocial(new SocialLogin(login));
  }

  private rememberLoyaltyUser(user?: PunchhUser | null): void {
    this.stateDispatcher.dispatch('PUNCHH_USER', new PunchhUser(user));
  }

  /** Query values that are absent are left out. */
  private send<T>(
    method: string,
    path: string,
    body?: unknown,
    query: Record<string, string | null | undefined> = {},
  ): Promise<T> {
    const params = this.apiHelper.createParams(
      Object.entries(query).filter((pair): pair is [string, string] => Boolean(pair[1])),
    );
    return firstValueFrom(this.httpClient.request<T>(method, settingsStore.apiBaseUrl + path, { body, params }));
  }
}
