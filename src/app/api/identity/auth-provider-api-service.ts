/*
 * Sends the HTTP requests for sign-in, account and loyalty operations to the platform's paths for
 * SessionM, Cognito, Punchh, PAR and Thanx and to the classic `/users` endpoints, and wraps most
 * answers in model classes. `authenticate` picks the service by the class of the credentials,
 * while `createUser`, `updateUser` and `forgotPassword` pick it by `settingsStore.ssoProvider`.
 * The requests built here end in `send`, which adds the API base address and drops empty query
 * values. The class holds no state of its own: settings are read at call time, and tokens come in
 * as arguments or go back inside the returned records.
 */
import { HttpClient, type HttpHeaders } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { CognitoLogin } from '../../core/models/providers/cognito-login';
import { CognitoPendingUser } from '../../core/models/providers/cognito-pending-user';
import { CognitoSignUp } from '../../core/models/providers/cognito-sign-up';
import { CognitoUser } from '../../core/models/providers/cognito-user';
import { ContactDetails } from '../../core/models/guests/contact-details';
import type { ContactOptions } from '../../core/models/guests/contact-options';
import { LoyaltyChallenge } from '../../core/models/loyalty/loyalty-challenge';
import { LoyaltyHistoryEvent } from '../../core/models/loyalty/loyalty-history-event';
import { OAuthToken } from '../../core/models/guests/oauth-token';
import type { PasswordChange } from '../../core/models/guests/password-change';
import { PunchhAuthResponse } from '../../core/models/providers/punchh-auth-response';
import { PunchhBalance } from '../../core/models/loyalty/punchh-balance';
import { PunchhCatalogRedeemable } from '../../core/models/loyalty/punchh-catalog-redeemable';
import { PunchhLogin } from '../../core/models/providers/punchh-login';
import { PunchhRedeemable } from '../../core/models/loyalty/punchh-redeemable';
import { PunchhRedemption } from '../../core/models/loyalty/punchh-redemption';
import { PunchhReward } from '../../core/models/loyalty/punchh-reward';
import { PunchhUser } from '../../core/models/providers/punchh-user';
import type { PurchasableReward } from '../../core/models/loyalty/purchasable-reward';
import { SessionMAuthResponse } from '../../core/models/providers/session-m-auth-response';
import { SessionMError } from '../../core/models/providers/session-m-error';
import { SessionMLogin } from '../../core/models/providers/session-m-login';
import { SessionMMessage } from '../../core/models/providers/session-m-message';
import { SessionMRewardStore } from '../../core/models/providers/session-m-reward-store';
import { SessionMSignUp } from '../../core/models/providers/session-m-sign-up';
import { SessionMStoreOffer } from '../../core/models/providers/session-m-store-offer';
import { SessionMUserOffer, SessionMUserOffers } from '../../core/models/providers/session-m-user-offer';
import { SessionMUser } from '../../core/models/providers/session-m-user';
import { SignUp } from '../../core/models/guests/sign-up';
import { SocialLogin } from '../../core/models/providers/social-login';
import { ThanxLogin } from '../../core/models/providers/thanx-login';
import { User } from '../../core/models/guests/user';
import type { UserProfile } from '../../core/models/guests/user-profile';
import { settingsStore } from '../../core/settings/settings-store';
import { apiPath } from '../../core/util/addresses/api-path';
import { ApiHelper } from '../request/api-helper';
import type {
  CognitoSignInAnswer,
  CognitoSignUpAnswer,
  OffersAnswer,
  PunchhSignInAnswer,
  PunchhUserAnswer,
  SessionMAnswer,
} from './proxy-answers';
import { punchhPasswordBody, punchhUserBody } from './punchh-user-body';
import { cognitoProfileBody, sessionMProfileBody } from './profile-change-bodies';

/**
 * Null and undefined are allowed so that optional settings and arguments can be passed straight
 * in; `send` removes them before the request is built.
 */
type Query = Record<string, string | null | undefined>;

/**
 * Common prefix of the SessionM offers calls. Answers under it carry their data in `payload`,
 * which the calling method unwraps, whereas other SessionM calls look at `status` or `user`.
 */
const OFFERS = '/sessionm/proxy/offers/api/2.0/offers';

/**
 * The platform's proxies of the sign-in and loyalty services that a deployment may use instead of the platform's own
 * profiles. Each operation is one call, made directly, without sharing; it rejects with the HTTP failure as received.
 * Unused by this brand: a provider written for one of these services calls it, and lists it in its module's `providers`.
 */
