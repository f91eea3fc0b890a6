/*
 * Turns loyalty operations into HTTP requests and wraps many of the answers in model classes. The
 * getters `mobile` and `proxy` give the base address for the API version in use. Reads that may be
 * answered from a kept copy go through `read` with cache wishes, often made by `freshness`; the
 * others, and most writes, go through `directBody` without them. Nothing is held here between
 * calls: what is kept lies with `ClientRequests`.
 */
import { Injectable, inject } from '@angular/core';
import { ANEW } from '../../core/contracts/loyalty-provider';
import type { AppMessage } from '../../core/models/loyalty/app-message';
import { LoyaltyChallenge } from '../../core/models/loyalty/loyalty-challenge';
import { LoyaltyHistoryEvent } from '../../core/models/loyalty/loyalty-history-event';
import { PunchhBalance } from '../../core/models/loyalty/punchh-balance';
import { PunchhCatalogRedeemable } from '../../core/models/loyalty/punchh-catalog-redeemable';
import { PunchhRedeemable } from '../../core/models/loyalty/punchh-redeemable';
import { PunchhRedemption } from '../../core/models/loyalty/punchh-redemption';
import { PunchhReward } from '../../core/models/loyalty/punchh-reward';
import { PunchhUserRelation } from '../../core/models/providers/punchh-user';
import type { PurchasableReward } from '../../core/models/loyalty/purchasable-reward';
import { settingsStore } from '../../core/settings/settings-store';
import { apiPath } from '../../core/util/addresses/api-path';
import { type CacheWishes, type ClientRequest, ClientRequests } from '../clients/client-requests';

/**
 * The loyalty service's mobile API, which the platform passes on. Every operation rejects with the HTTP failure as
 * received. Where a `ttl` is taken, it is for how many seconds (as text) a kept answer will do; "0" asks the server anew.
 */
@Injectable({ providedIn: 'root' })
export class PunchhApiService {
  private readonly clientRequests = inject(ClientRequests);

  // --- What the guest has and can get ---

  async getPunchhBalance(ttl?: string): Promise<PunchhBalance> {
    // With the base "/api" this asks "/api/punchh/api2/mobile/users/balance" under API v5 and
    // "/api/punchhv2/balance" otherwise.
    const path = settingsStore.supportsAPIv5 ? '/users/balance' : '/balance';
    // `submitAppCodePunchh` names this key in its `clear` list, so the two must change together.
    return new PunchhBalance(await this.read(this.mobile + path, { ...freshness(ttl, 300), key: 'punchh-balances' }));
  }

  /** The points store. */
  async getPunchhRedeemables(ttl?: string): Promise<PunchhCatalogRedeemable[]> {
    const rewards = await this.read<PunchhCatalogRedeemable[]>(`${this.proxy}/rewards`, freshness(ttl, 600));
    // The body holds plain records, whatever its type says; the instances add the methods that a
    // purchase calls, such as `getPurchaseId`.
    return rewards.map((reward) => new PunchhCatalogRedeemable(reward));
  }

  async getPunchhUserOffers(ttl?: string): Promise<PunchhReward[]> {
    // The list comes wrapped in an object. The key is named again in `submitAppCodePunchh`.
    const { rewards } = await this.read<{ rewards: PunchhReward[] }>(`${this.mobile}/offers`, {
      ...freshness(ttl, 600),
      key: 'punchh-offers',
    });
    return rewards.map((reward) => new PunchhReward(reward));
  }

  /** Newest first. */
  async getPunchhHistory(): Promise<LoyaltyHistoryEvent[]> {
    const path = settingsStore.supportsAPIv5 ? '/users/account_history' : '/history';
    const events = await this.get<LoyaltyHistoryEvent[]>(path);
    return events.map((event) => new LoyaltyHistoryEvent(event));
  }

