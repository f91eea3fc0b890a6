import { inject } from '@angular/core';
import { OloOrderingService } from '../../../../api/clients/olo-ordering-service';
import { OloIDPService } from '../../../../api/identity/olo-idp-service';
import { QuorvaLoyaltyProvider, QuorvaSSOProvider } from '../../../contracts/tokens';
import { AccountCreatedEvent } from '../../../models/events/account-created-event';
import { AccountProfile } from '../../../models/guests/account-profile';
import { AccountUpdatedEvent } from '../../../models/events/account-updated-event';
import { CognitoPendingUser } from '../../../models/providers/cognito-pending-user';
import { ContactDetails } from '../../../models/guests/contact-details';
import { ContactOptions } from '../../../models/guests/contact-options';
import { GenericTrackingEvent } from '../../../models/events/generic-tracking-event';
import type { Order } from '../../../models/orders/order';
import type { PasswordChange } from '../../../models/guests/password-change';
import { PendingConfirmation } from '../../../models/guests/pending-confirmation';
import type { ProviderProfile } from '../../../models/providers/provider-profile';
import { SocialLogin } from '../../../models/providers/social-login';
import type { User } from '../../../models/guests/user';
import type { UserProfile } from '../../../models/guests/user-profile';
import { settingsStore } from '../../../settings/settings-store';
import { tabStorage } from '../../../util/browser-storage';
import { EventStateActions } from '../../event-state-actions';
import type { StateAction } from '../state-action';
import { GuestOperationGroup } from './guest-operation-group';

/** The choices of the settings form; classic accounts take the record as it is. */
export type ContactChoices = Partial<ContactOptions & UserProfile>;

/** The guest's account: creating it, its profile and how the restaurant may reach the guest. */
export class AccountOperations extends GuestOperationGroup {
  private readonly quorvaSSOProvider = inject(QuorvaSSOProvider);
  private readonly quorvaLoyaltyProvider = inject(QuorvaLoyaltyProvider);
  private readonly oloIDPService = inject(OloIDPService);
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly eventStateActions = inject(EventStateActions);

  verifyUser(details: unknown) {
    return this.quorvaSSOProvider.verifyUser(details);
  }

  updatePassword(change: PasswordChange) {
    return this.quorvaSSOProvider.updatePassword(change, this.state.authentication);
  }

  forgotPassword(email: string): Promise<unknown> {
    return this.reported(this.quorvaSSOProvider.forgotPassword(email));
  }

  confirmForgotPassword(details: unknown): Promise<unknown> {
    return this.reported(this.quorvaSSOProvider.confirmForgotPassword(details));
  }

  resendConfirmationCode(email: string): Promise<unknown> {
    return this.reported(this.quorvaSSOProvider.resendConfirmationCode(email));
  }

  async createUser(signUp: unknown, challengeResponse?: string | null): Promise<unknown> {
    const answer = await this.quorvaSSOProvider.createUser(signUp, challengeResponse);
    if (answer instanceof CognitoPendingUser || answer instanceof PendingConfirmation) return answer;
    const action = await this.facade.authSuccess(answer as User);
    const profile = settingsStore.supportsAPIv5 ? withoutSession(answer) : null;
    this.eventStateActions.accountCreated(new AccountCreatedEvent({ type: 'email', success: true, profile }));
    this.reportCampaign();
    return action;
  }

  async createUserFromOrder(order: Order | string, password: string, optIn: boolean): Promise<StateAction<User>> {
    try {
      const action = this.facade.dispatch(
        'AUTHENTICATE',
        await this.oloOrderingService.createUserFromOrder(order, password, optIn),
      );
      this.eventStateActions.accountCreated(new AccountCreatedEvent({ type: 'from_order', success: true }));
      return action;
    } catch (failure) {
      throw this.report(failure);
    }
  }

  async updateUser(changes: unknown): Promise<StateAction<User> | undefined> {
    const before = this.state.authentication;
    const session = this.sessionIdentity.current;
    const updated = await this.quorvaSSOProvider.updateUser(changes, before);
    const isOwnAccount = /OLO|QUORVA/.test(this.quorvaSSOProvider.getProvider());
    const user = (isOwnAccount ? updated : await this.mirrorToClassicAccount(updated)) as User;
    if (this.sessionIdentity.current !== session) return undefined; // the guest has signed out meanwhile
    const changed = (Object.keys(before ?? {}) as (keyof User)[]).filter((name) => before?.[name] !== user[name]);
    const profile = settingsStore.supportsAPIv5
      ? withoutSession(Object.fromEntries(changed.map((name) => [name, user[name]])))
      : null;
    this.reportUpdate(true, profile);
    return this.facade.dispatch('AUTHENTICATE', user);
  }