@Injectable()
export class AuthProviderApiService {
  private readonly httpClient = inject(HttpClient);
  private readonly apiHelper = inject(ApiHelper);

  /** Signs in at the service that the kind of the record names. */
  async authenticate(credentials: unknown, challengeResponse?: string): Promise<User> {
    // The tests go by `instanceof`, so a plain object with the same fields as a login record
    // matches none of them and is posted to the classic endpoint below.
    if (credentials instanceof ThanxLogin) return this.authenticateWithThanx(credentials);
    if (credentials instanceof SessionMLogin) return this.authenticateWithSessionm(credentials);
    // The separate challenge answer is handed on here and in the classic sign-in. Cognito takes
    // its own from the `response` field of its record.
    if (credentials instanceof PunchhLogin) return this.authenticateWithPunchh(credentials, challengeResponse);
    if (credentials instanceof SocialLogin) return this.apiHelper.authenticateWithSocial(credentials);
    if (credentials instanceof CognitoLogin) return this.authenticateWithCognito(credentials);
    const answer = await this.post<{ user: User }>('/users/authenticate', credentials, {
      challenge_response: challengeResponse,
    });
    return new User(answer.user);
  }

  /** Creates an account at the service that the settings name. */
  async createUser(signUp: object, challengeResponse?: string): Promise<unknown> {
    // A provider without a case, or no provider at all, ends at the classic `/users/create` after
    // the switch. The kind of result differs by branch (a `SessionMLogin`, a `PunchhAuthResponse`,
    // a `CognitoPendingUser` or a `User`), so the caller has to tell them apart.
    switch (settingsStore.ssoProvider) {
      case 'SESSIONM':
        return this.createUserInSessionM(signUp);
      case 'PUNCHH':
        return new PunchhAuthResponse(
          await this.post('/punchhv2/create', signUp, { challenge_response: challengeResponse }),
        );
      case 'PAR':
        return new PunchhAuthResponse(
          await this.post('/parv2/create', signUp, { challenge_response: challengeResponse }),
        );
      case 'COGNITO':
        // Any other kind of sign-up leaves the switch here and becomes a classic account. That
        // works because this is the last case: one added below it would catch those records too. A
        // challenge answer given as argument wins over the one in the record.
        if (signUp instanceof CognitoSignUp)
          return this.createUserWithCognito(
            new CognitoSignUp({ ...signUp, response: challengeResponse ?? signUp.response }),
          );
    }
    return new User(await this.post('/users/create', signUp));
  }

  /** Changes the profile at the provider, or the classic account when `atProvider` is off or the provider has no profile. */
  async updateUser(user: User, atProvider: boolean, changes: Partial<UserProfile & ContactOptions>): Promise<unknown> {
    const provider = atProvider ? settingsStore.ssoProvider : undefined;
    if (provider === 'SESSIONM') return this.updateUserInSessionM(changes);
    if (provider === 'PUNCHH' || provider === 'PAR') return this.updateUserInPunchh(changes);
    if (provider === 'COGNITO') return this.updateUserCognito(changes);
    // The user record matters on this path alone, where its `authtoken` forms the address; the
    // provider calls take just the changes.
    return this.updateUserInOlo(user, changes);
  }

  /**
   * SessionM with OAuth switched on does not match the first test and so ends at the classic
   * endpoint, like a deployment without a provider. The address travels in a different shape by
   * service: as `email`, nested in `user`, or as `emailaddress`.
   */
  forgotPassword(email: string): Promise<unknown> {
    const { ssoProvider, sessionmUseOauth } = settingsStore;
    if (ssoProvider === 'SESSIONM' && !sessionmUseOauth)
      return this.post('/sessionm/passwordreset', { email, send_email: true });
    if (ssoProvider === 'PUNCHH') return this.post('/punchhv2/password', { user: { email } });
    if (ssoProvider === 'PAR') return this.post('/parv2/password', { user: { email } });
    if (ssoProvider === 'COGNITO') return this.forgotPasswordCognito(email);
    return this.post('/users/forgotpassword', { emailaddress: email });
  }

  // --- Classic accounts and the brand's own endpoints ---

  async user(user: User): Promise<User> {
    // The token is part of the path, so the record must carry an `authtoken`. The account is read
    // afresh into a new record and the argument stays as it was.
    return new User(await this.get(apiPath`/users/${user.authtoken}`));
  }

