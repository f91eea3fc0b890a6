import {
  type AfterViewInit,
  ChangeDetectorRef,
  Component,
  Injector,
  type OnDestroy,
  type OnInit,
  ViewChild,
  inject,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { Subscription, distinctUntilChanged, map } from 'rxjs';
import { SELECTED_HANDOFF } from '../../bag/order-setup/handoff-choice';
import { ActiveOrder } from '../../core/models/orders/active-order';
import { readActiveOrders } from '../../core/models/orders/active-orders';
import { Basket } from '../../core/models/basket/basket';
import { ctaClick } from '../../core/models/events/cta-click';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import type { LastSessionOrder } from '../../core/models/orders/last-session-order';
import type { Order } from '../../core/models/orders/order';
import { STATUS_CANCELED, STATUS_READY } from '../../core/models/orders/order-status';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { BrowserLauncherService } from '../../core/services/page/browser-launcher-service';
import { settingsStore } from '../../core/settings/settings-store';
import { EventStateActions } from '../../core/state/event-state-actions';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { deviceStorage } from '../../core/util/browser-storage';
import { isCateringStore, onCateringSite } from '../../core/util/addresses/catering-site';
import { LoggerService } from '../../core/util/logger-service';
import { serverNow } from '../../core/util/time/server-time';
import { loadStillMapLibrary } from '../../location/map/still-map';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { dialogScript } from '../../ui/dialog/dialog-script';
import { CustomFooterComponent } from '../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../ui/footer/show-footer-directive';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { isWithoutAccount } from '../status-banner/banner-rules';
import { StatusBannerService } from '../status-banner/status-banner-service';
import { OrderStatusTrackerComponent } from '../tracker/order-status-tracker-component';
import { AppInvitationComponent } from './app-invitation-component';
import { ConfirmationPageBase } from './confirmation-page-base';
import { DineInArrival } from './dine-in-arrival';
import { DineInStatusComponent } from './dine-in-status-component';
import { HandoffDetailsComponent } from './handoff-details-component';
import { OrderReceiptComponent } from './order-receipt-component';
import {
  MINUTE,
  MODE_DINE_IN,
  type OrderStage,
  isBeingMade,
  isCountedDown,
  isOver,
  isUnknown,
  orderProgress,
  readyEnd,
  orderStage,
} from './order-stages';
import {
  type Heading,
  announcement,
  atHyphenatedNames,
  heading,
  leadTime,
  outcome,
  shortReadyTime,
} from './order-words';
import { PlacedOrderChanges } from './placed-order-changes';

const BUSY_TIME = 2500;
const REVIEW_DELAY = 2500;
/** Widest window in which a browser counts as a phone's. */
const NARROW = 768;

/** The page at "/order/confirmation": the order just placed, or the one that the address names, while it is being made. */
@Component({
  selector: 'app-custom-confirmation-page',
  imports: [
    AppInvitationComponent,
    BusyDirective,
    CustomFooterComponent,
    DineInStatusComponent,
    HandoffDetailsComponent,
    IonContent,
    OrderReceiptComponent,
    OrderStatusTrackerComponent,
    RouterLink,
    ShowFooterDirective,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-confirmation-page-component.html',
  styleUrl: './custom-confirmation-page-component.scss',
})
export class CustomConfirmationPageComponent extends ConfirmationPageBase implements OnInit, AfterViewInit, OnDestroy {
  private readonly browserLauncherService = inject(BrowserLauncherService);
  private readonly changeDetectorRef = inject(ChangeDetectorRef);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly injector = inject(Injector);
  private readonly localAppStateActions = inject(LocalAppStateActions);
  private readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  private readonly loggerService = inject(LoggerService).for('CustomConfirmationPageComponent');
  private readonly statusBannerService = inject(StatusBannerService);

  @ViewChild(IonContent) private readonly content?: IonContent;

  readonly arrival: DineInArrival = new DineInArrival(() => ({ order: this.orderResponse, isAwaited: this.isAwaited }));
  readonly changes = new PlacedOrderChanges((change) => (this.confirmBusy = change));
  protected readonly atHyphenatedNames = atHyphenatedNames;

  /** The order that the address names; else the page shows the one placed last. */
  selectedOrderID?: string;
  lastSessionOrder?: LastSessionOrder;
  selectedLocation?: Restaurant | null;
  /** Nothing was ordered in this session, and the address names no order. */
  isWithoutOrder = false;
  /** The followed orders of a signed-in guest, by id. */
  activeOrders?: Map<string, ActiveOrder>;
  /** The shown order among them. */
  currentActiveOrder: ActiveOrder | null = null;

  isCateringMenu = false;
  isMobileWebOnIOS = false;
  confirmationPageAnnouncement = '';

  confirmBusy?: Promise<unknown>;
  /** The last delivery that was ordered again, from the question about the bag to its address. */
  recentBusy?: Promise<unknown>;

  private whileShown = new Subscription();
  private readyTimer?: number;
  /** When the shown order is taken to be ready, once that is counted down. */
  private readyAt: number | null = null;
  /** Moves with the timer only, so that everything on the screen tells of the same moment. */
  private now = serverNow();
  private hasReportedPrepping = false;
  private reviewTimer?: number;

  override ngOnInit(): void {
    super.ngOnInit();
    const { firing, answered, started } = this.arrival;
    this.subscriptions.add(firing.subscribe((request) => (this.confirmBusy = request)));
    this.subscriptions.add(answered.subscribe((order) => this.showChangedOrder(order)));
    started.subscribe((order) => this.followStartedOrder(order)); // also when the guest has left before the answer
    const { activeOrders, userEnteredGeofence } = this.localAppStateSelectors;
    this.subscriptions.add(
      this.appStateSelectors.selectedLocation.subscribe((store) => (this.selectedLocation = store)),
    );
    this.subscriptions.add(
      activeOrders.subscribe((text) => {
        this.activeOrders = readActiveOrders(text);
        this.setCurrentActiveOrderProps();
      }),
    );
    this.subscriptions.add(
      userEnteredGeofence.subscribe((entered) => void this.arrival.followGeofence(entered === true)),
    );
  }

  ngAfterViewInit(): void {
    if (settingsStore.isMobileApp) {
      this.reviewTimer = window.setTimeout(() => this.inBackground(this.askForReview()), REVIEW_DELAY);
    }
    this.isMobileWebOnIOS = this.isNarrowWebPage && !/android/i.test(navigator.userAgent);
    this.inBackground(loadStillMapLibrary(this.injector)); // for the question whether the guest is there
  }

  ionViewWillEnter(): void {
    this.appStateActions.viewedConfirmationPage(true); // a second order may find the page in the stack
    this.isCateringMenu = onCateringSite();
    this.arrival.restoreTopBanner();
    this.seoService.addSeoData(this.route);
    // Another order in the same address is no new entry.
    const selected = this.route.queryParamMap.pipe(
      map((params) => params.get('selectedorder') ?? undefined),
      distinctUntilChanged(),
    );
    this.whileShown = selected.subscribe((id) => this.getRecentOrderData(id));
    const shortest = new Promise((resolve) => setTimeout(resolve, BUSY_TIME));
    this.confirmBusy = Promise.all([this.confirmBusy, shortest]);
  }

  /** Before the next page's address counts for this one. */
  ionViewWillLeave(): void {
    this.whileShown.unsubscribe();
  }

  ionViewDidLeave(): void {
    this.resetOrderFlags();
  }

  override ngOnDestroy(): void {
    super.ngOnDestroy();
    this.whileShown.unsubscribe();
    window.clearInterval(this.readyTimer);
    window.clearTimeout(this.reviewTimer);
  }

  // --- The order ---

  getRecentOrderData(selectedOrderId?: string): void {
    this.selectedOrderID = selectedOrderId;
    this.resetOrderFlags();
    const last = this.appStateSelectors.snapshot.lastSessionOrder;
    if (selectedOrderId) void this.getPriorOrderResponse(selectedOrderId);
    else if (last) this.showLastSessionOrder(last);
    this.isWithoutOrder = !selectedOrderId && !last;
  }

  protected readAgain(): void {
    this.getRecentOrderData(this.selectedOrderID);
  }

  /** Forgets the shown order, and what is still on its way for it. */
  resetOrderFlags(): void {
    this.reads++;
    this.isUnreadable = false;
    window.clearInterval(this.readyTimer);
    this.orderResponse = null;
    this.confirmationPageAnnouncement = '';
    this.currentActiveOrder = null;
    this.readyAt = null;
    this.hasReportedPrepping = false;
    this.arrival.forgetOrder();
  }

  override getPriorOrderResponse(order: Order | string): Promise<void> {
    const reading = super.getPriorOrderResponse(order);
    if (this.selectedOrderID) this.confirmBusy = reading; // the one just placed shows already
    return reading;
  }

  /** Shows what the restaurant has answered to a change; a read that is still on its way knows less. */
  private showChangedOrder(order: Order): void {
    this.reads++;
    this.followOrder(order);
  }

  setConfirmationPageAnnouncement(order: Order): void {
    const isCanceled = order.status === STATUS_CANCELED;
    this.confirmationPageAnnouncement = isCanceled
      ? this.translateService.instant('Order.header_message.canceled')
      : announcement(order);
    this.changeDetectorRef.detectChanges();
  }

  // --- What the guest does with it ---

  async cancelOrder(order: Order): Promise<void> {
    this.triggerCtaClickEvent('Cancel Order');
    if (!(await this.changes.cancelOrder(order))) return;
    this.arrival.keepTopBanner(false);
    Object.assign(order, { status: STATUS_CANCELED, iseditable: false }); // also when it can't be read again
    void this.content?.scrollToTop(); // the heading says what has become of the order
    await this.getPriorOrderResponse(order.id!);
  }

  modifyOrder(order: Order): Promise<boolean> {
    this.triggerCtaClickEvent('Modify Order');
    return this.changes.modifyOrder(order);
  }

  checkIfBasket(order: Order): Promise<void> {
    const reorder = this.changes.checkIfBasket(order, this.location);
    if (order.isDelivery()) this.recentBusy = reorder;
    return reorder;
  }

  // --- The followed order, in the banner of every page ---

  /** An order that is over doesn't come into the banner; a record that is there already is brought up to date. */
  addCurrentOrderToActiveOrders(): void {
    const { id, deliverymode, timemode } = this.orderResponse!;
    const status = this.progress ?? undefined;
    const record = this.currentActiveOrder;
    if (record && isWithoutAccount(record) && this.isCanceledOrder) return this.statusBannerService.removeOrder(id!);
    if (record) this.changeActiveOrder({ status });
    else if (isOver(status)) return;
    // A member's order stays one when their session ends over it: else it would meet whoever comes after their next "Log Out".
    const authId = this.authentication?.loyaltyId ?? this.lastSessionOrder?.guest;
    this.statusBannerService.addActiveOrder(
      new ActiveOrder({ orderId: id, deliveryMode: deliverymode, timeMode: timemode, status, authId }),
    );
  }

  setCurrentActiveOrderProps(): void {
    const order = this.orderResponse;
    if (!this.activeOrders || !order) return;
    this.currentActiveOrder = this.activeOrders.get(order.id!) ?? null;
    this.arrival.followRecord(this.currentActiveOrder);
  }

  /** Does nothing for orders that aren't followed. */
  changeActiveOrder(change: Partial<ActiveOrder>): void {
    const id = this.orderResponse?.id;
    if (id) this.statusBannerService.updateActiveOrder(id, change);
  }

  private followStartedOrder({ id, deliverymode }: Order): void {
    const record = this.activeOrders?.get(id!);
    if (record) this.statusBannerService.addActiveOrder(record); // its time in the banner begins
    this.fireOrderStatusEvent('prepping', deliverymode);
  }

  // --- The time until it is ready ---

  handleDineInAndPickupOrderStates(): void {
    const order = this.orderResponse!;
    window.clearInterval(this.readyTimer);
    if (this.isCanceledOrder && (this.isDineIn || this.currentActiveOrder)) deviceStorage.remove(SELECTED_HANDOFF);
    if (isCountedDown(order)) this.startOrderReadyTimer(order);
    else this.readyTimer = window.setInterval(() => (this.now = serverNow()), MINUTE);
  }

  calculateOrderEndTime(order: Order): number | null {
    return readyEnd(order, serverNow());
  }

  /** A dine-in order may name no time of its own: its end is kept, so that reloads don't move it. */
  startOrderReadyTimer(order: Order): void {
    this.readyAt = (this.isDineIn && this.getOrderStartTime(order.id!)) || this.calculateOrderEndTime(order);
    if (this.readyAt === null) return;
    this.setOrderStartTime(this.readyAt, order.id!);
    this.readyTimer = window.setInterval(() => this.updateOrderReadyTimer(), 1000);
  }

  updateOrderReadyTimer(): void {
    const order = this.orderResponse!;
    const record = this.currentActiveOrder;
    this.now = serverNow();
    const status = this.progress ?? undefined;
    if (record && record.status !== status) this.changeActiveOrder({ status });
    if (!this.hasReportedPrepping && record?.timeMode === 'advance' && isBeingMade(order, this.readyAt! - this.now)) {
      this.hasReportedPrepping = true;
      this.fireOrderStatusEvent('prepping', record.deliveryMode);
    }
    if (status !== STATUS_READY) return;
    window.clearInterval(this.readyTimer);
    if (record) this.fireOrderStatusEvent('ready', record.deliveryMode);
  }

  getOrderStartTime(id: string): number {
    return Number(deviceStorage.get(`order-start-time-${id}`)) || 0;
  }

  setOrderStartTime(end: number, id: string): void {
    deviceStorage.set(`order-start-time-${id}`, String(end));
  }

  // --- What the screen says ---

  get thankYouMessage(): string {
    const name = this.authentication?.firstname || this.paymentData?.firstname;
    return `${this.isCanceledOrder ? 'Got it' : 'Thanks'}${name ? `, ${name}` : ''}!`;
  }

  get isDineIn(): boolean {
    return this.orderResponse?.deliverymode === MODE_DINE_IN;
  }

  get isMobileScreen(): boolean {
    return !!settingsStore.isMobileApp || window.innerWidth < NARROW;
  }

  get isArchivedOrder(): boolean {
    return !!this.selectedOrderID && this.orderResponse?.status === STATUS_READY;
  }

  get isCanceledOrder(): boolean {
    return this.orderResponse?.status === STATUS_CANCELED;
  }

  get isPickupMode(): boolean {
    return (this.isDineIn || !!this.orderResponse?.isPickup()) && this.isMobileScreen;
  }

  /** How far the shown order is. */
  get progress(): string | null {
    const { orderResponse: order, currentActiveOrder: record, readyAt, now } = this;
    const userIsOnTheWay = this.arrival.isUserOnTheWay;
    return order && orderProgress(order, { status: record?.status, userIsOnTheWay, readyAt }, now);
  }

  get stage(): OrderStage | null {
    return orderStage(this.progress);
  }

  /** The kitchen waits until it hears from here that the guest is there, which takes the order's id. */
  get isAwaited(): boolean {
    return this.isDineIn && this.stage === 'received' && !!this.orderResponse?.id;
  }

  protected get hasUnknownStatus(): boolean {
    return isUnknown(this.orderResponse?.status);
  }

  protected get hasOutcome(): boolean {
    return isOver(this.orderResponse?.status);
  }

  protected get heading(): Heading | null {
    return heading({
      order: this.orderResponse!,
      handoff: this.getPickupType(),
      stage: this.stage,
      isArchived: this.isArchivedOrder,
      isCatering: this.isCateringMenu,
      isMobileScreen: this.isMobileScreen,
      isSignedIn: !!this.authentication,
    });
  }

  getLeadTimeEstimate(): string {
    const order = this.orderResponse!;
    return outcome(order) ?? (this.stage === 'ready' ? '' : leadTime(order, this.basket, this.now));
  }

  formatLaterReadyTime(order: Order, longForm: boolean): string {
    return outcome(order) ?? shortReadyTime(String(this.timeTilReady(order, longForm)));
  }

  /** Not at a kiosk: the receipt is printed, and the next touch may be another guest's. */
  private get isEditable(): boolean {
    return !!this.authentication && !!this.orderResponse?.iseditable && !this.environment.isKiosk;
  }

  /** The guest may still choose another time. */
  protected get canChangeTime(): boolean {
    const order = this.orderResponse!;
    return this.isEditable && order.isScheduledOrder() && !this.isCateringOrder;
  }

  /** Its time and way change in the bag alone, which knows how much notice the kitchen needs. */
  protected get isCateringOrder(): boolean {
    return isCateringStore(this.location);
  }

  protected get canChangeOrder(): boolean {
    const order = this.orderResponse!;
    return this.isEditable && (order.inLaterMode() || this.isDineIn);
  }

  /** The favourite's outcome shows in the heart alone. */
  override openFavoriteAlert(): Promise<boolean> {
    return this.appStateActions.ask({
      title: settingsStore.addFavoriteTitle ?? '',
      subTitle: settingsStore.addFavoriteSubTitle,
      button: 'Save',
      closeButton: settingsStore.discardAdding,
      hasFormField: true,
    });
  }

  launchBrowser(address: string | undefined): void {
    if (address) void this.browserLauncherService.launchBrowser(address);
  }

  protected callStore(): void {
    this.launchBrowser(`tel:+1${this.location?.telephone}`);
    this.triggerCtaClickEvent('Call Store');
  }

  protected changePickupMethod(): void {
    this.triggerCtaClickEvent('Change Pick Up Method');
    void this.changes.showTimeModeSelectionModal(this.orderResponse!, 'handoff');
  }

  // --- Analytics ---

  fireOrderStatusEvent(status: 'received' | 'prepping' | 'ready', mode: string | null | undefined): void {
    const order = this.orderResponse ?? this.lastSessionOrder?.orderResponse;
    const params = {
      current_status: status,
      order_mode: mode,
      store_id: this.selectedLocation?.id,
      store_name: this.selectedLocation?.name,
      olo_order_id: `T${order?.oloid}`,
    };
    this.eventStateActions.genericEvent(new GenericTrackingEvent({ event_name: 'order_status', params }));
  }

  triggerCtaClickEvent(label: string): void {
    this.eventStateActions.genericEvent(ctaClick(label));
  }

  /** For what may fail without the guest missing anything. */
  private inBackground(work: Promise<unknown>): void {
    work.catch((failure: unknown) => this.loggerService.error('Failed in the background:', failure));
  }

  protected override followLastSessionOrder(): void {
    // each entry chooses its order itself
  }

  protected override showLastSessionOrder(last: LastSessionOrder): void {
    this.lastSessionOrder = last;
    super.showLastSessionOrder(last);
    const { deliverymode, timemode, timeplaced } = this.orderResponse ?? {};
    const isNew = deliverymode && timemode && Math.abs(serverNow() - Number(timeplaced)) < 5 * MINUTE;
    // At once: who leaves before the order is read would get no bar for it. Of a member's orders only a new one whose answer is
    // whole: they come back to some that are over, and the read would not mend the record.
    if (this.orderResponse && (isNew || !this.authentication)) this.addCurrentOrderToActiveOrders();
    const isBegun = deliverymode === 'pickup' && timemode === 'asap';
    this.fireOrderStatusEvent(isBegun ? 'prepping' : 'received', deliverymode);
  }

  protected override showOrder(order: Order): void {
    if (this.selectedOrderID) {
      this.basket = new Basket(order);
      this.tip = order.tip ?? 0;
    }
    super.showOrder(order);
    this.now = serverNow();
    this.setCurrentActiveOrderProps();
    if (!this.authentication) this.arrival.checkGuestOrderFlags();
    this.setConfirmationPageAnnouncement(order);
  }

  protected override followOrder(order: Order): void {
    super.followOrder(order);
    this.handleDineInAndPickupOrderStates();
    this.addCurrentOrderToActiveOrders();
    if (this.isDineIn) this.arrival.followOrder(order);
    const { userEnteredGeofence, isUserOnTheWay, showTopBanner } = this.arrival;
    const willStart = userEnteredGeofence && isUserOnTheWay;
    if (this.isAwaited && !willStart && this.isNarrowWebPage && !showTopBanner) void this.arrival.stayOnPage();
  }

  private get isNarrowWebPage(): boolean {
    return !settingsStore.isMobileApp && window.innerWidth <= NARROW;
  }

  private async askForReview(): Promise<void> {
    const scripts = await dialogScript(
      Promise.all([
        import('../../shell/services/review/review-service'),
        import('../../shell/services/review/app-review-modal-component'),
      ]),
    );
    if (!scripts) return;
    const [{ ReviewService }, { AppReviewModalComponent }] = scripts;
    await this.injector.get(ReviewService).initReviewProcess(AppReviewModalComponent);
  }
}
