import { EnvironmentInjector, Injectable, inject, runInInjectionContext } from '@angular/core';
import { Subject } from 'rxjs';
import type { SignInOptions } from '../../contracts/sso-provider';
import type { AlertContent } from '../../models/screens/alert-content';
import type { Address } from '../../models/places/address';
import type { Basket } from '../../models/basket/basket';
import type { BasketProduct } from '../../models/basket/basket-product';
import type { BillingAccount } from '../../models/payment/billing-account';
import type { CategoryRedirect } from '../../models/menu/category-redirect';
import type { ContactDetails } from '../../models/guests/contact-details';
import type { HandedToken, SocialCredentials } from '../../models/guests/credentials';
import type { CustomFieldValue } from '../../models/basket/custom-field-value';
import type { DeliveryAddress } from '../../models/places/delivery-address';
import { SsoProviderType } from '../../models/enumerations';
import type { FavoriteOrder } from '../../models/orders/favorite-order';
import type { LoyaltyReward } from '../../models/loyalty/loyalty-reward';
import type { MobileAppSettings } from '../../models/screens/mobile-app-settings';
import type { Order } from '../../models/orders/order';
import type { PasswordChange } from '../../models/guests/password-change';
import type { PendingConfirmation } from '../../models/guests/pending-confirmation';
import type { Product } from '../../models/menu/product';
import type { ProductRedirect } from '../../models/menu/product-redirect';
import type { PurchasableReward } from '../../models/loyalty/purchasable-reward';
import type { PushTokens } from '../../models/guests/push-tokens';
import type { Restaurant } from '../../models/stores/restaurant';
import type { SavedProduct } from '../../models/menu/saved-product';
import type { TimeWanted } from '../../models/basket/time-wanted';
import type { User } from '../../models/guests/user';
import { settingsStore } from '../../settings/settings-store';
import { fetched } from '../../util/fetched';
import type { OffsetDate } from '../../util/time/offset-date';
import { AppStateSelectors } from '../app-state-selectors';
import { StateDispatcher } from '../state-dispatcher';
import type { AppStateActionType } from '../store/app-state-reducer';
import type { ContactChoices } from './guests/account-operations';
import type { BagWish, Successor } from './basket/bag-replacement';
import { BasketChanges } from './basket/basket-changes';
import { BasketLines } from './basket/basket-lines';
import { BasketOperations } from './basket/basket-operations';
import type { PaymentSubmission } from './basket/checkout-operations';
import type { RewardEntry } from './basket/discount-operations';
import { ErrorOperations } from './error-operations';
import type { LaterGroups } from './later-groups';
import { MenuOperations } from './menu-operations';
import type { SignIn } from './guests/provider-credentials';
import type { StateAction } from './state-action';
import { type SearchAddress, StoreOperations } from './store-operations';
import { type AlertArguments, type Question, ViewOperations } from './view-operations';

/**
 * The one way for pages and services to reach the back end and to change the shared state. This class is the table of
 * contents; the groups beside it do the work and call each other through it, so that a brand's override always counts.
 *
 * An operation that reaches the back end returns a promise. When it fails, the failure stands in the state's `errors`
 * and the promise rejects with the server's own error body. Results are read from the state, not only from the promise.
 */
@Injectable({ providedIn: 'root' })
export class AppStateActions {
  private readonly stateDispatcher = inject(StateDispatcher);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly environmentInjector = inject(EnvironmentInjector);
  private laterGroups?: Promise<LaterGroups>;

  /** The one way into the state's bag. For the groups; pages call the operations below. */
  readonly basketChanges = new BasketChanges(this);

  protected readonly failures = new ErrorOperations(this);
  protected readonly stores = new StoreOperations(this);
  protected readonly menus = new MenuOperations(this);
  protected readonly baskets = new BasketOperations(this);
  protected readonly lines = new BasketLines(this);
  protected readonly views = new ViewOperations(this);

  /** Fires when a diagnostic coupon word was handled: the coupon form then empties its input and its error text. */
  readonly clearCouponCode$ = new Subject<void>();

  /** Changes the state by one action and gives that action back. For the groups; pages call the operations below. */
  dispatch<T>(type: AppStateActionType, payload?: T): StateAction<T> {
    this.stateDispatcher.dispatch(type, payload);
    return { type, payload };
  }

  /** The store itself. */
  getStore() {
    return this.appStateSelectors.getStore();
  }

