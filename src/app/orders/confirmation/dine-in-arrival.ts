import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { NoticeService } from '../../core/flows/notice-service';
import type { ActiveOrder } from '../../core/models/orders/active-order';
import { ctaClick } from '../../core/models/events/cta-click';
import { Order } from '../../core/models/orders/order';
import { STATUS_CANCELED, STATUS_PREPPING, STATUS_READY } from '../../core/models/orders/order-status';
import type { User } from '../../core/models/guests/user';
import { storedTrip } from '../../core/services/vendors/stored-trip';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { EventStateActions } from '../../core/state/event-state-actions';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { deviceStorage, tabStorage } from '../../core/util/browser-storage';
import { GuestError, failureMessage } from '../../core/util/failures';
import { LoggerService } from '../../core/util/logger-service';
import { serverNow } from '../../core/util/time/server-time';
import { OrderNotifications } from '../arrival/order-notifications';
import { RadarTripService } from '../arrival/radar-trip-service';
import { StatusBannerService } from '../status-banner/status-banner-service';
import { orderProgress } from './order-stages';

export type ArrivalAction = 'OnTheWay' | 'AlreadyArrived' | 'IamHere';

const ACTIONS: Record<ArrivalAction, { label: string; metadata: string }> = {
  OnTheWay: { label: "I'm On The Way", metadata: 'clicked_im_on_my_way' },
  AlreadyArrived: { label: "I've Already Arrived", metadata: 'clicked_already_arrived' },
  IamHere: { label: "I'm here", metadata: 'clicked_im_here' },
};
const onTheWayKey = ({ id }: Order) => `userOnTheWay-${id}`;
/** After the order went to the kitchen. */
const ORDER_COMPLETE_DELAY = 360_000;

/** Kept for the browser session: the guest was asked to leave the page open until they are at the restaurant. */
const TOP_BANNER = 'showBanner';

/** What the page shows at this moment; it may be another order after every wait. */
export interface ShownOrder {
  order: Order | null;
  /** The kitchen waits until the guest is there. */
  isAwaited: boolean;
}

/** Sends a dine-in order to the kitchen once its guest is at the restaurant: by their word, or by where their device is. */
export class DineInArrival {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly localAppStateActions = inject(LocalAppStateActions);
  private readonly noticeService = inject(NoticeService);
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly orderNotifications = inject(OrderNotifications);
  private readonly radarTripService = inject(RadarTripService);
  private readonly statusBannerService = inject(StatusBannerService);
  private readonly translateService = inject(TranslateService);
  private readonly loggerService = inject(LoggerService).for('CustomConfirmationPageComponent');

  /** The request that has the kitchen start, as it goes out. */
  readonly firing = new Subject<Promise<unknown>>();
  /** The shown order as the restaurant has answered: started, or canceled. */
  readonly answered = new Subject<Order>();
  /** An order that the kitchen has begun, whether or not it still shows. */
  readonly started = new Subject<Order>();

  isUserOnTheWay = false;
  userEnteredGeofence = false;
  showTopBanner = false;

  /** A tap and the device's position may tell of the same arrival. */
  private isFiring = false;

  constructor(private readonly shown: () => ShownOrder) {}

  /** The device has come to the restaurant, or a new trip begins. */
  async followGeofence(entered: boolean): Promise<void> {
    this.userEnteredGeofence = entered;
    if (!this.hasArrived || !this.shown().isAwaited) return;
    if (this.isUserOnTheWay) await this.triggerManualFireOrder();
    else this.setUserOnTheWay(true);
  }

  /** After each read: the guest may have arrived while the order wasn't shown, or it was started or canceled elsewhere. */
  followOrder(order: Order): void {
    if (this.shown().isAwaited) return void this.followGeofence(this.userEnteredGeofence);
    const trip = storedTrip();
    if (trip && trip.externalId !== order.oloid) return; // the guest is on the way to another order
    this.keepTopBanner(false);
    const hasTrip = order.status === STATUS_CANCELED || (!!trip && !this.isFiring);
    if (hasTrip) this.inBackground(this.radarTripService.completeTrip());
  }

  async handleDineInManualTriggers(action: ArrivalAction): Promise<void> {
    const { label, metadata } = ACTIONS[action];
    this.reportClick(label);
    this.recordAnswer(metadata);
    if (action !== 'OnTheWay') return this.checkUserEnteredGeoFence();
    if (this.hasArrived) await this.triggerManualFireOrder();
    else this.setUserOnTheWay(true);
  }

  async checkUserEnteredGeoFence(): Promise<void> {
    if (this.hasArrived) await this.triggerManualFireOrder();
    else if (this.order) await this.areYouHereModal(this.order);
  }

  /** The followed order remembers it; for a guest without an account, the browser does. */
  setUserOnTheWay(isOnTheWay: boolean, order = this.order!): void {
    const status = orderProgress(order, { userIsOnTheWay: isOnTheWay }, serverNow()) ?? undefined;
    if (order.id) this.statusBannerService.updateActiveOrder(order.id, { userIsOnTheWay: isOnTheWay, status });
    if (this.authentication) return;
    if (order.id === this.order?.id) this.isUserOnTheWay = isOnTheWay;
    if (isOnTheWay) deviceStorage.set(onTheWayKey(order), 'true');
    else deviceStorage.remove(onTheWayKey(order));
  }

