import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { Order } from '../../core/models/order';
import { storedTrip } from '../../core/services/stored-trip';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { deviceStorage } from '../../core/util/browser-storage';
import { GuestError } from '../../core/util/failures';
import { LoggerService } from '../../core/util/logger-service';
import { OrderNotifications } from '../arrival/order-notifications';
import { RadarTripService } from '../arrival/radar-trip-service';
import { StatusBannerService } from '../status-banner/status-banner-service';
import type { CustomConfirmationPageComponent } from './custom-confirmation-page-component';
import { STATUS_CANCELED, STATUS_PREPPING, STATUS_READY, orderProgress } from './order-stages';

export type ArrivalAction = 'OnTheWay' | 'AlreadyArrived' | 'IamHere';

const ACTIONS: Record<ArrivalAction, { label: string; metadata: string }> = {
  OnTheWay: { label: "I'm On The Way", metadata: 'clicked_im_on_my_way' },
  AlreadyArrived: { label: "I've Already Arrived", metadata: 'clicked_already_arrived' },
  IamHere: { label: "I'm here", metadata: 'clicked_im_here' },
};
const onTheWayKey = ({ id }: Order) => `userOnTheWay-${id}`;
/** After the order went to the kitchen. */
const ORDER_COMPLETE_DELAY = 360_000;

/** Sends a dine-in order to the kitchen once its guest is at the restaurant: by their word, or by where their device is. */
export class DineInArrival {
  private readonly appStateActions = inject(AppStateActions);
  private readonly localAppStateActions = inject(LocalAppStateActions);
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly orderNotifications = inject(OrderNotifications);
  private readonly radarTripService = inject(RadarTripService);
  private readonly statusBannerService = inject(StatusBannerService);
  private readonly translateService = inject(TranslateService);
  private readonly loggerService = inject(LoggerService).for('CustomConfirmationPageComponent');

  /** A tap and the device's position may tell of the same arrival. */
  private isFiring = false;

  constructor(private readonly page: CustomConfirmationPageComponent) {}

  /** The device has come to the restaurant, or a new trip begins. */
  async followGeofence(entered: boolean): Promise<void> {
    this.page.userEnteredGeofence = entered;
    if (!this.hasArrived || !this.page.isAwaited) return;
    if (this.page.isUserOnTheWay) await this.triggerManualFireOrder();
    else this.setUserOnTheWay(true);
  }

  /** After each read: the guest may have arrived while the order wasn't shown, or it was started or canceled elsewhere. */
  followOrder(order: Order): void {
    if (this.page.isAwaited) return void this.followGeofence(this.page.userEnteredGeofence);
    const trip = storedTrip();
    if (trip && trip.externalId !== order.oloid) return; // the guest is on the way to another order
    this.page.keepTopBanner(false);
    const hasTrip = order.status === STATUS_CANCELED || (!!trip && !this.isFiring);
    if (hasTrip) this.page.inBackground(this.radarTripService.completeTrip());
  }

  async handleDineInManualTriggers(action: ArrivalAction): Promise<void> {
    const { label, metadata } = ACTIONS[action];
    this.page.triggerCtaClickEvent(label);
    this.recordAnswer(metadata);
    if (action !== 'OnTheWay') return this.checkUserEnteredGeoFence();
    if (this.hasArrived) await this.triggerManualFireOrder();
    else this.setUserOnTheWay(true);
  }

  async checkUserEnteredGeoFence(): Promise<void> {
    if (this.hasArrived) await this.triggerManualFireOrder();
    else if (this.page.orderResponse) await this.areYouHereModal(this.page.orderResponse);
  }

  /** For a guest without an account, the browser remembers it; else the followed order does. */
  setUserOnTheWay(isOnTheWay: boolean, order = this.page.orderResponse!): void {
    if (this.page.authentication) {
      const status = orderProgress(order, { userIsOnTheWay: isOnTheWay }, Date.now()) ?? undefined;
      return this.page.changeActiveOrder({ userIsOnTheWay: isOnTheWay, status }, order.id);
    }
    if (order.id === this.page.orderResponse?.id) this.page.isUserOnTheWay = isOnTheWay;
    if (isOnTheWay) deviceStorage.set(onTheWayKey(order), 'true');
    else deviceStorage.remove(onTheWayKey(order));
  }