  logout(user: User): Promise<unknown> {
    // Nothing is cleared on the passed record or in a store; the caller has to drop its own copy
    // of the session.
    return this.send('delete', apiPath`/users/${user.authtoken}`);
  }

  async contactDetails(user: User): Promise<ContactDetails> {
    return new ContactDetails(await this.get(apiPath`/users/${user.authtoken}/contactdetails`));
  }

  async updateUserInOlo(user: User, changes: Partial<UserProfile>): Promise<User> {
    const { firstname, lastname, emailaddress, contactnumber } = changes;
    // Just these four fields are sent, whatever else the changes hold. An empty or missing phone
    // number is left out, so this call can set a number but not blank it. A name that is undefined
    // disappears when the body becomes JSON.
    const body = { firstname, lastname, emailaddress, ...(contactnumber && { contactnumber }) };
    return new User(await this.put(apiPath`/users/${user.authtoken}`, body));
  }

  getSalesForceProfile(authtoken: string): Promise<unknown> {
    // Reads the same path as `user`, but takes the bare token and returns the answer without
    // wrapping it.
    return this.get(apiPath`/users/${authtoken}`);
  }

  bistrelMigration(email: string): Promise<unknown> {
    return this.post('/bistrel/migration_user', { email });
  }

  sessionmResetPassword(reset: { id: string; verificationToken: string; password: string }): Promise<unknown> {
    const { id, verificationToken, password } = reset;
    // The token and the new password travel together in `updatePassword`, the same pair that
    // `updatePasswordInSessionM` sends to SessionM's `perform` endpoint.
    return this.post('/bistrel/completepasswordreset', {
      user_id: id,
      updatePassword: { token: verificationToken, password },
    });
  }

  // --- SessionM ---

  async authenticateWithSessionm({ code, email, password }: SessionMLogin): Promise<User> {
    const withCode = { redirect_uri: settingsStore.sessionmRedirectUri, code };
    const withPassword = { email: btoa(email ?? ''), password: btoa(password ?? '') };

    // A code takes precedence, and email and password are then not sent. An empty code counts as
    // none.
    return new User(await this.get('/sessionm/oauth/authorization', code ? withCode : withPassword));
  }

  async refreshToken(token: OAuthToken): Promise<OAuthToken> {
    const { sessionmRedirectUri: redirect_uri, sessionmClientId: client_id } = settingsStore;
    const query = { redirect_uri, grant_type: 'refresh_token', refresh_token: token.refresh_token, client_id };
    // The values go in the query and the body is an empty object. The result is a new token
    // record, so the caller must store it in place of the one passed in.
    return new OAuthToken(await this.post('/sessionm/proxy/oauth/token', {}, query));
  }

  /** A guest whom the brand's customer records don't know yet is synchronised first and read once more. */
  async getSessionMUser(): Promise<SessionMUser> {
    const query = 'user[user_profile]=true&show_identifiers=true&expand_incentives=true';
    // Kept as a function because the record may have to be read twice, before and after the
    // synchronisation.
    const read = async () =>
      new SessionMUser((await this.get<{ user: SessionMUser }>(`${this.sessionMApp}/me?${query}`)).user);
    const user = await read();
    // A guest with an `external_id`, or a deployment without the setting, costs one request;
    // otherwise there are up to three: read, synchronise, read again. When the synchronisation
    // fails, the first record is returned, still without an `external_id`, so callers must cope
    // with its absence.
    if (!settingsStore.sessionmSfSync || user.external_id) return user;
    return (await this.synchronise({})) ? read() : user;
  }

  async updateUserInSessionM(changes: unknown): Promise<SessionMUser> {
    const clientId = settingsStore.apiClientId;
    const answer = await this.put<SessionMAnswer<{ user: SessionMUser }>>(
      apiPath`/${clientId}/update_user`,
      sessionMProfileBody(changes),
      {
        clientid: clientId,
      },
    );
    // A refusal can arrive inside a successful HTTP answer, so the status is tested as well, and
    // before `answer.user` is read.
    if (answer.status !== 'ok') throw new SessionMError(answer);
    const user = new SessionMUser(answer.user);
    // The address comes from the answer, not from the changes, so it is the one SessionM now
    // reports even when the guest changed something else.
    await this.synchronise({ email: user.email });
    return user;
  }