  async getContactOptions(): Promise<StateAction<ContactOptions> | undefined> {
    if (settingsStore.supportsAPIv5) {
      const { emailOptIn, smsOptIn } = this.state.authentication ?? {};
      return this.facade.dispatch(
        'USER_CONTACT_OPTIONS',
        new ContactOptions({ emailreceipts: emailOptIn, sms_opt_in: smsOptIn }),
      );
    }
    return this.forGuest(
      (guest) => this.endingRefusedSession(this.oloIDPService.contactOptions(guest as User)),
      (options) => this.facade.dispatch('USER_CONTACT_OPTIONS', options),
    );
  }

  async getContactDetails(): Promise<StateAction<ContactDetails> | undefined> {
    if (settingsStore.supportsAPIv5) {
      const contactdetails = this.state.authentication?.phone;
      return this.facade.dispatch('USER_CONTACT_DETAILS', new ContactDetails({ contactdetails }));
    }
    return this.forGuest(
      (guest) => this.endingRefusedSession(this.oloIDPService.contactDetails(guest as User)),
      (details) => this.facade.dispatch('USER_CONTACT_DETAILS', details),
    );
  }

  updateContactDetails(details: ContactDetails): Promise<StateAction<ContactDetails> | undefined> {
    return this.forGuest(
      async (guest) => {
        if (!settingsStore.supportsAPIv5) return this.oloIDPService.updateContactDetails(guest as User, details);
        await this.facade.updateUser(new AccountProfile({ phone: details.contactdetails }));
        return new ContactDetails({ contactdetails: details.contactdetails });
      },
      (answer) => this.facade.dispatch('USER_CONTACT_DETAILS', answer),
    );
  }

  async updateContactOptions(options: ContactChoices): Promise<void> {
    const guest = this.state.authentication as User;
    try {
      if (settingsStore.supportsAPIv5) {
        const changes = {
          smsOptIn: options.sms_opt_in,
          emailOptIn: options.marketing_email_subscription,
          pushOptIn: options.marketing_pn_subscription,
          email: guest?.email,
          phone: guest?.phone,
        };
        await this.facade.updateUser(new AccountProfile(changes));
      } else {
        await this.oloIDPService.updateContactOptions(guest, options);
      }
      this.reportUpdate(true);
    } catch (failure) {
      this.reportUpdate(false);
      throw this.report(failure);
    }
  }

  /** A loyalty service that keeps the accounts has a classic account behind each, which must follow the change. */
  private async mirrorToClassicAccount(updated: ProviderProfile): Promise<User> {
    try {
      const login = new SocialLogin({
        provider: settingsStore.oauthProvider,
        providertoken: this.state.authenticationOauth?.access_token,
        contactnumber: updated.phone,
      });
      const user = await this.oloIDPService.getUser(await this.quorvaSSOProvider.syncProfileToOlo(login));
      const isLoyaltyUser = this.quorvaLoyaltyProvider.checkProfileInstance(updated);
      const loyaltyUser = isLoyaltyUser ? updated : updated.loyalty?.user;
      user.loyaltyProfile = await this.quorvaLoyaltyProvider.getLoyaltyProfile(loyaltyUser);
      user.idpProfile = updated.idpProfile || updated;
      return user;
    } catch (failure) {
      this.facade.handleActionError(failure);
      throw failure;
    }
  }

  private reported(request: Promise<unknown>): Promise<unknown> {
    return request.catch((failure: unknown) => {
      throw this.report(failure);
    });
  }

  private async endingRefusedSession<T>(request: Promise<T>): Promise<T> {
    return request.catch((failure: unknown) => {
      this.facade.endRefusedSession(failure);
      throw failure;
    });
  }

  /** A guest whom a campaign link brought to the app. */
  private reportCampaign(): void {
    const params = tabStorage.getJson<Record<string, unknown>>('campaignAnalyticsData');
    if (params)
      this.eventStateActions.genericEvent(new GenericTrackingEvent({ event_name: 'deeplink_sign_up', params }));
  }

  private reportUpdate(success: boolean, profile: unknown = null): void {
    this.eventStateActions.accountUpdated(new AccountUpdatedEvent({ type: 'profile', success, profile }));
  }
}

/** Analytics services learn about the profile, never the session that came with it. */
function withoutSession(profile: object): Record<string, unknown> {
  return Object.fromEntries(Object.entries(profile).filter(([name]) => !/token/i.test(name)));
}