  /**
   * Runs an operation of the groups that aren't needed to look at a menu. The first one fetches them all; out of reach of the
   * server it fails, and the next one tries again.
   */
  protected async later<T>(operation: (groups: LaterGroups) => T): Promise<Awaited<T>> {
    this.laterGroups ??= fetched(() => import('./later-groups')).then(
      (file) => runInInjectionContext(this.environmentInjector, () => new file.LaterGroups(this)),
      (failure) => {
        this.laterGroups = undefined;
        throw failure;
      },
    );
    return await operation(await this.laterGroups);
  }

  // --- Failures ---

  /** The text that a guest may read about a failure; never empty. */
  getErrorMessage(failure: unknown) {
    return this.failures.getErrorMessage(failure);
  }

  /** The HTTP status (or the code) of a failure, when it has one. */
  getStatusCode(failure: unknown) {
    return this.failures.getStatusCode(failure);
  }

  /** "olo-209" for a failure that the ordering service numbered 209, else null. */
  getSpecificErrorCode(failure: unknown) {
    return this.failures.getSpecificErrorCode(failure);
  }

  /** The number in a text such as "olo-209"; 0 without a text. */
  extractErrorCode(code: string | null | undefined) {
    return this.failures.extractErrorCode(code);
  }

  /** Stores the failure in `errors` (null clears it) and signs the guest out when the session is over (101). */
  handleActionError(failure: unknown) {
    this.failures.handleActionError(failure);
  }

  /** Empties `errors`. */
  clearErrors() {
    this.handleActionError(null);
  }

  /** Adds one notice to those collected in `errors`. */
  appendError(error: unknown) {
    this.appendErrors([error]);
  }

  /** Adds notices to those collected in `errors`, keeping what stands there. */
  appendErrors(errors: unknown[]) {
    this.failures.appendErrors(errors);
  }

  /** Runs the step for one item after the other; the first failure ends the run. */
  asyncForEach<T>(list: T[], step: (item: T, index: number, list: T[]) => unknown) {
    return this.failures.asyncForEach(list, step);
  }

  // --- Stores and menus ---

  /** Finds the stores around an address; the very same record again gives the earlier result without a request. */
  setSearchLocation(address: SearchAddress | null | undefined) {
    return this.stores.setSearchLocation(address);
  }

  /** Finds the stores around a point. */
  getLocations(latitude: number, longitude: number, radius?: number, limit?: number) {
    return this.stores.getLocations(latitude, longitude, radius, limit);
  }

  /** Puts every store of the chain into the search results. */
  getAllLocations() {
    return this.stores.getAllLocations();
  }

  /** Finds the stores around a typed address. */
  getLocationsByAddress(address: string) {
    return this.stores.getLocationsByAddress(address);
  }

  /** Empties the search results. */
  clearLocations() {
    this.stores.clearLocations();
  }

  /**
   * Selects a store and brings the basket along (`bringBasket`). With `manageBasket` off the store is only loaded; so is one
   * that takes its orders elsewhere (`leaveAddress`), which the page then leaves for.
   */
  getLocation(idOrSlug: number | string, manageBasket: false): Promise<Restaurant | null | undefined>;
  getLocation(idOrSlug: number | string, manageBasket?: true): Promise<StateAction<Restaurant> | null | undefined>;
  getLocation(idOrSlug: number | string, manageBasket = true): Promise<unknown> {
    return this.stores.getLocation(idOrSlug, manageBasket);
  }

  /** Loads the menu of a store for the basket's handoff mode, then selects the store. */
  setLocation(store: Restaurant | number | string) {
    return this.stores.setLocation(store);
  }

  /** Loads the selected store again. */
  refreshLocation() {
    return this.stores.refreshLocation();
  }

  /** Leaves no store selected; the basket stays. */
  clearSelectedLocation() {
    this.stores.clearSelectedLocation();
  }

  /** Names the store that the location drawer shows. */
  async setActiveDrawerLocation(store: Restaurant | null) {
    this.stores.setActiveDrawerLocation(store);
  }

  /** Opens or closes the location drawer. */
  toggleLocationDrawer(open: boolean) {
    this.stores.toggleLocationDrawer(open);
  }

  /** Lends the finder's map to other parts; null when the finder closes. */
  setMap(map: unknown) {
    this.stores.setMap(map);
  }

  /** Loads the menu of a store for the handoff mode of the basket; only the newest request reaches the state. */
  getMenu(store: Restaurant) {
    return this.menus.getMenu(store);
  }

  /** Loads the chain-wide menu, where the deployment has one. */
  getGlobalMenu() {
    return this.menus.getGlobalMenu();
  }