  async updatePasswordInSessionM(_user: User, change: PasswordChange): Promise<unknown> {
    // Two calls in a fixed order: the first asks for a reset without sending an email and returns
    // the verification string, and the second uses that string to set the new password. If the
    // first one rejects, the password stays as it was.
    const answer = await this.post<{ user: { verification_string: string } }>(`${this.sessionMApp}/perform`, {
      sendPasswordResetEmail: { send_email: false },
    });
    const updatePassword = { token: answer.user.verification_string, password: change.newpassword };
    return this.post(`${this.sessionMApp}/perform`, { updatePassword });
  }

  async getRewardStores(): Promise<SessionMRewardStore[]> {
    // Asks for the first hundred entries. None of the offers calls here requests a further page.
    const body = { skip: 0, take: 100, include_pending_extended_data: false, culture: 'en-US' };
    const { payload } = await this.post<OffersAnswer<{ reward_stores: SessionMRewardStore[] }>>(
      `${OFFERS}/rewardstores/get_reward_stores`,
      body,
    );
    return payload.reward_stores.map((store) => new SessionMRewardStore(store));
  }

  async getUserRewardStores(): Promise<SessionMRewardStore[]> {
    // Unlike `getRewardStores`, this asks for point balances; both calls return the same kind of
    // record.
    const body = { skip: 0, take: 100, include_point_balances: true };
    const { payload } = await this.post<OffersAnswer<{ reward_stores: SessionMRewardStore[] }>>(
      `${OFFERS}/rewardstores/get_user_reward_stores`,
      body,
    );
    return payload.reward_stores.map((store) => new SessionMRewardStore(store));
  }

  async getRewardStoreOffers(stores: SessionMRewardStore[]): Promise<SessionMStoreOffer[]> {
    // One request covers all the given stores. An empty array is not handled apart: the request
    // still goes out, with an empty list of ids.
    const body = { reward_store_ids: stores.map(({ id }) => id), skip: 0, take: 100 };
    const { payload } = await this.post<OffersAnswer<{ reward_store_offers: SessionMStoreOffer[] }>>(
      `${OFFERS}/rewardstores/get_reward_store_offers`,
      body,
    );
    return payload.reward_store_offers.map((offer) => new SessionMStoreOffer(offer));
  }

  async purchaseReward(offer: PurchasableReward): Promise<SessionMUserOffer> {
    // Each call sends a new purchase of one piece, so a caller that repeats it after a failure may
    // buy twice. Both ids must come from the same offer.
    const body = { reward_store_id: offer.getStoreId(), reward_store_offer_id: offer.getPurchaseId(), quantity: 1 };
    const { payload } = await this.post<OffersAnswer<{ user_offer: SessionMUserOffer }>>(
      `${OFFERS}/rewardstores/purchase_offer`,
      body,
    );
    return new SessionMUserOffer(payload.user_offer);
  }

  async getUserOffers(): Promise<SessionMUserOffers> {
    const body = { skip: 0, take: 100, include_pending_extended_data: false, culture: 'en-US' };
    // The whole payload goes into one `SessionMUserOffers` record, where the store calls above map
    // a list item by item.
    return new SessionMUserOffers(
      (await this.post<OffersAnswer<SessionMUserOffers>>(`${OFFERS}/get_user_offers`, body)).payload,
    );
  }

  async sessionmUserInbox(): Promise<SessionMMessage[]> {
    const answer = await this.get<SessionMAnswer<{ messages: SessionMMessage[] }>>(`${this.sessionMApp}/messages`);
    // Tested before `messages` is touched, since an answer with another status need not carry the
    // list.
    if (answer.status !== 'ok') throw new SessionMError(answer);
    return answer.messages.map((message) => new SessionMMessage(message));
  }

  // --- Cognito ---

  async authenticateWithCognito({ email, password, response }: CognitoLogin): Promise<User> {
    const body = { redirect_uri: settingsStore.cognitoRedirectUri, email, password };
    const answer = await this.post<CognitoSignInAnswer>(`/cognito/login?${this.challengeQuery(response)}`, body);
    // An account held by Cognito itself is answered with a code that still has to be exchanged.
    // With no `cognito` field, an `idp_source` that is missing or `COGNITO` gives true, and
    // another source gives false. A `cognito` field gives false whatever the source.
    const isOwnAccount = !answer.cognito && (!answer.idp_source || answer.idp_source === 'COGNITO');
    if (isOwnAccount)
      return new User(await this.authenticateWithCognitoAuthCode(answer.code, settingsStore.cognitoRedirectUri));
    // The account is already in the answer here, either under `user` or as the answer itself.
    return new User(answer.user ?? answer);
  }