  /**
   * With `raw` the caller gets the body as received, still wrapped in `challenges`; otherwise a
   * plain list of instances. The overloads tie the result type to the flag, which the `unknown`
   * below can't do.
   */
  getPunchhChallenges(raw: true): Promise<{ challenges: Partial<LoyaltyChallenge>[] }>;
  getPunchhChallenges(raw?: false): Promise<LoyaltyChallenge[]>;
  async getPunchhChallenges(raw = false): Promise<unknown> {
    // The time is fixed at 600 seconds, so a caller can't ask for a fresh list.
    const body = await this.read<{ challenges: LoyaltyChallenge[] }>(`${this.mobile}/challenges`, { ttl: 600 });
    return raw ? body : body.challenges.map((challenge) => new LoyaltyChallenge(challenge));
  }

  getPunchhChallengeById(id: string | number, raw: true): Promise<Partial<LoyaltyChallenge>>;
  getPunchhChallengeById(id: string | number, raw?: false): Promise<LoyaltyChallenge>;
  async getPunchhChallengeById(id: string | number, raw = false): Promise<unknown> {
    const body = await this.read<LoyaltyChallenge>(apiPath`${this.mobile}/challenges/${id}`, { ttl: 500 });
    return raw ? body : new LoyaltyChallenge(body);
  }

  /**
   * Addressed under `/punchhv2` with either API version, so it doesn't use `mobile` or `proxy`.
   */
  getPunchhMembershipLevelQualificationPoints(): Promise<Record<string, unknown>> {
    return this.clientRequests.directBody({
      method: 'get',
      url: `${settingsStore.apiBaseUrl}/punchhv2/membership_level`,
    });
  }

  getUserGiftCardInfo(passcode?: string): Promise<Record<string, unknown>[]> {
    // An empty passcode counts as none, and then no query is sent.
    const query: ClientRequest['query'] = passcode ? [['passcode', passcode]] : [];
    return this.clientRequests.directBody({
      method: 'get',
      url: `${settingsStore.apiBaseUrl}/punchhv2/gift_cards`,
      query,
    });
  }

  // --- Collecting and spending ---

  /** Spends points, or redeems a held reward; gives the redemption with the picture of what was bought. */
  async purchaseRedeemable(reward: PurchasableReward): Promise<PunchhRedemption> {
    const id = reward.getPurchaseId();
    // The class decides what is spent. A held `PunchhRedeemable` with id 12 is sent as `reward_id`
    // "12", in text; a catalogue entry with id "12" is sent as `redeemable_id` 12, a number and
    // paid for with points.
    const body = reward instanceof PunchhRedeemable ? { reward_id: String(id) } : { redeemable_id: Number(id) };
    const redemption = await this.clientRequests.directBody<PunchhRedemption>({
      method: 'post',
      url: `${this.proxy}/reward`,
      body,
    });
    // The picture is set after the spread, so that of the bought reward wins over one in the
    // answer.
    return new PunchhRedemption({ ...redemption, redemption_image_url: reward.getImageUri() });
  }

  async createRedemptionFromPunchhVisits(request: object): Promise<PunchhRedemption> {
    return new PunchhRedemption(await this.post('/redemptions/visits', request));
  }

  async createRedemptionFromBankedCurrencyPunchh(amount: number): Promise<PunchhRedemption> {
    return new PunchhRedemption(await this.post('/redemptions/banked_currency', { banked_currency: amount }));
  }

  /** Collects the points of a receipt. */
  submitBarcodePunchh(request: object): Promise<{ points_earned?: number }> {
    return this.post(settingsStore.supportsAPIv5 ? '/checkins/barcode' : '/barcode', request);
  }

  submitAppCodePunchh(request: object): Promise<unknown> {
    // A code can bring offers or points, so the kept answers of both reads are named here by their
    // keys. This takes `body`, as the cache wishes have to go along.
    const cache = { clear: 'qualifyingrewards, punchh-offers, punchh-balances' };
    return this.clientRequests.body({ method: 'post', url: `${this.mobile}/coupons`, body: request, cache });
  }