  /** The option groups of a product for the basket's handoff mode; `keep` also shows them on the product page. */
  getModifiers(store: Restaurant, product: Product, keep = true) {
    return this.menus.getModifiers(store, product, keep);
  }

  /** Forgets the option groups of the product page. */
  clearProduct() {
    this.menus.clearProduct();
  }

  /** Takes lines out of the basket that the store's menu hides, such as utensils; gives the basket that remains. */
  removeHiddenProducts(basket: Basket) {
    return this.menus.removeHiddenProducts(basket);
  }

  /** The category that the menu page opens once a store is chosen. */
  setCategoryRedirect(redirect: CategoryRedirect) {
    this.menus.setCategoryRedirect(redirect);
  }

  clearCategoryRedirect() {
    this.menus.setCategoryRedirect(null);
  }

  /** The product that the menu page opens once a store is chosen. */
  setProductRedirect(redirect: ProductRedirect) {
    this.menus.setProductRedirect(redirect);
  }

  clearProductRedirect() {
    this.menus.setProductRedirect(null);
  }

  // --- Basket ---

  // Whatever moves or replaces the basket goes through `BagReplacement`, and fails with `BagKept` when the guest says no.

  /** Begins an empty basket at a store, with the time, mode and address wanted. */
  createBasket(
    store: Restaurant | number | string,
    timeWanted?: TimeWanted | OffsetDate | null,
    mode?: string | null,
    address?: DeliveryAddress | null,
  ): Promise<void> {
    const isPlain = !timeWanted && !mode && !this.appStateSelectors.snapshot.basket;
    return isPlain
      ? this.baskets.beginFirstBasket(store)
      : this.replaceBasket(store, { time: timeWanted, mode, address });
  }

  /** Begins a basket in place of the guest's, which stays until the new one has all that is wished. */
  replaceBasket(store: Restaurant | number | string, wish: BagWish): Promise<void> {
    return this.later(({ replacement }) => replacement.begin(store, wish));
  }

  /** Begins a basket with the lines of a past or favourite order. */
  createBasketFromOrder(source: Order | FavoriteOrder, ignoreUnavailable = false) {
    return this.later(({ replacement }) => replacement.reorder(source, ignoreUnavailable));
  }

  /**
   * Moves the basket to another store, or begins a new one there when it can't be moved, and names what stays behind. When
   * that fails, basket, menu and selected store all stay at the old store.
   */
  transferBasket(store: Restaurant, mode?: string | null, address?: DeliveryAddress | null, wish?: BagWish) {
    return this.later(({ replacement }) => replacement.move(store, { ...wish, mode, address }));
  }

  /** The same for a store that the guest only looks at: the basket keeps its mode where it can. */
  bringBasket(store: Restaurant) {
    return this.transferBasket(store);
  }

  /** Whether the basket may give way: an empty one does, a filled one when the guest agrees. They aren't asked twice. */
  mayReplaceBasket(successor: Successor = 'order') {
    return this.later(({ replacement }) => replacement.mayGiveWay(successor));
  }

  /** Names what the last copy of the basket has left behind, if anything, after other notices. */
  tellLeftBehind(notices?: string[]) {
    return this.later(({ replacement }) => replacement.tellLeftBehind(notices));
  }

  /** For `basketChanges` and the checkout: names the store where the basket turns out to be. */
  _tellMoved(): Promise<void> {
    return this.later(({ replacement }) => replacement.tellMoved());
  }

  /** Resolves when the guest has read what was left behind; for callers that open a dialog next. */
  leftBehindRead() {
    return this.later(({ replacement }) => replacement.noticeRead());
  }

  /** Selects the basket's store, as it was chosen or as it came with the basket; never fails. */
  followBasket(basket: Basket, store?: Restaurant | null) {
    return this.baskets.followBasket(basket, store);
  }

  /** Copies the basket into a new one of the guest now signed in or out; the old one stays until the copy is whole. */
  initializeBasket(): Promise<void> {
    return this.later(({ renewal }) => renewal.initializeBasket(true));
  }

  /** A basket that can no longer change the placed order it was made of becomes one of its own, and the guest is told. */
  async detachBasket(): Promise<void> {
    if (!this.appStateSelectors.snapshot.basket?.reopenedOrder) return; // hardly any does, and the rest is a download
    await this.later(({ renewal }) => renewal.detach());
  }

  /** The basket once all changes that were asked for until now are made. */
  settledBasket(): Promise<Basket | null> {
    return this.basketChanges.inTurn(async (basket) => basket);
  }