  checkGuestOrderFlags(): void {
    this.page.isUserOnTheWay = deviceStorage.get(onTheWayKey(this.page.orderResponse!)) === 'true';
  }

  /** An order made too early is cold, and one sent to the wrong restaurant is lost: the guest confirms on a map. */
  async areYouHereModal(order: Order): Promise<void> {
    const agreed = await this.appStateActions.ask({
      ...this.alertTexts('are_you_here'),
      closeButton: this.text('Alert_Action.are_you_here.closeButton'),
      name: `are-you-here-${order.vendorid}`,
    });
    this.page.triggerCtaClickEvent(agreed ? "Yes I'm here" : 'Nevermind');
    this.recordAnswer(agreed ? 'clicked_im_here_override' : 'clicked_nevermind');
    if (!agreed) return;
    await this.triggerManualFireOrder();
    this.radarTripService.geofenceEntryEvent();
  }

  /** Has the kitchen start. Never fails: the guest is told, and can try again. */
  async triggerManualFireOrder(): Promise<void> {
    const order = this.page.orderResponse;
    if (!order || this.isFiring) return;
    this.isFiring = true;
    const request = this.appStateActions.submitManualFire(order);
    this.page.confirmBusy = request;
    try {
      const answer = new Order({ ...(await request), restaurant: order.restaurant });
      const isStarted = answer.status === STATUS_PREPPING || answer.status === STATUS_READY;
      // A refusal comes in an answer that is no failure. Of a canceled order, the page itself tells.
      if (!isStarted && answer.status !== STATUS_CANCELED) throw new GuestError(answer.error ?? '');
      if (this.page.orderResponse?.id === order.id) this.page.showChangedOrder(answer); // else the guest has gone on
      if (isStarted) this.followFiredOrder(answer);
    } catch (failure) {
      this.loggerService.error('Failed to trigger manual fire order:', failure);
      this.page.tell(failure);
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
    this.page.keepTopBanner(true);
  }

  triggerImHereLocalNotification(): Promise<void> {
    return this.notify('Im_here_notification');
  }

  triggerOrderCompleteLocalNotification(): Promise<void> {
    return this.notify('order_complete_notification');
  }

  private followFiredOrder(fired: Order): void {
    const { page } = this;
    this.resetDineInOrderFlags(fired);
    const record = page.activeOrders?.get(fired.id!);
    if (record) this.statusBannerService.addActiveOrder(record); // its time in the banner begins
    page.keepTopBanner(false);
    page.fireOrderStatusEvent('prepping', fired.deliverymode);
    void this.triggerImHereLocalNotification();
    setTimeout(() => void this.tellReady(fired), ORDER_COMPLETE_DELAY);
    page.inBackground(this.radarTripService.arriveAndCompleteTrip(fired.oloid!));
  }

  /** The page may show another order by now, or none. Without an answer, what was known last holds. */
  private async tellReady(fired: Order): Promise<void> {
    const order = await this.oloOrderingService
      .order(fired, this.page.authentication, { fresh: true })
      .catch(() => fired);
    if (order.status !== STATUS_CANCELED) await this.triggerOrderCompleteLocalNotification();
  }

  /** An arrival counts for the order whose trip it ended, which only the browser remembers. */
  private get hasArrived(): boolean {
    const trip = storedTrip();
    return this.page.userEnteredGeofence && (!trip || trip.externalId === this.page.orderResponse?.oloid);
  }

  /** Keeps the guest's answer with the trip, to see later how well the position served. */
  private recordAnswer(name: string): void {
    const tripId = this.page.orderResponse?.oloid;
    if (tripId) void this.radarTripService.recordTripMetadata(tripId, { [name]: true });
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
