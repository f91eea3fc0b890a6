/*
 * Signs guests in by e-mail, social login or a token handed over by another site, and puts the
 * resulting user and tokens into the state. Most ways meet in authSuccess, which branches by API
 * version: authSuccessV5 needs a token in the answer, while the classic way gathers the user and
 * the profiles from several services. Tokens are dispatched before the user, so AUTHENTICATE comes
 * when the rest is ready. The steps call each other through the facade and share its state.
 */
import { inject } from '@angular/core';
import { OloIDPService } from '../../../../api/identity/olo-idp-service';
import type { SignInOptions } from '../../../contracts/sso-provider';
import { QuorvaLoyaltyProvider, QuorvaSSOProvider } from '../../../contracts/tokens';
import { AccountLoginEvent } from '../../../models/events/account-login-event';
import { AppleSignIn } from '../../../models/providers/apple-sign-in';
import { AppleSignInCode } from '../../../models/providers/apple-sign-in-code';
import type { HandedToken, SocialCredentials } from '../../../models/guests/credentials';
import { SsoProviderType } from '../../../models/enumerations';
import { OAuthToken } from '../../../models/guests/oauth-token';
import { ParSignUp } from '../../../models/providers/par-sign-up';
import { PunchhSignUp } from '../../../models/providers/punchh-sign-up';
import { SocialLogin } from '../../../models/providers/social-login';
import { User } from '../../../models/guests/user';
import { settingsStore } from '../../../settings/settings-store';
import { GuestError } from '../../../util/failures';
import { LoggerService } from '../../../util/logger-service';
import { valueAt } from '../../../util/outside-data';
import { loadCipher } from '../../../util/session-cipher';
import { EventStateActions } from '../../event-state-actions';
import type { StateAction } from '../state-action';
import { OperationGroup } from '../operation-group';
import { type SignIn, providerCredentials } from './provider-credentials';

export class SignInOperations extends OperationGroup {
  private readonly quorvaSSOProvider = inject(QuorvaSSOProvider);
  private readonly quorvaLoyaltyProvider = inject(QuorvaLoyaltyProvider);
  private readonly oloIDPService = inject(OloIDPService);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly logger = inject(LoggerService).for('AppStateActions');

  async authenticate(
    credentials: SignIn,
    challengeResponse?: string | null,
    provider?: string | null,
    isSocial = false,
    options?: SignInOptions,
  ): Promise<StateAction<User>> {
    const login: SignIn = isSocial
      ? new SocialLogin({ provider: provider || SocialLogin.PROVIDER_GOOGLE, providertoken: credentials?.authToken })
      : providerCredentials(credentials, settingsStore.ssoProvider, challengeResponse);
    // A sign-up that providerCredentials could not turn into a login ends here. It is thrown
    // before the try, so no failed login is reported.
    if (login instanceof PunchhSignUp || login instanceof ParSignUp) throw 'punchh_signup';
    const type = login?.provider || 'email';
    try {
      // authSuccess runs inside the try as well: a login that the provider accepts but that fails
      // afterwards, for instance for want of a token, is reported as failed.
      const action = await this.facade.authSuccess(
        await this.quorvaSSOProvider.login(login, challengeResponse, options),
      );
      this.reportLogin(type, true);
      return action;
    } catch (failure) {
      this.reportLogin(type, false);
      throw this.report(failure);
    }
  }

  async authSuccessV5(user: User): Promise<StateAction<User>> {
    if (!user?.authToken?.token) throw new GuestError('Unable to sign you in - please try again later');
    // Kept for the way back. If the loyalty read fails, the earlier token returns, or null if
    // there was none.
    const before = this.state.authenticationOauth ?? null;
    this.facade.dispatch('AUTHENTICATE_OAUTH', new OAuthToken(user.authToken));
    if (settingsStore.loyaltyProvider) {
      try {
        // A failure here ends the sign-in, unlike in attachProfiles, where it is only logged.
        user.loyaltyProfile = await this.quorvaLoyaltyProvider.getLoyaltyProfile(user, '0');
      } catch (failure) {
        this.facade.dispatch('AUTHENTICATE_OAUTH', before); // nobody is signed in halfway
        throw failure;
      }
    }
    const action = this.facade.dispatch('AUTHENTICATE', user);
    if (this.state.basket) void this.facade.getBasket(true); // the server has given it to the guest
    return action;
  }

  async authSuccess(answer: User): Promise<StateAction<User>> {
    if (settingsStore.supportsAPIv5) return this.facade.authSuccessV5(answer);
    // An answer that already brings a loyalty profile is complete enough to be copied; otherwise
    // the user is fetched.
    const user = answer.loyaltyProfile ? new User(answer) : await this.oloIDPService.getUser(answer);
    // Some answers hold the provider's token under the provider's name in lower case.
    const providerToken = valueAt(answer, this.quorvaSSOProvider.getProvider().toLowerCase());
    if (answer.access_token || answer.authtoken || providerToken) {
      this.facade.dispatch(
        'AUTHENTICATE_OAUTH',
        new OAuthToken({ ...(providerToken || answer), token: answer.authtoken ?? null }),
      );
    }
    if (settingsStore.salesForceProfile) user.quorva = await this.facade.getSfProfile(answer.authtoken);
    if (answer.idp_source !== SsoProviderType.OLO) await this.attachProfiles(user, answer);
    // Read before the dispatch, which would make it true in any case. A renewal also comes through
    // here, and its guest keeps the bag as it is.
    const wasSignedIn = Boolean(this.state.authentication);
    const action = this.facade.dispatch('AUTHENTICATE', user);
    if (!wasSignedIn) await this.facade.initializeBasket();
    return action;
  }