  /** For `basketChanges`, within its turn: copies the basket that a guest left at sign-out. */
  _takeOverBasket(): Promise<void> {
    return this.later(({ renewal }) => renewal.takeOver());
  }

  /** The products that a transfer answer lists under whole-number keys. */
  convertItemsNotTransferred(basket: object) {
    return this.lines.convertItemsNotTransferred(basket);
  }

  /** Reads the basket; an unreachable server leaves the one in the state, and the operation never fails. */
  getBasket(refresh = false) {
    return this.baskets.getBasket(refresh);
  }

  /** Reads the basket and its store afresh. */
  refreshBasket() {
    return this.baskets.refreshBasket();
  }

  /** Has the server check the basket before the checkout; fails with what the guest must change. */
  validateBasket(validate = true) {
    return this.baskets.validateBasket(validate);
  }

  /** Says whether the basket passed its check since its last change. */
  setBasketWasValidated(validated: boolean) {
    this.baskets.setBasketWasValidated(validated);
  }

  /** Shows the guest's basket with marks of the app's own; one that is no longer theirs changes nothing. */
  setBasket(basket: Basket) {
    return this.baskets.setBasket(basket);
  }

  /** Forgets the basket and the referral it came with. */
  clearBasket() {
    this.baskets.clearBasket();
  }

  /** Forgets which products the last transfer left behind. */
  clearNonTransferable() {
    this.baskets.clearNonTransferable();
  }

  /** Keeps an address that a guest without account has typed. */
  addGuestAddress(address: Address) {
    this.baskets.addGuestAddress(address);
  }

  /** Adds products, beginning a basket first where there is none; a given store always begins a new one. */
  addToBasket(products: object[], store?: Restaurant | null, validate = false) {
    return this.lines.addToBasket(products, store, validate);
  }

  /** Changes lines of the basket; fails with the list of lines that the store refused. */
  updateInBasket(lines: BasketProduct[], validate = false) {
    return this.lines.updateInBasket(lines, validate);
  }

  /** Takes a line out of the basket. */
  deleteFromBasket(line: BasketProduct, validate = false) {
    return this.lines.deleteFromBasket(line, validate);
  }

  /** Sets the handoff mode and reloads the menu for it. Every change away from dine-in also takes the hold off. */
  setDeliveryMode(mode: string) {
    return this.later(({ handoff }) => handoff.setDeliveryMode(mode));
  }

  makePickup() {
    return this.later(({ handoff }) => handoff.makePickup());
  }

  makeCurbside() {
    return this.later(({ handoff }) => handoff.makeCurbside());
  }

  /** Delivery by the store itself. */
  makeDelivery(address: DeliveryAddress) {
    return this.later(({ handoff }) => handoff.makeDelivery(address));
  }

  /** Delivery by a delivery service. */
  makeDispatch(address: DeliveryAddress) {
    return this.later(({ handoff }) => handoff.makeDispatch(address));
  }

  /** Sets the address of a delivery by the store, which also sets the mode. */
  setDeliveryAddress(address: DeliveryAddress) {
    return this.later(({ handoff }) => handoff.setDeliveryAddress(address));
  }

  /** Sets the address of a delivery by a delivery service, which also sets the mode. */
  setDispatchAddress(address: DeliveryAddress) {
    return this.later(({ handoff }) => handoff.setDispatchAddress(address));
  }

  /** Sends the address again with new instructions; does nothing for a basket that isn't delivered. */
  setDeliveryInstructions(address: DeliveryAddress) {
    return this.later(({ handoff }) => handoff.setDeliveryInstructions(address));
  }

  /** Mode of a basket that isn't shown yet: the state stays as it is. */
  _setDeliveryMode(mode: string, basket?: Basket) {
    return this.later(({ handoff }) => handoff._setDeliveryMode(mode, basket));
  }

  /** Delivery address of a basket that isn't shown yet. */
  _setDeliveryAddress(address: DeliveryAddress, basket?: Basket) {
    return this.later(({ handoff }) => handoff._setDeliveryAddress(address, basket));
  }

  /** Dispatch address of a basket that isn't shown yet. */
  _setDispatchAddress(address: DeliveryAddress, basket?: Basket) {
    return this.later(({ handoff }) => handoff._setDispatchAddress(address, basket));
  }

  /** Sets the time wanted; with `manualFire` the store holds the order until the guest asks for it. */
  setTimeWanted(time?: TimeWanted | OffsetDate | null, manualFire = false) {
    return this.later(({ handoff }) => handoff.setTimeWanted(time, manualFire));
  }

