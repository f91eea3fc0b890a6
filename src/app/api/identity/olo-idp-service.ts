import { HttpClient, HttpParams } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { SsoProvider } from '../../core/contracts/sso-provider';
import { ContactDetails } from '../../core/models/guests/contact-details';
import { ContactOptions } from '../../core/models/guests/contact-options';
import { SsoProviderType } from '../../core/models/enumerations';
import { Login } from '../../core/models/guests/login';
import type { PasswordChange } from '../../core/models/guests/password-change';
import { SignUp } from '../../core/models/guests/sign-up';
import type { SocialLogin } from '../../core/models/providers/social-login';
import { User } from '../../core/models/guests/user';
import type { UserProfile } from '../../core/models/guests/user-profile';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { apiPath } from '../../core/util/addresses/api-path';
import { ApiHelper } from '../request/api-helper';

/**
 * Classic guest accounts, which the ordering service keeps and addresses by their `authtoken`. Deployments with another
 * provider still use it for the classic account behind their guest.
 */
@Injectable({ providedIn: 'root' })
export class OloIDPService implements SsoProvider {
  private readonly httpClient = inject(HttpClient);
  private readonly apiHelper = inject(ApiHelper);
  private readonly appStateSelectors = inject(AppStateSelectors);

  getProvider(): string {
    return SsoProviderType.OLO;
  }

  /** Classic accounts need no confirmation. */
  async verifyUser(): Promise<undefined> {
    return undefined;
  }

  async login(credentials: unknown, challengeResponse?: string | null): Promise<User> {
    if (!(credentials instanceof Login)) return Promise.reject({ error: 'login must be instanceof Login' });
    const params = challengeResponse
      ? new HttpParams({ fromObject: { challenge_response: challengeResponse } })
      : undefined;
    const answer = await firstValueFrom(
      this.httpClient.post<{ user: User }>(`${this.users}/authenticate`, credentials, { params }),
    );
    return new User(answer.user);
  }

  async createUser(signUp: unknown): Promise<User> {
    if (!(signUp instanceof SignUp)) return Promise.reject({ error: 'create must be instanceof SignUp' });
    return new User(await firstValueFrom(this.httpClient.post<User>(`${this.users}/create`, signUp)));
  }

  async updateUser(changes: UserProfile, user: User): Promise<User> {
    const { firstname, lastname, emailaddress, contactnumber } = changes;
    const body = { firstname, lastname, emailaddress, ...(contactnumber ? { contactnumber } : {}) };
    return new User(await firstValueFrom(this.httpClient.put<User>(this.account(user), body)));
  }

  async refreshAuthentication(): Promise<User> {
    return new User(this.appStateSelectors.snapshot.authentication);
  }

  async getUser(user?: User | null): Promise<User> {
    return new User(await firstValueFrom(this.httpClient.get<User>(this.account(user))));
  }

  updatePassword(change: PasswordChange, user: User): Promise<unknown> {
    return firstValueFrom(this.httpClient.post(`${this.account(user)}/password`, change));
  }

  forgotPassword(email: string): Promise<unknown> {
    return firstValueFrom(this.httpClient.post(`${this.users}/forgotpassword`, { emailaddress: email }));
  }

  getOrCreateFromSocial(login: SocialLogin): Promise<User> {
    return this.apiHelper.authenticateWithSocial(login);
  }

  connectWithFacebook(login: SocialLogin): Promise<User> {
    return this.apiHelper.authenticateWithSocial(login);
  }

  connectWithApple(): Promise<never> {
    return Promise.reject({ error: 'connectWithApple Not Supported for OLO IDP' });
  }

  connectWithGoogle(login: SocialLogin): Promise<User> {
    return this.apiHelper.authenticateWithSocial(login);
  }

  authWithAccessCode(): Promise<never> {
    return Promise.reject({ error: 'authWithAccessCode Not Supported for OLO IDP' });
  }

  checkProfileInstance(profile: unknown): boolean {
    return profile instanceof User;
  }

  logout(user: User): Promise<unknown> {
    return this.apiHelper.logout(user);
  }

  async syncProfileToOlo(): Promise<User | undefined> {
    return this.appStateSelectors.snapshot.authentication ?? undefined;
  }

  async deleteUser(): Promise<unknown> {
    const user = this.appStateSelectors.snapshot.authentication;
    if (!user?.authtoken) return Promise.reject('No auth token found!');
    return firstValueFrom(this.httpClient.delete(`${this.account(user)}/account`));
  }

  async confirmForgotPassword(): Promise<undefined> {
    return undefined;
  }

  async resendConfirmationCode(): Promise<undefined> {
    return undefined;
  }

  async contactOptions(user: User): Promise<ContactOptions> {
    return new ContactOptions(
      await firstValueFrom(this.httpClient.get<ContactOptions>(`${this.account(user)}/contactoptions`)),
    );
  }

  updateContactOptions(user: User, options: unknown): Promise<unknown> {
    return firstValueFrom(this.httpClient.put(`${this.account(user)}/contactoptions`, options));
  }

  async contactDetails(user: User): Promise<ContactDetails> {
    return new ContactDetails(
      await firstValueFrom(this.httpClient.get<ContactDetails>(`${this.account(user)}/contactdetails`)),
    );
  }

  async updateContactDetails(user: User, details: ContactDetails): Promise<ContactDetails> {
    return new ContactDetails(
      await firstValueFrom(this.httpClient.put<ContactDetails>(`${this.account(user)}/contactdetails`, details)),
    );
  }

  private get users(): string {
    return `${settingsStore.apiBaseUrl}/users`;
  }

  private account(user?: User | null): string {
    return apiPath`${this.users}/${user?.authtoken}`;
  }
}