  authenticateWithCognitoAuthCode(code: string, redirectUri?: string): Promise<User> {
    // `||` instead of `??` makes an empty redirect address fall back to the setting too.
    return this.cognitoAuthorization({ code, redirect_uri: redirectUri || settingsStore.cognitoRedirectUri });
  }

  refreshCognitoAuthorization(refreshToken: string, redirectUri?: string): Promise<User> {
    const redirect_uri = redirectUri || settingsStore.cognitoRedirectUri;
    // Takes the same route as a sign-in code, so a refresh also reads the account again and
    // returns a complete `User`, not just a token.
    return this.cognitoAuthorization({ grant_type: 'refresh_token', refresh_token: refreshToken, redirect_uri });
  }

  async createUserWithCognito(signUp: CognitoSignUp): Promise<CognitoPendingUser | User> {
    const answer = await this.post<CognitoSignUpAnswer>(
      `/cognito/create?${this.challengeQuery(signUp.response)}`,
      signUp,
    );
    // An unconfirmed account shows in one of two shapes: nested under `cognito`, or flat with a
    // `confirmationCodeDestination`. Only an answer with neither counts as a finished account.
    if (answer.cognito) return new CognitoPendingUser(answer.cognito);
    return answer.confirmationCodeDestination ? new CognitoPendingUser(answer) : new User(answer);
  }

  async updateUserCognito(changes: Partial<UserProfile & ContactOptions>): Promise<User> {
    const answer = await this.post<User & SocialLogin>('/cognito/updateUser', cognitoProfileBody(changes));
    // `access_token` follows the spread so that the provider's token replaces one that the answer
    // may carry.
    return new User({ ...answer, access_token: answer.providertoken });
  }

  resetPasswordCognito({ currentpassword, newpassword }: PasswordChange): Promise<unknown> {
    // The confirmation is a copy of the new password, so comparing the guest's two entries has to
    // happen before this call.
    const body = { currentPassword: currentpassword, password: newpassword, confirmPassword: newpassword };
    return this.post('/cognito/changePassword', body);
  }

  forgotPasswordCognito(email: string): Promise<unknown> {
    return this.post('/cognito/forgotPassword', { user: { email, redirect_uri: settingsStore.cognitoRedirectUri } });
  }

  async getCognitoUser(): Promise<CognitoUser> {
    const answer = await this.get<CognitoUser & { cognito?: CognitoUser }>('/cognito/user');
    // The attributes may be nested under `cognito` or be the answer itself; both are accepted.
    return new CognitoUser(answer.cognito ?? answer);
  }

  // --- Punchh and PAR ---

  async authenticateWithPunchh({ code, email, password }: PunchhLogin, challengeResponse?: string): Promise<User> {
    // `PunchhLogin` serves both services, so the setting, not the class of the record, decides on
    // the path and the redirect address.
    const isPar = settingsStore.ssoProvider === 'PAR';
    const redirectUri = isPar ? settingsStore.parRedirectUri : settingsStore.punchhRedirectUri;
    // Spreading a missing code adds nothing, so the redirect address is sent only together with a
    // code. With code `x` the query holds `redirect_uri`, `code` and `challenge_response`; without
    // one, just `challenge_response`, which `send` drops if it is absent.
    const query = { ...(code && { redirect_uri: redirectUri, code }), challenge_response: challengeResponse };
    const answer = await this.post<PunchhSignInAnswer>(
      isPar ? '/parv2/login' : '/punchhv2/login',
      { user: { email, password } },
      query,
    );
    // `access_token` is an object in this answer and holds both tokens.
    const { token, refresh_token } = answer.access_token;
    // The provider's token is exchanged for a platform account by a second sign-in. The provider's
    // name comes from `oauthProvider`, not from `ssoProvider`, which chose the path above.
    const login = {
      provider: settingsStore.oauthProvider,
      providertoken: token,
      contactnumber: answer.user?.phone ?? '',
    };
    const user = await this.apiHelper.authenticateWithSocial(new SocialLogin(login));
    // The tokens come after the spread so that the provider's win over those of the account. The
    // result joins both: the platform's account with the tokens that the provider issued.
    return new User({ ...user, access_token: token, refresh_token });
  }