  /** Wants the order as soon as possible. */
  setAsap() {
    return this.later(({ handoff }) => handoff.setAsap());
  }

  /** Answers a question of the store, such as the car at curbside. */
  setCustomField(value: CustomFieldValue, basketId: string) {
    return this.later(({ handoff }) => handoff.setCustomField(value, basketId));
  }

  deleteCustomField(field: CustomFieldValue, basketId: string) {
    return this.later(({ handoff }) => handoff.deleteCustomField(field, basketId));
  }

  // --- Tips, coupons, rewards, checkout ---

  /**
   * Remembers the chosen tip and sends its amount when it is another than the basket's. Neither index nor amount
   * removes the tip. `isDefault` says who chose: true the store's default, false the guest.
   */
  applyTip(index?: number | null, amount?: number | null, isDefault?: boolean) {
    return this.later(({ discounts }) => discounts.applyTip(index, amount, isDefault));
  }

  /** Applies a coupon, in place of a reward where the two can't be combined; a refused coupon costs no reward. */
  applyCoupon(code: string) {
    return this.later(({ discounts }) => discounts.applyCoupon(code));
  }

  removeCoupon() {
    return this.later(({ discounts }) => discounts.removeCoupon());
  }

  /** Applies rewards, in place of a coupon where the two can't be combined; a refused reward costs no coupon. */
  applyRewards(entries: RewardEntry[]) {
    return this.later(({ discounts }) => discounts.applyRewards(entries));
  }

  applyReward(reward: LoyaltyReward) {
    return this.applyRewards([{ reward, quantity: 1 }]);
  }

  removeReward(reward: LoyaltyReward) {
    return this.later(({ discounts }) => discounts.removeReward(reward));
  }

  /** Asks which rewards the guest may use at the basket's store; the list follows in the state (`rewards`). `ttl` goes to the loyalty provider. */
  getRewards(ttl?: string) {
    return this.later(({ discounts }) => discounts.getRewards(ttl));
  }

  /**
   * Places the order; `submit` replaces the usual request, for instance for a digital wallet. An order that was placed though
   * its answer was lost is a success too; it has no `id` when it can't be found among the guest's orders. Fails with
   * `OrderInDoubt` when nobody can tell whether it was placed. Nothing is sent when the bag no longer costs the `total` that
   * the guest has seen.
   */
  checkout(submission: PaymentSubmission, submit?: () => Promise<Order>, total?: number) {
    return this.later(({ orders }) => orders.checkout(submission, submit, total));
  }

  /** The order of a bag for which a payment may have gone out before, once that is over; null when the bag is open. */
  findOrder(basket: Basket, submission: PaymentSubmission = {}) {
    return this.later(({ orders }) => orders.findOrder(basket, submission));
  }

  /** For the groups: whether a bag can still be ordered after a payment for it has gone out. Fails when nobody can tell. */
  _isUnpaid(basket: Basket) {
    return this.later(({ orders }) => orders.isUnpaid(basket));
  }

  /** For the groups: tells a guest who is elsewhere that their bag was ordered, and leads to its order. */
  _tellPlaced(basket: Basket, refusal: unknown) {
    return this.later(({ orders }) => orders.tellPlaced(basket, refusal));
  }

  /** Has the store start on an order that it holds for the guest. */
  submitManualFire(order: Order | string, mode?: string, customFieldValues?: CustomFieldValue[]) {
    return this.later(({ orders }) => orders.submitManualFire(order, mode, customFieldValues));
  }

  /** Tells the store that the guest is waiting at the curb. */
  sendCurbsideArrivalEventToAPI(order: Order | string) {
    return this.later(({ orders }) => orders.sendCurbsideArrivalEventToAPI(order));
  }

  /** Until this moment the store takes no order for as soon as possible. */
  setOrderVolumeErrorMoment(moment: OffsetDate | null) {
    this.dispatch('SET_ORDER_VOLUME_ERROR_MOMENT', moment);
  }

  // --- Sign-in and session ---

  /** Signs in with e-mail and password, or with a social provider's token when `isSocial` is set. */
  authenticate(
    credentials: SignIn,
    challengeResponse?: string | null,
    provider?: string | null,
    isSocial = false,
    options?: SignInOptions,
  ) {
    return this.later(({ signIns }) =>
      signIns.authenticate(credentials, challengeResponse, provider, isSocial, options),
    );
  }

  /** Takes a sign-in provider's answer into the state: session, guest and loyalty profile. */
  authSuccess(answer: User): Promise<StateAction<User>> {
    return this.later(({ signIns }) => signIns.authSuccess(answer));
  }