  /** Of a signed-in guest, the followed order knows it. */
  followRecord(record: ActiveOrder | null): void {
    if (this.authentication) this.isUserOnTheWay = record?.userIsOnTheWay ?? false;
  }

  /** The page shows no order any more. */
  forgetOrder(): void {
    this.isUserOnTheWay = false;
  }

  checkGuestOrderFlags(): void {
    this.isUserOnTheWay = deviceStorage.get(onTheWayKey(this.order!)) === 'true';
  }

  /** An order made too early is cold, and one sent to the wrong restaurant is lost: the guest confirms on a map. */
  async areYouHereModal(order: Order): Promise<void> {
    const agreed = await this.appStateActions.ask({
      ...this.alertTexts('are_you_here'),
      closeButton: this.text('Alert_Action.are_you_here.closeButton'),
      name: `are-you-here-${order.vendorid}`,
    });
    this.reportClick(agreed ? "Yes I'm here" : 'Nevermind');
    this.recordAnswer(agreed ? 'clicked_im_here_override' : 'clicked_nevermind');
    if (!agreed) return;
    await this.triggerManualFireOrder();
    this.radarTripService.geofenceEntryEvent();
  }

  /** Has the kitchen start. Never fails: the guest is told, and can try again. */
  async triggerManualFireOrder(): Promise<void> {
    const order = this.order;
    if (!order || this.isFiring) return;
    this.isFiring = true;
    const request = this.appStateActions.submitManualFire(order);
    this.firing.next(request);
    try {
      const answer = new Order({ ...(await request), restaurant: order.restaurant });
      const isStarted = answer.status === STATUS_PREPPING || answer.status === STATUS_READY;
      // A refusal comes in an answer that is no failure. Of a canceled order, the page itself tells.
      if (!isStarted && answer.status !== STATUS_CANCELED) throw new GuestError(answer.error ?? '');
      if (this.order?.id === order.id) this.answered.next(answer); // else the guest has gone on
      if (isStarted) this.followFiredOrder(answer);
    } catch (failure) {
      this.loggerService.error('Failed to trigger manual fire order:', failure);
      this.noticeService.error(failureMessage(failure));
    } finally {
      this.isFiring = false;
    }
  }

  resetDineInOrderFlags(order: Order): void {
    this.setUserOnTheWay(false, order);
    this.localAppStateActions.setUserEnteredGeofence(false);
  }

  /** A narrow browser page notices the arrival only while it is open. */
  async stayOnPage(): Promise<void> {
    await this.appStateActions.ask(this.alertTexts('stay_on_page'));
    this.keepTopBanner(true);
  }

  restoreTopBanner(): void {
    this.showTopBanner = tabStorage.get(TOP_BANNER) === 'true';
  }

  /** Asks the guest to leave the page open, or no longer. */
  keepTopBanner(shows: boolean): void {
    this.showTopBanner = shows;
    if (shows) tabStorage.set(TOP_BANNER, 'true');
    else tabStorage.remove(TOP_BANNER);
  }

  triggerImHereLocalNotification(): Promise<void> {
    return this.notify('Im_here_notification');
  }

  triggerOrderCompleteLocalNotification(): Promise<void> {
    return this.notify('order_complete_notification');
  }

  private followFiredOrder(fired: Order): void {
    this.resetDineInOrderFlags(fired);
    this.keepTopBanner(false);
    this.started.next(fired);
    void this.triggerImHereLocalNotification();
    setTimeout(() => void this.tellReady(fired), ORDER_COMPLETE_DELAY);
    this.inBackground(this.radarTripService.arriveAndCompleteTrip(fired.oloid!));
  }

  /** The page may show another order by now, or none. Without an answer, what was known last holds. */
  private async tellReady(fired: Order): Promise<void> {
    const order = await this.oloOrderingService.order(fired, this.authentication, { fresh: true }).catch(() => fired);
    if (order.status !== STATUS_CANCELED) await this.triggerOrderCompleteLocalNotification();
  }

  private get order(): Order | null {
    return this.shown().order;
  }

  private get authentication(): User | null {
    return this.appStateSelectors.snapshot.authentication ?? null;
  }

  /** An arrival counts for the order whose trip it ended, which only the browser remembers. */
  private get hasArrived(): boolean {
    const trip = storedTrip();
    return this.userEnteredGeofence && (!trip || trip.externalId === this.order?.oloid);
  }

  /** Keeps the guest's answer with the trip, to see later how well the position served. */
  private recordAnswer(name: string): void {
    const tripId = this.order?.oloid;
    if (tripId) void this.radarTripService.recordTripMetadata(tripId, { [name]: true });
  }

  private reportClick(label: string): void {
    this.eventStateActions.genericEvent(ctaClick(label));
  }

  /** The guest misses nothing when a trip can't be ended. */
  private inBackground(work: Promise<unknown>): void {
    work.catch((failure: unknown) => this.loggerService.error('Failed in the background:', failure));
  }

  private async notify(text: string): Promise<void> {
    try {
      await this.orderNotifications.notify(text, new Date(Date.now() + 1000));
    } catch (failure) {
      this.loggerService.error('Failed to send local notification:', failure);
    }
  }

  private alertTexts(name: string) {
    const text = (part: string) => this.text(`Alert_Action.${name}.${part}`);
    return { title: text('title'), description: text('description'), button: text('buttonLabel') };
  }

  private text(key: string): string {
    return this.translateService.instant(key);
  }
}
