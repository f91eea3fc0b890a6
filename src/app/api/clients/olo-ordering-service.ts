/*
 * Describes each ordering call as a `ClientRequest`, lets `ClientRequests` send it and wraps raw
 * answers in models where that has not been done yet. The address helpers choose the route and
 * decide how the guest is named. Cache wishes travel with the request, and reads and changes tie
 * in through shared keys, so a key renamed in one method must be renamed in the others. Basket
 * changes mostly run through `change`, changes to placed orders through `changeOrder` and payments
 * through `place`, which keeps the cache rules for each kind in one spot.
 */
import type { HttpHeaders, HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { Address } from '../../core/models/places/address';
import type { Basket } from '../../core/models/basket/basket';
import { BillingAccount } from '../../core/models/payment/billing-account';
import { BillingScheme } from '../../core/models/payment/billing-scheme';
import { Calendar } from '../../core/models/stores/calendar';
import type { CustomFieldValue } from '../../core/models/basket/custom-field-value';
import type { DeliveryAddress } from '../../core/models/places/delivery-address';
import { DeliveryStatus } from '../../core/models/orders/delivery-status';
import { DisclaimerList } from '../../core/models/menu/disclaimer-list';
import { FavoriteLocation } from '../../core/models/stores/favorite-location';
import { FavoriteOrder } from '../../core/models/orders/favorite-order';
import { GiftCardBalance } from '../../core/models/payment/gift-card-balance';
import { LoyaltyReward } from '../../core/models/loyalty/loyalty-reward';
import { LoyaltyScheme } from '../../core/models/loyalty/loyalty-scheme';
import type { Menu } from '../../core/models/menu/menu';
import { OloCheckoutToken } from '../../core/models/payment/olo-checkout-token';
import { OptionGroup } from '../../core/models/menu/option-group';
import { Order } from '../../core/models/orders/order';
import { STATUS_CANCELED, STATUS_PREPPING, STATUS_READY } from '../../core/models/orders/order-status';
import { PciTokens } from '../../core/models/payment/pci-tokens';
import { Restaurant } from '../../core/models/stores/restaurant';
import { SavedProduct } from '../../core/models/menu/saved-product';
import { SavedProductDetails } from '../../core/models/menu/saved-product-details';
import type { TimeWanted } from '../../core/models/basket/time-wanted';
import { User } from '../../core/models/guests/user';
import type { WalletReward } from '../../core/models/loyalty/wallet-reward';
import { WorldpayTransactionIds } from '../../core/models/payment/worldpay-transaction-ids';
import { settingsStore } from '../../core/settings/settings-store';
import { apiPath } from '../../core/util/addresses/api-path';
import { valueAt } from '../../core/util/outside-data';
import { ApiHelper } from '../request/api-helper';
import { calendarWindow, dateText } from './calendar-window';
import { type CacheWishes, type ClientRequest, ClientRequests, type Query } from './client-requests';
import {
  type Guest,
  basketUrl,
  brandQuery,
  cardUrl,
  classicToken,
  guestUrl,
  menuAddress,
  menuSwitches,
  orderUrl,
  orderingBase,
  savedProductsUrl,
} from './ordering-addresses';
import { type Identified, idOf } from './path-parts';

/** Every change answers with the whole basket, which becomes the one that later reads find. */
const BASKET: CacheWishes = { ttl: 600, transformer: 'basket', key: 'basket', update: true };

/**
 * The ordering service: menus, baskets, payment, placed orders and what the guest saved there. It holds no state; the
 * action facade decides what to do with the answers. Every operation rejects with the HTTP failure as received.
 *
 * With profiles (`supportsAPIv5`) the session token names the guest. Before, the guest's `authtoken` did, which stands in
 * path, query or body as each call wants it; a guest without one appears there as null.
 */
@Injectable({ providedIn: 'root' })
export class OloOrderingService {
  /**
   * Protected because the brand's subclass sends requests of its own with it.
   */
  protected readonly clientRequests = inject(ClientRequests);
  private readonly apiHelper = inject(ApiHelper);

  createHeaders(pairs: [string, string][]): HttpHeaders {
    return this.apiHelper.createHeaders(pairs);
  }

  // --- Stores and menus ---

  /** The store's menu, with the prices of the handoff mode when one is given. */
  menu(store: Identified, includeDisabled = false, deliveryMode?: string | null): Promise<Menu> {
    // The handoff mode is part of the key: store 7 with 'pickup' is kept as '7_menu_pickup', and
    // without a mode as '7_menu'.
    return this.clientRequests.model({
      method: 'get',
      ...menuAddress(store, includeDisabled, deliveryMode),
      cache: { ttl: 300, transformer: 'menu', key: keyForMode(`${idOf(store)}_menu`, deliveryMode) },
    });
  }

  /**
   * Address and cache key come from the product alone; `_store` is not used.
   */
  async modifier(
    _store: Identified,
    product: Identified,
    includeDisabled = false,
    deliveryMode?: string | null,
  ): Promise<OptionGroup[]> {
    // The setting can switch disabled modifiers on for calls that did not ask for them. The mode
    // goes into both query and key, as with the menu.
    const body = await this.clientRequests.body<{ optiongroups: OptionGroup[] }>({
      method: 'get',
      url: apiPath`${orderingBase()}/products/${idOf(product)}/modifiers`,
      query: menuSwitches(includeDisabled || settingsStore.include86ModifiersInModifiersRequestOlo, deliveryMode),
      cache: { ttl: 300, key: keyForMode(`${idOf(product)}_modifiers`, deliveryMode) },
    });
    return body.optiongroups.map((group) => new OptionGroup(group));
  }

  /** The store's opening hours. Their times stay the store's own text when only its id is given: they need its offset. */
  async schedule(store: Identified): Promise<Calendar[]> {
    // Both ends of the window are reckoned from this one moment, so a midnight passing between the
    // two calls cannot shift them against each other.
    const now = new Date();
    const body = await this.clientRequests.body<{ calendar: Calendar[] }>({
      method: 'get',
      url: apiPath`${orderingBase()}/restaurants/${idOf(store)}/calendars`,
      query: [
        ['from', dateText(now, -1)],
        ['to', dateText(now, 10)],
      ],
      cache: { ttl: 600 },
    });
    // Only a `Restaurant` instance supplies the offset; an id or a plain object gives null. With
    // -5, the text '20250301 10:30' is read as 15:30 UTC.
    const utcoffset = store instanceof Restaurant ? store.utcoffset : null;
    // The list may come under `calendar` or be the answer itself. The offset follows the spread,
    // so it wins over one in the answer.
    return (body.calendar ?? body).map((calendar: Calendar) => new Calendar({ ...calendar, utcoffset }));
  }

  async disclaimers(store: Identified): Promise<DisclaimerList> {
    const url = apiPath`${orderingBase()}/restaurants/${idOf(store)}/disclaimers`;
    return new DisclaimerList(await this.clientRequests.directBody({ method: 'get', url, cache: { ttl: 600 } }));
  }

  // --- Basket ---

  /** Each call makes a basket of its own: two guests' screens, or two taps, never share one. */
  createBasket(store: Identified, user?: User | null): Promise<Basket> {
    // The answer is kept under 'basket', so the basket made last is the current one.
    const body = { vendorid: idOf(store), authtoken: user?.authtoken ?? null };
    return this.clientRequests.model({ method: 'post', url: `${orderingBase()}/baskets/create`, body, cache: BASKET });
  }

  /**
   * A basket with the lines of an order or a favourite. `withoutCache` makes one beside the guest's own: it comes as plain
   * data, and the current basket stays the current one.
   */
  createBasketFromOrder(
    source: Order | FavoriteOrder,
    user?: User | null,
    ignoreUnavailable = false,
    withoutCache = false,
  ): Promise<Basket> {
    // The two sources differ in path and in the name of the id: favourite 5 goes to
    // 'createfromfave' as `faveid: 5`, an order to 'createfromorder' as `id`.
    const fromFavorite = source instanceof FavoriteOrder;
    // Refused before anything is sent. The method is not async, so a `throw` would hit the caller
    // at once instead of arriving as a rejection like the other failures. The reason stands in
    // `error`.
    if (fromFavorite && !user)
      return Promise.reject({ error: 'Authentication is required to recreate from instanceof FavoriteOrder' });
    const request: ClientRequest = {
      method: 'post',
      url: apiPath`${orderingBase()}/baskets/${fromFavorite ? 'createfromfave' : 'createfromorder'}`,
      query: classicToken('authtoken', user),
      body: { [fromFavorite ? 'faveid' : 'id']: source.id, ignoreunavailableproducts: ignoreUnavailable },
    };
    // Without cache wishes the request does not touch the entry 'basket', and `body` hands the
    // answer over without making a model of it.
    return withoutCache ? this.clientRequests.body(request) : this.clientRequests.model({ ...request, cache: BASKET });
  }

  getBasket(basket: Identified<string>, refresh = false): Promise<Basket> {
    // `refresh` replaces the `update: true` of `BASKET`, so a plain read may be met from what is
    // kept.
    return this.clientRequests.model({ method: 'get', url: basketUrl(basket), cache: { ...BASKET, update: refresh } });
  }

  /** The basket also carries `errors` when the store refused some of the lines. */
  addToBasket(basket: Identified<string>, products: unknown[]): Promise<Basket> {
    return this.clientRequests.model(this.batch('post', basket, products));
  }

  updateInBasket(basket: Identified<string>, products: unknown[]): Promise<Basket> {
    // Path and body are those of `addToBasket`; the method alone tells a change of lines from an
    // addition.
    return this.clientRequests.model(this.batch('put', basket, products));
  }

  deleteFromBasket(basket: Identified<string>, line: Identified): Promise<Basket> {
    return this.clientRequests.directModel(this.change('delete', basket, apiPath`/products/${idOf(line)}`));
  }

  /** A time that is to be fired by hand names no time: the kitchen waits for the guest. */
  timeWanted(basket: Identified<string>, time: TimeWanted): Promise<Basket> {
    // A time with year 2025 and the flag set goes out as the flag alone; its date fields are
    // dropped.
    const body = time.ismanualfire ? { ismanualfire: true } : time;
    return this.clientRequests.directModel(this.change('put', basket, '/timewanted', body));
  }

  asap(basket: Identified<string>): Promise<Basket> {
    // As soon as possible is expressed by having no wanted time, hence a deletion.
    return this.clientRequests.model(this.change('delete', basket, '/timewanted'));
  }

  deliveryMode(basket: Identified<string>, mode: string): Promise<Basket> {
    return this.clientRequests.model(this.change('put', basket, '/deliverymode', { deliverymode: mode }));
  }

  deliveryAddress(basket: Identified<string>, address: DeliveryAddress): Promise<Basket> {
    return this.clientRequests.model(this.change('put', basket, '/deliveryaddress', address));
  }

  dispatchAddress(basket: Identified<string>, address: DeliveryAddress): Promise<Basket> {
    return this.clientRequests.model(this.change('put', basket, '/dispatchaddress', address));
  }

  /**
   * Takes the basket itself rather than an id, because its time mode and handoff mode may be sent
   * along.
   */
  validate(basket: Basket): Promise<Basket> {
    const timeSupport: Query = [
      ['quorva', 'timemode-support'],
      ['quorva_timemode', basket.timemode],
      ['quorva_deliverymode', basket.deliverymode ?? ''],
    ];
    // The extra parameters go out only when the setting asks for them; otherwise the query stays
    // empty.
    const query = settingsStore.precheckValidateBasketValidity ? timeSupport : [];
    return this.clientRequests.directModel({ ...this.change('post', basket, '/validate', {}), query });
  }

  /** Moves the basket to another store; what that store does not sell is named in `itemsnottransferred`, by position. */
  async transfer(basket: Identified<string> | null | undefined, store: Identified | null | undefined): Promise<Basket> {
    // Both are checked before a request is built. As the method is async, the caller sees a
    // rejection and not a direct throw.
    if (!basket || !store) throw new Error("Warning: Attempted basket transfer but basket or new location isn't set");
    const request = this.change('post', basket, '/transfer', { vendorid: idOf(store) });
    // Spreads `BASKET` so that the moved basket still becomes the current one, and adds a
    // transformer for this kind of answer.
    return this.clientRequests.directModel({ ...request, cache: { ...BASKET, responseTransformer: 'transferBasket' } });
  }

  applyTip(basket: Identified<string>, amount: number): Promise<Basket> {
    return this.clientRequests.directModel(this.change('put', basket, '/tip', { amount }));
  }

  applyCoupon(basket: Identified<string>, code: string): Promise<Basket> {
    return this.clientRequests.directModel(this.change('put', basket, '/coupon', { couponcode: code }));
  }

  removeCoupon(basket: Identified<string>, couponId?: string | number | null): Promise<Basket> {
    // Null and undefined both mean that no coupon is named, and the body is then empty. An id of 0
    // would still be sent.
    return this.clientRequests.directModel(
      this.change('delete', basket, '/coupon', couponId == null ? {} : { id: couponId }),
    );
  }

  updateCustomField(value: CustomFieldValue, basketId: string): Promise<Basket> {
    return this.clientRequests.directModel(this.change('put', basketId, '/customfields', value));
  }

  deleteCustomField(field: Identified, basketId: string): Promise<Basket> {
    return this.clientRequests.directModel(this.change('delete', basketId, apiPath`/customfields/${idOf(field)}`));
  }

  /** A reward of quantity 2 is named twice. All of them belong to the membership of the first. */
  applyRewards(basket: Identified<string>, entries: { reward: WalletReward; quantity: number }[]): Promise<Basket> {
    // A with quantity 2 and B with quantity 1 give the references A, A, B and the membership of A.
    // Callers must therefore not mix memberships in one call. An empty list gives no membership
    // and no references.
    const body = {
      membershipid: entries[0]?.reward.getMemebershipId(),
      references: entries.flatMap(({ reward, quantity }) =>
        Array.from({ length: quantity }, () => reward.getReference()),
      ),
    };
    return this.clientRequests.directModel(this.change('put', basket, '/loyaltyrewards/byref', body));
  }

  applyReward(basket: Identified<string>, reward: WalletReward): Promise<Basket> {
    return this.applyRewards(basket, [{ reward, quantity: 1 }]);
  }

  removeReward(basket: Identified<string>, reward: LoyaltyReward | string | number): Promise<Basket> {
    // A reward is removed by its `rewardid`, although it is applied by its reference. A text or
    // number is taken as that id.
    const rewardId = typeof reward === 'object' ? reward.rewardid : reward;
    return this.clientRequests.directModel(this.change('delete', basket, apiPath`/loyaltyrewards/${rewardId}`));
  }

  submitBasketReferralCode(basket: Identified<string>, token: string): Promise<unknown> {
    const body = { referrals: [{ source: 'rwg_token', token }] };
    // Built without `change`, so the answer is not kept under 'basket' as those of the other
    // basket changes are.
    return this.clientRequests.directModel({
      method: 'put',
      url: basketUrl(basket, '/referrals'),
      body,
      cache: { ttl: 600 },
    });
  }

  // --- Payment ---

  async getBillingSchemes(basket: Identified<string>, refresh = false): Promise<BillingScheme[]> {
    // The basket's id is part of the key, so the schemes of one basket are not offered for
    // another.
    const cache = { ttl: 300, key: `billing-schemes-${idOf(basket)}`, update: refresh };
    const body = await this.clientRequests.directBody<{ billingschemes: BillingScheme[] }>({
      method: 'get',
      url: basketUrl(basket, '/billingschemes'),
      cache,
    });
    return body.billingschemes.map((scheme) => new BillingScheme(scheme));
  }

  async giftCardBalance(
    basket: Identified<string>,
    cardNumber: string,
    pin: string,
    scheme: Identified,
    user?: Guest,
    challengeResponse?: string | null,
  ): Promise<GiftCardBalance> {
    // The challenge parameter is left out altogether when there is no response to send.
    const challenge: Query = challengeResponse ? [['challenge_response', challengeResponse]] : [];
    // Card number and PIN go in the body, which keeps them out of the address.
    const body = await this.clientRequests.directBody<GiftCardBalance>({
      method: 'post',
      url: basketUrl(basket, apiPath`/billingschemes/${idOf(scheme)}/retrievebalance`),
      query: [...classicToken('authtoken', user), ...challenge],
      body: { cardnumber: cardNumber, pin },
    });
    return new GiftCardBalance(body);
  }

  /** Whether a gift card with this number needs its PIN. */
  async binValidation(cardNumber: string, schemeId: string | number): Promise<boolean> {
    const url = apiPath`${orderingBase()}/billingschemes/${schemeId}/binvalidation`;
    const body = await this.clientRequests.directBody<{ ispinrequired?: boolean } | null>({
      method: 'post',
      url,
      body: { cardnumber: cardNumber },
    });
    // An answer without a body or without the field counts as no PIN needed.
    return body?.ispinrequired ?? false;
  }

  async getOloCheckoutPaymentToken(basket: Identified<string>, authtoken?: string | null): Promise<OloCheckoutToken> {
    const request: ClientRequest = {
      method: 'post',
      url: basketUrl(basket, '/checkout'),
      body: { authtoken: authtoken ?? null },
    };
    return new OloCheckoutToken(await this.clientRequests.directBody(request));
  }

  async getTokenizedTransaction(transactionId: string): Promise<PciTokens[]> {
    // Starts from the API's base address, not from `orderingBase()`, because the card tokens are
    // not under the ordering routes.
    const url = apiPath`${settingsStore.apiBaseUrl}/pci/tokens/${transactionId}`;
    const tokens = await this.clientRequests.directBody<PciTokens[]>({ method: 'get', url });
    return tokens.map((token) => new PciTokens(token));
  }

  /** Places the order. Card data goes past the ordering service; only a wallet that pays all is sent to it directly. */
  submitBasket(basket: Identified<string>, payment: object): Promise<Order> {
    // With profiles and `olopay` on, a payment marked 'digitalwallet' goes to the basket's own
    // '/submit'. With `olopay` off the same payment takes the card address. Before profiles,
    // everything goes to '/submit'.
    const paidByWallet = settingsStore.olopay && valueAt(payment, 'billingmethod') === 'digitalwallet';
    return this.place(
      settingsStore.supportsAPIv5 && !paidByWallet ? cardUrl(basket) : basketUrl(basket, '/submit'),
      payment,
    );
  }

  makeBasketPayment(basket: Identified<string>, payment: object): Promise<Order> {
    // Takes the basket's own route whatever the settings or the billing method, where
    // `submitBasket` would choose.
    return this.place(basketUrl(basket, '/submit'), payment);
  }

  multiplePayments(basket: Identified<string>, payments: object): Promise<Order> {
    // With the proxy in use, several payments go to the same card address as a single one. With it
    // disabled they have a path of their own under the basket.
    const direct = settingsStore.disablePciProxyEndpoints;
    return this.place(direct ? basketUrl(basket, '/submit/multiplepayments') : cardUrl(basket), payments);
  }

  getApplePaySession({ validationUrl }: { validationUrl: string }): Promise<unknown> {
    const url = `${orderingBase()}/apple-pay/create-session`;
    return this.clientRequests.directBody({ method: 'post', url, query: brandQuery(), body: { validationUrl } });
  }

  async getWorldpayIds(): Promise<WorldpayTransactionIds> {
    const url = `${settingsStore.apiBaseUrl}/transactionId`;
    return new WorldpayTransactionIds(await this.clientRequests.directBody({ method: 'get', url }));
  }

  // --- Placed orders ---

  /** The order with its store and, while a driver is on the way, its delivery. `fresh` asks the server in any case. */
  async order(order: Identified<string>, user?: Guest, { fresh = false } = {}): Promise<Order> {
    // The key is the one that `changeOrder` clears. The token parameter is spelt `authToken` for
    // orders and favourites but `authtoken` for baskets, so the two are not interchangeable.
    return this.clientRequests.directModel({
      method: 'get',
      url: orderUrl(order),
      query: classicToken('authToken', user),
      cache: { ttl: 300, transformer: 'order', key: `order-${idOf(order)}`, update: fresh },
    });
  }

  /**
   * Kept for a shorter time than the order itself, 60 against 300, under a key that `changeOrder`
   * clears as well. `_user` is not used.
   */
  async deliveryStatus(order: Identified<string>, _user?: Guest): Promise<DeliveryStatus[]> {
    const cache = { ttl: 60, key: `${idOf(order)}-deliverystatus` };
    const body = await this.clientRequests.body<{ deliveries: DeliveryStatus[] }>({
      method: 'get',
      url: orderUrl(order, '/deliverystatus'),
      cache,
    });
    return body.deliveries.map((delivery) => new DeliveryStatus(delivery));
  }

  /** Opens a placed order again: it becomes the current basket. */
  modifyOrder(order: Identified<string>): Promise<Basket> {
    // Carries the same `clear` wish as `place`, and also names the key under which the answer is
    // kept as the basket.
    const cache = { ttl: 600, transformer: 'basket', key: 'basket', clear: '1' };
    return this.clientRequests.directModel({ method: 'post', url: orderUrl(order, '/edit'), cache });
  }

  async cancelOrder(order: Identified<string>): Promise<Order> {
    const request = this.changeOrder<Order>(order, orderUrl(order, '/cancel'), {});
    const isCanceled = ({ status }: Order) => status === STATUS_CANCELED;
    // A failed request still ends well when the order, read again, turns out to be canceled. In
    // any other state the caller gets the first failure.
    return new Order(await request.catch((failure: unknown) => this.changedDespite(failure, order, isCanceled)));
  }

  async submitUserArrived(order: Identified<string>): Promise<Order> {
    // No second look at the order here: a failure rejects at once.
    return new Order(await this.changeOrder(order, orderUrl(order, '/arrival'), { arrival: 'arrived' }));
  }

  /** Has an order made that waited for the guest's word. The answer's outcome stands in `success` and `error`. */
  async submitManulFire(
    order: Order | string,
    handoffMode?: string | null,
    customFieldValues?: CustomFieldValue[] | null,
  ): Promise<Order> {
    // A choice needs the order itself, since a bare id tells nothing about the store. So 'o' with
    // 'pickup' sends an empty body, the mode notwithstanding. Custom field values count as a
    // choice even where the store does not offer one.
    const withChoice =
      typeof order === 'object' && (order.restaurant?.allowhandoffchoiceatmanualfire || customFieldValues);
    // A given mode wins over the order's own. A dine-in order without further arguments sends
    // 'dinein' and an empty list of fields.
    const choice = withChoice && {
      handoffmode: handoffMode ?? order.getDeliveryMode(),
      customfieldvalues: customFieldValues ?? [],
    };
    const request = this.changeOrder<{ order?: Order; success?: boolean; message?: string }>(
      order,
      apiPath`${orderingBase()}/orders/byid/${idOf(order)}/manualfire`,
      choice || {},
    );
    // Ready counts too, because the kitchen may have moved past preparing by the time the order is
    // read again.
    const isStarted = ({ status }: Order) => status === STATUS_PREPPING || status === STATUS_READY;
    // The recovery builds an answer of the usual shape, so the line that makes the `Order` need
    // not know which way it came.
    const answer = await request.catch(async (failure: unknown) => {
      return { order: await this.changedDespite(failure, order, isStarted), success: true, message: undefined };
    });
    // The outcome follows the spread, so it wins over fields of the same name in the order. If the
    // answer holds no order, the result carries the outcome alone.
    return new Order({ ...answer.order, success: answer.success, error: answer.message });
  }

  async createUserFromOrder(order: Identified<string>, password: string, optin = false): Promise<User> {
    const request: ClientRequest = { method: 'post', url: orderUrl(order, '/createuser'), body: { password, optin } };
    return new User(await this.clientRequests.directBody(request));
  }

  sendEmail(notice: object): Promise<unknown> {
    return this.clientRequests.directBody({
      method: 'post',
      url: `${orderingBase()}/reviews/notify`,
      query: brandQuery(),
      body: notice,
    });
  }

  // --- What the guest saved ---

  recent(user?: Guest, refresh = false): Promise<Order[]> {
    // Without a guest there is nothing to ask for, so the list is empty and no request is made.
    return user ? this.clientRequests.model(this.recentRequest(user, refresh)) : Promise.resolve([]);
  }

  /** Quicker than the orders themselves, whose stores are read too. */
  async recentIds(user: Guest): Promise<Order['id'][]> {
    // Takes the address of the recent orders but leaves their cache wishes behind. With them, the
    // bare answer would end up under the key 'recent', where whole orders are expected. The
    // refresh flag therefore has no effect here.
    const { method, url, query } = this.recentRequest(user, true);
    const { orders } = await this.clientRequests.directBody<{ orders: Pick<Order, 'id'>[] }>({ method, url, query });
    return orders.map(({ id }) => id);
  }

  async billingAccounts(user: Guest): Promise<BillingAccount[]> {
    const cache = { ttl: 300, key: 'billing-accounts' };
    const body = await this.clientRequests.body<{ billingaccounts: BillingAccount[] }>({
      method: 'get',
      url: guestUrl(user, '/billingaccounts'),
      cache,
    });
    // The accounts come under `billingaccounts` as raw data; each becomes a model before the
    // caller sees it.
    return body.billingaccounts.map((account) => new BillingAccount(account));
  }

  setDefaultBillingAccount(user: Guest, account: BillingAccount | string | number): Promise<HttpResponse<unknown>> {
    // The default is set through '/creditcards', while the list and the deletion use
    // '/billingaccounts'.
    const url = guestUrl(user, apiPath`/creditcards/${accountIdOf(account)}`);
    // Names the key that `billingAccounts` reads, so the change and the list concern the same kept
    // entry.
    const cache = { ttl: 300, key: 'billing-accounts', update: true };
    return this.clientRequests.directResponse({ method: 'put', url, body: { isdefault: true }, cache });
  }

  deleteBillingAccount(user: Guest, account: BillingAccount | string | number): Promise<unknown> {
    const url = guestUrl(user, apiPath`/billingaccounts/${accountIdOf(account)}`);
    return this.clientRequests.directBody({
      method: 'delete',
      url,
      cache: { ttl: 300, key: 'billing-accounts', update: true },
    });
  }

  async deliveryAddresses(user: Guest, refresh = false): Promise<Address[]> {
    // `deleteDeliveryAddress` uses this key too, so both must keep the same spelling.
    const cache = { ttl: 300, key: 'saved-delivery-addresses', update: refresh };
    const body = await this.clientRequests.body<{ deliveryaddresses: Address[] }>({
      method: 'get',
      url: guestUrl(user, '/userdeliveryaddresses'),
      cache,
    });
    return body.deliveryaddresses.map((address) => new Address(address));
  }

  deleteDeliveryAddress(user: Guest, address: Identified): Promise<unknown> {
    const url = guestUrl(user, apiPath`/userdeliveryaddresses/${idOf(address)}`);
    return this.clientRequests.directBody({
      method: 'delete',
      url,
      cache: { ttl: 300, key: 'saved-delivery-addresses', update: true },
    });
  }

  /** The guest's favourite stores, with their opening hours of the coming week. */
  async favoriteLocations(user: Guest, refresh = false): Promise<Restaurant[]> {
    // The window of opening hours runs from yesterday to seven days ahead: on 1 March 2025 from 28
    // February to 8 March.
    const body = await this.clientRequests.body<{ favelocations: { restaurant: Restaurant }[] }>({
      method: 'get',
      url: guestUrl(user, '/favelocations'),
      query: calendarWindow(7),
      cache: { ttl: 600, transformer: 'restaurants', key: 'fav-locs', update: refresh },
    });
    // Each favourite wraps its store in `restaurant`; callers get the bare stores.
    return body.favelocations.map(({ restaurant }) => new Restaurant(restaurant));
  }

  async addFavoriteLocation(user: Guest, store: Identified): Promise<FavoriteLocation> {
    return new FavoriteLocation(await this.clientRequests.directBody(this.changeFavoriteLocation('post', user, store)));
  }

  deleteFavoriteLocation(user: Guest, store: Identified): Promise<unknown> {
    return this.clientRequests.directBody(this.changeFavoriteLocation('delete', user, store));
  }

  favoriteOrders(user: Guest, refresh = false): Promise<FavoriteOrder[]> {
    return this.clientRequests.directModel({
      method: 'get',
      url: guestUrl(user, '/faves'),
      query: classicToken('authToken', user),
      cache: { ttl: 600, transformer: 'favorite', key: 'favorite', update: refresh },
    });
  }

  async addFavoriteOrder(user: Guest, basket: Identified<string>, description: string): Promise<FavoriteOrder[]> {
    // Sends the basket's id rather than its contents. The answer holds a list, so callers get
    // favourites in the plural and not just the new one.
    const body = await this.clientRequests.body<{ faves: FavoriteOrder[] }>({
      method: 'post',
      url: guestUrl(user, '/faves'),
      body: { basketid: idOf(basket), description },
      cache: { ttl: 600, key: 'favorite', update: true },
    });
    return body.faves.map((fave) => new FavoriteOrder(fave));
  }

  deleteFavoriteOrder(user: Guest, fave: Identified): Promise<unknown> {
    const url = guestUrl(user, apiPath`/faves/${idOf(fave)}`);
    return this.clientRequests.directBody({
      method: 'delete',
      url,
      cache: { ttl: 600, key: 'favorite', update: true },
    });
  }

  async getSavedProducts(user: Guest, refresh = false): Promise<{ savedproducts: SavedProduct[] }> {
    const cache = { ttl: 600, key: 'savedproducts', update: refresh };
    const body = await this.clientRequests.body<{ savedproducts: SavedProduct[] }>({
      method: 'get',
      url: savedProductsUrl(user),
      cache,
    });
    // Other fields of the answer are passed on as they came; the list alone is replaced by models.
    return { ...body, savedproducts: body.savedproducts.map((saved) => new SavedProduct(saved)) };
  }

  async addSavedProduct(user: Guest, product: object): Promise<{ product: SavedProductDetails }> {
    // Clears the kept list instead of updating it, because this answer is not a list of saved
    // products and must not take its place.
    const request: ClientRequest = {
      method: 'post',
      url: savedProductsUrl(user),
      body: product,
      cache: { clear: 'savedproducts' },
    };
    // `product` is built from what the caller passed in, and wins over a field of that name in the
    // answer.
    return { ...(await this.clientRequests.body<object>(request)), product: new SavedProductDetails(product) };
  }

  async deleteSavedProduct(user: Guest, saved: Identified): Promise<Record<string, never>> {
    const url = apiPath`${savedProductsUrl(user)}/${idOf(saved)}`;
    await this.clientRequests.body({ method: 'delete', url, cache: { clear: 'savedproducts' } });
    // Whatever the server answered is dropped; the caller learns of success by the promise
    // resolving.
    return {};
  }

  async migration(email: string): Promise<void> {
    // The answer is not passed on, so a caller can tell only whether the request succeeded.
    await this.clientRequests.directBody({
      method: 'get',
      url: `${orderingBase()}/migration`,
      query: [['email', email]],
    });
  }

  // --- Loyalty ---

  /** The rewards that the guest could use on an order at this store. */
  async qualifyingRewards(user: Guest, store: Identified): Promise<LoyaltyReward[]> {
    return this.rewards({
      method: 'get',
      url: guestUrl(user, '/qualifyingrewards'),
      query: [['vendorid', idOf(store)]],
      cache: { ttl: 600, key: 'qualifyingrewards' },
    });
  }

  async basketQualifyingRewards(
    user: User,
    basket: Identified<string>,
    membershipId?: string | null,
  ): Promise<LoyaltyReward[]> {
    // An empty membership id counts as none and gives way to the guest's own number.
    return this.rewards({
      method: 'get',
      url: basketUrl(basket, '/loyaltyrewards/qualifying'),
      query: [['membershipid', membershipId || membershipOf(user)], ...classicToken('authtoken', user)],
      cache: { ttl: 600 },
    });
  }

  async loyaltySchemes(user: Guest, basket: Identified<string>): Promise<LoyaltyScheme> {
    const url = basketUrl(basket, '/loyaltyschemes');
    const body = await this.clientRequests.body<{ schemes: LoyaltyScheme[] }>({
      method: 'get',
      url,
      query: classicToken('authtoken', user),
      cache: { ttl: 600 },
    });
    // The first scheme alone is used. An empty list gives a scheme whose `membership` is null, so
    // callers need not expect undefined in place of a scheme.
    return new LoyaltyScheme(body.schemes[0] ?? { membership: null });
  }

  async addUserMembershipToLoyaltyScheme(
    user: User,
    basket: Identified<string>,
    scheme: LoyaltyScheme,
  ): Promise<LoyaltyScheme> {
    // A number in the scheme comes first; without one, or with an empty one, the guest's own id
    // stands in.
    const membershipnumber = scheme.membership?.membershipnumber || membershipOf(user);
    const body = { schemeid: scheme.id, membershipnumber, checkbalance: true, checkrewards: true };
    const answer = await this.clientRequests.body<LoyaltyScheme & { schemes?: LoyaltyScheme[] }>({
      method: 'post',
      url: basketUrl(basket, '/loyaltyschemes'),
      body,
    });
    // The answer may list schemes or be the scheme itself. The presence of `schemes` decides, and
    // the first entry is taken.
    return new LoyaltyScheme(answer.schemes ? answer.schemes[0] : answer);
  }

  /**
   * Shared by `recent`, `recentIds` and the subclass, which adds headers to it. Changes to address
   * or key therefore reach all three.
   */
  protected recentRequest(user: Guest, refresh: boolean): ClientRequest {
    return {
      method: 'get',
      url: guestUrl(user, '/recentorders'),
      query: classicToken('authToken', user),
      cache: { ttl: 300, transformer: 'recent', key: 'recent', update: refresh },
    };
  }

  /** Sends the payment. Everything that was kept may be out of date once an order is placed. */
  protected async place(url: string, payment: object): Promise<Order> {
    // A failed payment rejects as it is. The second look that `cancelOrder` takes is not possible
    // here, since no order id is known yet.
    return new Order(
      await this.clientRequests.directBody({ method: 'post', url, body: payment, cache: { clear: '1' } }),
    );
  }

  private change(
    method: 'post' | 'put' | 'delete',
    basket: Identified<string>,
    path: string,
    body?: unknown,
  ): ClientRequest {
    // `body` stays undefined for deletions that name their object in the path. The `BASKET` wishes
    // make each answer the current basket.
    return { method, url: basketUrl(basket, path), body, cache: BASKET };
  }

  private batch(method: 'post' | 'put', basket: Identified<string>, products: unknown[]): ClientRequest {
    const request = this.change(method, basket, '/products/batch', { products });
    // Copies `BASKET` rather than adding to it: the constant is shared by every basket call, and a
    // transformer set on it would reach them all.
    return { ...request, cache: { ...BASKET, responseTransformer: 'addToBasket' } };
  }

  /** The order after a change that seemed to fail, when it turns out to be made: only the answer was lost. Else the failure stands. */
  private async changedDespite(
    failure: unknown,
    order: Identified<string>,
    isChanged: (now: Order) => boolean,
  ): Promise<Order> {
    // Read afresh, because a kept copy could show the state before the change. If this read fails
    // as well, null leads to the first failure being thrown, not the second.
    const now = await this.order(order, null, { fresh: true }).catch(() => null); // logged with the request
    // A cancellation whose answer got lost finds the order canceled and returns it; an order still
    // in preparation leaves the failure standing.
    if (!now || !isChanged(now)) throw failure;
    return now;
  }

  /** Drops what is kept of the order, whether or not the change succeeds. */
  private changeOrder<T>(order: Identified<string>, url: string, body: object): Promise<T> {
    const id = idOf(order);
    // For order 'o' the list reads 'order-o,recent,o-deliverystatus', the keys of `order`,
    // `recentRequest` and `deliveryStatus`. Renaming one of them there without doing so here would
    // leave old data in place.
    return this.clientRequests.directBody({
      method: 'post',
      url,
      body,
      cache: { clear: `order-${id},recent,${id}-deliverystatus` },
    });
  }

  /**
   * Adding and removing differ in the method alone, and share the key 'fav-locs' with
   * `favoriteLocations`.
   */
  private changeFavoriteLocation(method: 'post' | 'delete', user: Guest, store: Identified): ClientRequest {
    return {
      method,
      url: guestUrl(user, apiPath`/favelocations/${idOf(store)}`),
      cache: { ttl: 600, key: 'fav-locs', update: true },
    };
  }

  /**
   * Both lists of qualifying rewards come through here, since their answers have the same shape.
   */
  private async rewards(request: ClientRequest): Promise<LoyaltyReward[]> {
    const body = await this.clientRequests.body<{ rewards: LoyaltyReward[] }>(request);
    return body.rewards.map((reward) => new LoyaltyReward(reward));
  }
}

/** Prices and products differ between the handoff modes, so each mode's menu is kept for itself. */
function keyForMode(key: string, deliveryMode: string | null | undefined): string {
  // An empty mode counts as none, so it shares the plain key.
  return deliveryMode ? `${key}_${deliveryMode}` : key;
}

/**
 * An account object must already have its `accountid`: the assertion satisfies the type checker
 * and checks nothing at run time.
 */
export function accountIdOf(account: BillingAccount | string | number): string | number {
  return typeof account === 'object' ? account.accountid! : account;
}

function membershipOf(user: User): string {
  // The loyalty id goes before the user id. A guest with neither gives an empty text, so the
  // result is a string in each case.
  return user.loyaltyId || user.userId || '';
}