  /** The same for the platform's own accounts; an answer without a session fails. */
  authSuccessV5(user: User) {
    return this.later(({ signIns }) => signIns.authSuccessV5(user));
  }

  /** Signs in with another service's record, such as Apple's, and creates the account when there is none. */
  getOrCreateFromSocial(login: SocialCredentials, phone?: string | null) {
    return this.later(({ signIns }) => signIns.getOrCreateFromSocial(login, phone));
  }

  /** Signs in with the token of an outside account service. */
  authenticateWithSocial(token: HandedToken) {
    return this.later(({ signIns }) => signIns.authenticateWithSocial(token));
  }

  authenticateWithSocialSuccess(user: User) {
    return this.later(({ signIns }) => signIns.authenticateWithSocialSuccess(user));
  }

  /** Goes on with the session of another site of the brand. */
  siteTransferAuth(token: HandedToken) {
    return this.later(({ signIns }) => signIns.siteTransferAuth(token));
  }

  /** Exchanges other services' tokens for a session; false when that failed. Only a refusal ends the present session. */
  tokenSwap(tokens?: unknown[] | null) {
    return this.later(({ sessions }) => sessions.tokenSwap(tokens));
  }

  /** Renews the session and the guest; signs out when the server refuses. Never fails. */
  refreshAuthentication() {
    return this.later(({ sessions }) => sessions.refreshAuthentication());
  }

  async refreshToken(): Promise<void> {
    if (settingsStore.ssoProvider === SsoProviderType.SESSIONM) await this.refreshSessionMAuthentication();
  }

  /** For deployments whose provider wants its tokens renewed by the app: they override it. */
  async refreshSessionMAuthentication(): Promise<void> {}

  /** Reads the signed-in guest and their points afresh. */
  async refreshQuorvaUser(pointsTtl = '0'): Promise<void> {
    if (!this.appStateSelectors.snapshot.authentication) return; // asked at every start: most visitors have no account
    await this.later(({ sessions }) => sessions.refreshQuorvaUser(pointsTtl));
  }

  /**
   * Ends the session and forgets all that the state knows of the guest; the bag stays, as that of a guest without account.
   * Calls at the same time share one sign-out. With `skipProviderLogout` the provider isn't told.
   */
  clearAuthentication(skipProviderLogout = false) {
    return this.later(({ sessions }) => sessions.clearAuthentication(skipProviderLogout));
  }

  /** Signs the guest out in the background when the failure says that the session is no longer valid. */
  endRefusedSession(failure: unknown) {
    this.failures.endRefusedSession(failure);
  }

  /** Signs out at the guest's own wish. */
  async userLoggedOut() {
    await this.clearAuthentication();
    this.dispatch('USER_LOGGED_OUT');
  }

  verifyUser(details: unknown) {
    return this.later(({ accounts }) => accounts.verifyUser(details));
  }

  updatePassword(change: PasswordChange) {
    return this.later(({ accounts }) => accounts.updatePassword(change));
  }

  /** Has a link for a new password sent. */
  forgotPassword(email: string) {
    return this.later(({ accounts }) => accounts.forgotPassword(email));
  }

  /** Sets the new password with the code from that link. */
  confirmForgotPassword(details: unknown) {
    return this.later(({ accounts }) => accounts.confirmForgotPassword(details));
  }

  resendConfirmationCode(email: string) {
    return this.later(({ accounts }) => accounts.resendConfirmationCode(email));
  }

  /** No account is migrated here: it always rejects, and the sign-in goes on. */
  migrateUser(_email?: string | null): Promise<never> {
    return Promise.reject();
  }

  getSfProfile(_token?: unknown): Promise<never> {
    return Promise.reject({ error: 'getSFProfile is deprecated' });
  }

  /** Whether the guest wants to sign in with the device's biometrics. */
  enableBiometric(wanted: boolean | null) {
    return this.dispatch('ENABLE_BIOMETRIC_LOGIN', wanted);
  }

  /** Whether a sign-out is needed before biometrics can be set up. */
  logoutToEnableBiometric(needed: boolean) {
    return this.dispatch('LOGOUT_FOR_BIOMETRIC_LOGIN', needed);
  }

  setPushTokens(tokens: PushTokens) {
    return this.dispatch('PUSH_TOKENS', tokens);
  }

  /** An account that waits for its confirmation code. */
  setPendingAccountConfirmation(pending: PendingConfirmation | null) {
    return this.dispatch('PENDING_ACCOUNT_CONFIRMATION', pending);
  }