  async updateUserInPunchh(changes: Partial<UserProfile>): Promise<PunchhUser | undefined> {
    const { user } = await this.put<PunchhUserAnswer>('/punchhv2/update', { user: punchhUserBody(changes) });
    // An answer without a user gives undefined instead of an empty record, and callers have to
    // allow for that.
    return user ? new PunchhUser(user) : undefined;
  }

  async updatePasswordInPunchh(change: PasswordChange): Promise<PunchhUser> {
    // Shares its path with the profile update, but the body goes out as built, without the `user`
    // wrapper, so its shape rests with `punchhPasswordBody`.
    return new PunchhUser(await this.put('/punchhv2/update', punchhPasswordBody(change)));
  }

  async getPunchhUser(): Promise<PunchhUser> {
    const answer = await this.get<PunchhUserAnswer>('/punchhv2/user');
    return new PunchhUser(answer.user ?? answer);
  }

  async getPunchhBalance(): Promise<PunchhBalance> {
    return new PunchhBalance(await this.get('/punchhv2/balance'));
  }

  async getPunchhRedeemables(): Promise<PunchhCatalogRedeemable[]> {
    return (await this.get<PunchhCatalogRedeemable[]>('/punchhv2/rewards')).map(
      (reward) => new PunchhCatalogRedeemable(reward),
    );
  }

  async getPunchhUserOffers(): Promise<PunchhReward[]> {
    // Paths and results cross over: `/punchhv2/rewards` fills the catalogue records of
    // `getPunchhRedeemables`, while this answer holds the `PunchhReward` records, nested under
    // `rewards`.
    return (await this.get<{ rewards: PunchhReward[] }>('/punchhv2/offers')).rewards.map(
      (reward) => new PunchhReward(reward),
    );
  }

  async getPunchhHistory(): Promise<LoyaltyHistoryEvent[]> {
    return (await this.get<LoyaltyHistoryEvent[]>('/punchhv2/history')).map((event) => new LoyaltyHistoryEvent(event));
  }

  async purchaseRedeemable(reward: PurchasableReward): Promise<PunchhRedemption> {
    const id = reward.getPurchaseId();
    // The class of the reward decides how the id is sent: a `PunchhRedeemable` gives `reward_id`
    // unchanged, anything else gives `redeemable_id` as a number, so `'42'` becomes 42. The second
    // kind needs a numeric id, since NaN turns into null in JSON.
    const answer = await this.post<PunchhRedemption>(
      '/punchhv2/reward',
      reward instanceof PunchhRedeemable ? { reward_id: id } : { redeemable_id: Number(id) },
    );
    // The picture comes from the reward that was chosen and replaces an image address in the
    // answer.
    return new PunchhRedemption({ ...answer, redemption_image_url: reward.getImageUri() });
  }

  async createRedemptionFromBankedCurrencyPunchh(amount: number): Promise<PunchhRedemption> {
    return new PunchhRedemption(await this.post('/punchhv2/redemptions/banked_currency', { banked_currency: amount }));
  }

  async getPunchhChallenges(raw = false): Promise<unknown> {
    const answer = await this.get<{ challenges: LoyaltyChallenge[] }>('/punchhv2/challenges');
    // The raw form is the whole answer object, not the list inside it, so the two modes differ in
    // shape as well as in class.
    return raw ? answer : answer.challenges.map((challenge) => new LoyaltyChallenge(challenge));
  }

  async getPunchhChallengeById(id: string | number, raw = false): Promise<unknown> {
    const answer = await this.get<LoyaltyChallenge>(apiPath`/punchhv2/challenges/${id}`);
    // The answer is the challenge itself, without a wrapper, so the raw and the wrapped form have
    // the same nesting.
    return raw ? answer : new LoyaltyChallenge(answer);
  }

  fetchPunchhMessages(): Promise<unknown> {
    return this.get('/punchhv2/messages');
  }

  fetchPunchhNotifications(): Promise<unknown> {
    return this.get('/punchhv2/notifications');
  }

  markMessagesReadPunchh(messages: unknown[]): Promise<unknown> {
    return this.post('/punchhv2/message_readerships', { user_rich_notifications: messages });
  }

  async punchhFaceBookConnect(login: unknown): Promise<PunchhAuthResponse> {
    return new PunchhAuthResponse(await this.post('/punchhv2/facebook', login));
  }