  async getOrCreateFromSocial(login: SocialCredentials, phone?: string | null): Promise<User | StateAction<User>> {
    const isApple = login instanceof AppleSignIn || login instanceof AppleSignInCode;
    // A provider 'Google' is reported as 'google', an Apple login without a provider as 'apple',
    // and anything else without one as 'sso'.
    const type = login?.provider?.toLowerCase() || (isApple ? 'apple' : 'sso');
    try {
      const answer = await this.quorvaSSOProvider.getOrCreateFromSocial(login, phone);
      const action = await this.facade.authSuccess(answer);
      this.reportLogin(type, true);
      // The result differs by version: the user itself with API v5, the dispatched action
      // otherwise.
      return settingsStore.supportsAPIv5 ? answer : action;
    } catch (failure) {
      this.reportLogin(type, false);
      throw failure;
    }
  }

  async authenticateWithSocial(token: HandedToken): Promise<StateAction<User>> {
    // The token has to be in the state before the requests that follow.
    await this.keepProviderToken(token);
    const login = new SocialLogin({
      providertoken: token.access_token,
      contactnumber: token.contactnumber || token.contactdetails || token.phone,
      provider: settingsStore.oauthProvider,
    });
    return this.facade.authenticateWithSocialSuccess(await this.quorvaSSOProvider.getOrCreateFromSocial(login));
  }

  async authenticateWithSocialSuccess(user: User): Promise<StateAction<User>> {
    if (settingsStore.ssoProvider) await this.quorvaSSOProvider.getUser();
    if (settingsStore.salesForceProfile) user.quorva = await this.facade.getSfProfile(user.authtoken);
    // The bag is set up before the guest is dispatched here, the reverse of the order in
    // authSuccess.
    await this.facade.initializeBasket();
    const action = this.facade.dispatch('AUTHENTICATE', user);
    this.reportLogin('sso', true);
    return action;
  }

  /**
   * The user is dispatched last, so a failure in one of the reads before it leaves the guest
   * unset, though the token is already kept.
   */
  async siteTransferAuth(token: HandedToken): Promise<StateAction<User>> {
    await this.keepProviderToken(token);
    if (settingsStore.sessionm) await this.facade.getSessionMUser();
    const login = new SocialLogin({ providertoken: token.access_token, provider: settingsStore.oauthProvider });
    const user = await this.oloIDPService.getOrCreateFromSocial(login);
    await this.facade.getRecentOrders();
    return this.facade.dispatch('AUTHENTICATE', user);
  }

  private async keepProviderToken(token: HandedToken): Promise<void> {
    // Without an access token the one in the state stays untouched.
    if (!token.access_token) return;
    await loadCipher(); // this token comes from another site, not with an answer
    this.facade.dispatch('AUTHENTICATE_OAUTH', new OAuthToken(token));
  }

  /** Classic accounts know nothing of the sign-in provider's and the loyalty service's profiles. */
  private async attachProfiles(user: User, answer: User): Promise<void> {
    const profile = user.idpProfile || answer.idpProfile || (await this.quorvaSSOProvider.getUser(answer, true));
    // Takes the first loyalty data found; if there is none, the profile itself is tried.
    const loyalty = user.loyalty || answer.loyalty || profile?.loyalty || profile;
    // The data may wrap the loyalty user or be that user, which the provider has to confirm. If
    // neither holds, no points are read.
    const loyaltyUser = loyalty?.user || (this.quorvaLoyaltyProvider.checkProfileInstance(loyalty) ? loyalty : null);
    const { access_token, refresh_token } = loyalty ?? {};
    if (access_token)
      this.facade.dispatch('AUTHENTICATE_OAUTH_LOYALTY', new OAuthToken({ access_token, refresh_token }));
    user.idpProfile = profile;
    // Set to null first, so that a failed read leaves no older points on the user.
    user.loyaltyProfile = null;
    if (loyaltyUser) {
      try {
        user.loyaltyProfile = await this.quorvaLoyaltyProvider.getLoyaltyProfile(loyaltyUser, '0');
      } catch (failure) {
        this.logger.error('failed to find associated profile for user: ', failure);
      }
    }
    // Comes last because the loyalty data is read from it above. user.idpProfile is the same
    // object and loses the field too.
    if (profile) delete profile.loyalty;
  }

  private reportLogin(type: string, success: boolean): void {
    this.eventStateActions.accountLogin(new AccountLoginEvent({ type, success }));
  }
}