  /** The remembered sign-in address, enciphered. */
  setRiddleInTheDark(riddle: string | null) {
    this.dispatch('RIDDLE_IN_THE_DARK', riddle);
  }

  /** Where to go after sign-in. */
  setRedirect(route?: string | null) {
    return this.dispatch('SET_REDIRECT', route);
  }

  setCurrent(value: unknown) {
    return this.dispatch('SET_CURRENT', value);
  }

  // --- Guest data and loyalty ---

  // Lists go into the state; `refresh` asks the server even when the answer is known. A change reads its list again.

  getUserFavoriteLocations(refresh = false) {
    return this.later(({ guests }) => guests.getUserFavoriteLocations(refresh));
  }

  addFavoriteLocation(store: Restaurant) {
    return this.later(({ guests }) => guests.addFavoriteLocation(store));
  }

  deleteFavoriteLocation(store: Restaurant) {
    return this.later(({ guests }) => guests.deleteFavoriteLocation(store));
  }

  getFavoriteOrders(refresh = false) {
    return this.later(({ guests }) => guests.getFavoriteOrders(refresh));
  }

  addFavoriteBasket(basket: Basket | string, name: string) {
    return this.later(({ guests }) => guests.addFavoriteBasket(basket, name));
  }

  /** Saves a past order as a favourite; the bag stays as it is. A failure is shown in the app alert. */
  addFavoriteOrder(order: Order, name: string) {
    return this.later(({ guests }) => guests.addFavoriteOrder(order, name));
  }

  deleteFavoriteOrder(favorite: FavoriteOrder | number | string) {
    return this.later(({ guests }) => guests.deleteFavoriteOrder(favorite));
  }

  getUserAddresses(refresh = false) {
    return this.later(({ guests }) => guests.getUserAddresses(refresh));
  }

  deleteUserDeliveryAddress(address: Address) {
    return this.later(({ guests }) => guests.deleteUserDeliveryAddress(address));
  }

  getUserBillingAccounts() {
    return this.later(({ guests }) => guests.getUserBillingAccounts());
  }

  updateDefaultUserBillingAccount(account: BillingAccount | number | string) {
    return this.later(({ guests }) => guests.updateDefaultUserBillingAccount(account));
  }

  deleteUserBillingAccount(account: BillingAccount | number | string) {
    return this.later(({ guests }) => guests.deleteUserBillingAccount(account));
  }

  getSavedProducts(refresh = false) {
    return this.later(({ guests }) => guests.getSavedProducts(refresh));
  }

  addSavedProduct(product: object) {
    return this.later(({ guests }) => guests.addSavedProduct(product));
  }

  deleteSavedProduct(product: SavedProduct) {
    return this.later(({ guests }) => guests.deleteSavedProduct(product));
  }

  getRecentOrders(refresh = false) {
    return this.later(({ guests }) => guests.getRecentOrders(refresh));
  }

  /** Makes a placed order the basket again. On trial, the former one comes back unless the step that it gives confirms it. */
  modifyRecentOrder(order: Order, onTrial = false) {
    return this.later(({ replacement }) => replacement.reopen(order, onTrial));
  }

  /** Gives the cancelled order, or nothing when the server didn't say so. */
  cancelRecentOrder(order: Order) {
    return this.later(({ guests }) => guests.cancelRecentOrder(order));
  }

  getContactOptions() {
    return this.later(({ accounts }) => accounts.getContactOptions());
  }

  getContactDetails() {
    return this.later(({ accounts }) => accounts.getContactDetails());
  }

  updateContactDetails(details: ContactDetails) {
    return this.later(({ accounts }) => accounts.updateContactDetails(details));
  }

  updateContactOptions(options: ContactChoices) {
    return this.later(({ accounts }) => accounts.updateContactOptions(options));
  }

  /** Creates an account and signs in; an account that awaits its confirmation code is given back with nobody signed in. */
  createUser(signUp: unknown, challengeResponse?: string | null) {
    return this.later(({ accounts }) => accounts.createUser(signUp, challengeResponse));
  }

  updateUser(changes: unknown) {
    return this.later(({ accounts }) => accounts.updateUser(changes));
  }

  /** Makes an account from the data of an order placed without one. */
  createUserFromOrder(order: Order | string, password: string, optIn = false) {
    return this.later(({ accounts }) => accounts.createUserFromOrder(order, password, optIn));
  }