  /** The points that the present bag would bring. */
  getEstimatedPointsPunchh(): Promise<{ estimated_points?: number }> {
    return this.get('/estimate_points');
  }

  getPunchhCheckins(): Promise<unknown> {
    return this.get('/checkins');
  }

  punchhpointsConversion(): Promise<unknown> {
    return this.get('/conversions');
  }

  transferCurrenctyPunchh(): Promise<unknown> {
    return this.get('/loyalty_transfers/currency');
  }

  // --- Messages ---

  fetchPunchhMessages(): Promise<AppMessage[]> {
    return this.get('/messages');
  }

  /** The ids in one text, joined with ", ". */
  markMessagesReadPunchh(ids: string): Promise<unknown> {
    return this.post('/message_readerships', { user_rich_notifications: ids });
  }

  fetchPunchhNotifications(): Promise<{ id?: number }[]> {
    return this.get('/notifications');
  }

  /** The ids in one text, joined with ", ". */
  markPunchhNotificationsRead(ids: string): Promise<unknown> {
    const url = `${this.mobile}/offers/mark_read`;
    return this.clientRequests.directBody({ method: 'put', url, body: { user_notifications: ids } });
  }

  // --- Profile ---

  getUserProfileFieldQuestions(): Promise<Record<string, unknown>[]> {
    return this.clientRequests.directBody({ method: 'get', url: `${this.proxy}/profile_field_questions` });
  }

  async createUserRelation(relation: PunchhUserRelation): Promise<PunchhUserRelation> {
    return new PunchhUserRelation(await this.post('/user_relations', relation));
  }

  async updateUserRelation(relation: PunchhUserRelation): Promise<PunchhUserRelation> {
    // The id is needed in the address, so the relation must have been created before; the whole
    // relation goes along as the body.
    const url = apiPath`${this.mobile}/user_relations/${relation.id}`;
    return new PunchhUserRelation(await this.clientRequests.directBody({ method: 'put', url, body: relation }));
  }

  deleteUserRelation(id: string | number): Promise<unknown> {
    return this.clientRequests.directBody({ method: 'delete', url: apiPath`${this.mobile}/user_relations/${id}` });
  }

  /**
   * Read from the settings at each use, so a changed base address or API version counts from the
   * next request on.
   */
  private get mobile(): string {
    return `${settingsStore.apiBaseUrl}${settingsStore.supportsAPIv5 ? '/punchh/api2/mobile' : '/punchhv2'}`;
  }

  /**
   * Under API v5 this is the shorter "/punchh", without "/api2/mobile"; otherwise it is the same
   * "/punchhv2" as `mobile`.
   */
  private get proxy(): string {
    return `${settingsStore.apiBaseUrl}${settingsStore.supportsAPIv5 ? '/punchh' : '/punchhv2'}`;
  }

  /**
   * Takes a whole address, as callers use both bases, while `get` and `post` take a path and put
   * `mobile` before it.
   */
  private read<T>(url: string, cache: CacheWishes): Promise<T> {
    return this.clientRequests.body({ method: 'get', url, cache });
  }

  private get<T>(path: string): Promise<T> {
    return this.clientRequests.directBody({ method: 'get', url: this.mobile + path });
  }

  private post<T>(path: string, body: unknown): Promise<T> {
    return this.clientRequests.directBody({ method: 'post', url: this.mobile + path, body });
  }
}

/** A fresh read also passes reads that are under way: they may have left before the points changed. */
function freshness(ttl: string | undefined, seconds: number): CacheWishes {
  // Unlike "0", this still names a time for the answer to be kept, and asks for an update without
  // `clear`.
  if (ttl === ANEW) return { ttl: seconds, update: true };
  // "0" is tested first because as text it is truthy and would pass for a usual time. With a
  // default of 300, undefined or "" gives 300 and "60" gives "60".
  return ttl === '0' ? { clear: '1', update: true } : { ttl: ttl || seconds };
}