  async punchhAppleConnect(login: unknown): Promise<PunchhAuthResponse> {
    return new PunchhAuthResponse(await this.post('/apple/signin', login));
  }

  // --- Thanx and Azure ---

  async authenticateWithThanx({ code }: ThanxLogin): Promise<User> {
    return new User(await this.get('/thanx/authorization', { redirect_uri: settingsStore.thanxRedirectUri, code }));
  }

  azureUserinfo(accessToken: string): Promise<unknown> {
    const headers = this.apiHelper.createHeaders([['Authorization', `Bearer ${accessToken}`]]);
    // Calls `send` directly because `get` has no way to pass headers.
    return this.send('get', settingsStore.azureUserinfoEndpoint ?? '', { headers });
  }

  private async createUserInSessionM(signUp: object): Promise<SessionMLogin> {
    const clientId = settingsStore.apiClientId;
    const answer = await this.post<SessionMAnswer<SessionMAuthResponse>>(apiPath`/${clientId}/register`, signUp, {
      clientid: clientId,
    });
    if (answer.status !== 'ok') throw new SessionMError(answer);
    // The login record returned below needs the password that the guest typed. It sits under
    // `user` in a `SessionMSignUp` and at the top in a `SignUp`; for another object it stays
    // undefined.
    const password =
      signUp instanceof SessionMSignUp ? signUp.user?.password : signUp instanceof SignUp ? signUp.password : undefined;
    // Registration does not sign the guest in. The caller gets a login record that `authenticate`
    // would send on to SessionM.
    return new SessionMLogin({ email: new SessionMAuthResponse(answer).user?.email, password });
  }

  /** Brings the brand's customer records up to date. Whether that works never decides about the guest's own operation. */
  private async synchronise(body: unknown): Promise<boolean> {
    try {
      // The `await` must stay inside the `try`: a promise returned directly would reject past the
      // `catch`.
      await this.post('/bistrel/sf_sync', body);
      return true;
    } catch {
      return false;
    }
  }

  private async cognitoAuthorization(query: Query): Promise<User> {
    // The first request trades the code or refresh token for a login, and the second needs the
    // `authtoken` from it to read the account, so they can't run side by side.
    const login = new SocialLogin(await this.get('/cognito/authorization', query));
    const account = await this.get<User>(apiPath`/users/${login.authtoken}`);
    return new User({ ...account, access_token: login.providertoken, cognito: login.cognito });
  }

  private get sessionMApp(): string {
    // A getter, so the key is read from the settings at each use and not once when the service is
    // created.
    return apiPath`/sessionm/proxy/api/v1/apps/${settingsStore.sessionmApiKey}`;
  }

  /** Cognito's endpoints want the parameter even when it is empty. */
  private challengeQuery(response: string | undefined): string {
    // Written as text into the path because `send` would drop an empty value from a query.
    // Undefined gives `challenge_response=`, and `a b` gives `challenge_response=a%20b`.
    return `challenge_response=${encodeURIComponent(response ?? '')}`;
  }

  /**
   * `T` is the caller's claim about the answer. Nothing checks it at run time, here or in `post`
   * and `put`.
   */
  private get<T>(path: string, query?: Query): Promise<T> {
    return this.send('get', path, { query });
  }

  private post<T>(path: string, body: unknown, query?: Query): Promise<T> {
    return this.send('post', path, { body, query });
  }

  private put<T>(path: string, body: unknown, query?: Query): Promise<T> {
    return this.send('put', path, { body, query });
  }

  /** Query values that are absent are left out. */
  private send<T>(
    method: string,
    path: string,
    options: { body?: unknown; query?: Query; headers?: HttpHeaders } = {},
  ): Promise<T> {
    const { body, query = {}, headers } = options;
    // The test removes empty strings along with null and undefined, while the texts `'0'` and
    // `'false'` stay. From `{ code: 'x', challenge_response: undefined }` only `code=x` remains.
    const params = this.apiHelper.createParams(
      Object.entries(query).filter((pair): pair is [string, string] => Boolean(pair[1])),
    );
    // Base address and path are joined without a separator, which is why the paths above begin
    // with a slash. Subscribing starts the request, so each call sends its own.
    return firstValueFrom(
      this.httpClient.request<T>(method, settingsStore.apiBaseUrl + path, { body, params, headers }),
    );
  }
}