  /** Reads the guest at the loyalty service, which also brings the points up to date. */
  getPunchhUser(user?: User | null) {
    return this.later(({ loyalty }) => loyalty.provider.getLoyaltyProfile(user));
  }

  getParUser(user?: User | null) {
    return this.later(({ loyalty }) => loyalty.provider.getLoyaltyProfile(user));
  }

  getSessionMUser(user?: User | null) {
    return this.later(({ loyalty }) => loyalty.provider.getLoyaltyProfile(user));
  }

  getCognitoUser() {
    return this.later(({ loyalty }) => loyalty.getCognitoUser());
  }

  /** The rewards that the guest holds, without storing them. `ttl`: seconds for which a known answer serves. */
  getLoyaltyRewards(_qualifying?: unknown, ttl?: string) {
    return this.later(({ loyalty }) => loyalty.provider.getLoyaltyRewards(ttl));
  }

  /** Reads points and rewards past the cache: the till spends them unseen. Tells whether both came; else the known ones stay. */
  refreshWallet() {
    return this.later(({ loyalty }) => loyalty.refreshWallet());
  }

  /** Reads the rewards that the guest holds. */
  getWalletRewards(ttl?: string) {
    return this.later(({ loyalty }) => loyalty.getWalletRewards(ttl));
  }

  /** Reads the rewards that points can buy. */
  getPurchasableRewards(ttl?: string) {
    return this.later(({ loyalty }) => loyalty.provider.getPurchasableRewards(ttl));
  }

  purchaseReward(reward: PurchasableReward) {
    return this.later(({ loyalty }) => loyalty.provider.purchaseReward(reward));
  }

  getLoyaltyHistory() {
    return this.later(({ loyalty }) => loyalty.provider.getLoyaltyHistory());
  }

  // --- Alerts, modals, view flags ---

  /** Asks a yes-or-no question in the app alert; true only when the guest pressed the main button. */
  ask(question: Question) {
    return this.views.ask(question);
  }

  /** Tells the guest something in the app alert. Questions go through `ask`. */
  openAlertModalWith(...alert: AlertArguments) {
    this.views.openAlertModalWith(...alert);
  }

  openAlertModal(content: AlertContent) {
    this.dispatch('OPEN_ALERT_MODAL', content);
  }

  closeAlertModal() {
    this.dispatch('CLOSE_ALERT_MODAL');
  }

  /** The guest pressed the alert's main button. */
  confirmAlert() {
    this.dispatch('CONFIRM_ALERT');
  }

  discardAlert() {
    this.dispatch('DISCARD_ALERT');
  }

  /** Shows what has gathered in `errors`, if anything. */
  openModalWithErrors(title: string, subTitle?: string, button?: string) {
    this.views.openModalWithErrors(title, subTitle, button);
  }

  /** The lines that an alert shows for a text, a list or a failure. */
  getFormattedDescription(description: unknown) {
    return this.views.getFormattedDescription(description);
  }

  /** Remembers an alert that is shown only once. */
  shownModal(name: string) {
    this.dispatch('SHOWN_MODAL', name);
  }

  /** Raises the managed welcome alert when its time has come. */
  getWelcomeModal() {
    return this.views.getWelcomeModal();
  }

  /** The managed pop-ups; nothing when they can't be read. */
  getModalPopup() {
    return this.views.getModalPopup();
  }

  /** The managed picture of a page, named in lower case; null when it has none. */
  getContentImage(page: string) {
    return this.views.getContentImage(page);
  }

  /** The guest has seen the confirmation of the last order. */
  viewedConfirmationPage(viewed = true) {
    this.dispatch('CONFIRMATION_PAGE_VIEWED', viewed);
  }

  viewedRewards(viewed: unknown) {
    this.dispatch('VIEWED_REWARDS', viewed);
  }

  viewedChallengeTab(viewed = true) {
    this.dispatch('VIEWED_CHALLENGE_TAB', viewed);
  }

  setDashboardSeen() {
    this.dispatch('SET_DASHBOARD_SEEN');
  }

  /** The name for a favourite order that is about to be saved. */
  setFavoriteName(name: string | null) {
    this.dispatch('SET_FAVORITE_NAME', name);
  }

  setMobileAppSettings(settings: MobileAppSettings) {
    this.dispatch('MOBILE_APP_SETTINGS', settings);
  }

  setDeclinedToOpenApp(declined: boolean) {
    this.dispatch('DECLINED_TO_OPEN_APP', declined);
  }

  /** The fraud check's session, which payment requests carry. */
  setKountSessionId(id: string) {
    this.dispatch('KOUNT_SESSION', id);
  }
}
