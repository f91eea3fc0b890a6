import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { Order } from '../../core/models/order';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { deviceStorage } from '../../core/util/browser-storage';
import { LoggerService } from '../../core/util/logger-service';
import { OrderNotifications } from '../arrival/order-notifications';
import { RadarTripService } from '../arrival/radar-trip-service';
import { StatusBannerService } from '../status-banner/status-banner-service';
import type { CustomConfirmationPageComponent } from './custom-confirmation-page-component';
import { MODE_DINE_IN, STATUS_CANCELED, STATUS_ON_THE_WAY, STATUS_RECEIVED } from './order-stages';

export type ArrivalAction = 'OnTheWay' | 'AlreadyArrived' | 'IamHere';

const ACTIONS: Record<ArrivalAction, { label: string; metadata: string }> = {
  OnTheWay: { label: "I'm On The Way", metadata: 'clicked_im_on_my_way' },
  AlreadyArrived: { label: "I've Already Arrived", metadata: 'clicked_already_arrived' },
  IamHere: { label: "I'm here", metadata: 'clicked_im_here' },
};
const ON_THE_WAY = 'userOnTheWay';
const RESET_DELAY = 100;
/** After the order went to the kitchen. */
const ORDER_COMPLETE_DELAY = 360_000;

/** Sends a dine-in order to the kitchen once its guest is at the restaurant: by their word, or by where their device is. */
export class DineInArrival {
  private readonly appStateActions = inject(AppStateActions);
  private readonly localAppStateActions = inject(LocalAppStateActions);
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
    if (!entered || !this.isAwaited) return;
    if (this.page.isUserOnTheWay) await this.triggerManualFireOrder();
    else this.setUserOnTheWay(true);
  }

  async handleDineInManualTriggers(action: ArrivalAction): Promise<void> {
    const { label, metadata } = ACTIONS[action];
    this.page.triggerCtaClickEvent(label);
    this.recordAnswer(metadata);
    if (action !== 'OnTheWay') return this.checkUserEnteredGeoFence();
    if (this.page.userEnteredGeofence) await this.triggerManualFireOrder();
    else this.setUserOnTheWay(true);
  }

  async checkUserEnteredGeoFence(): Promise<void> {
    if (this.page.userEnteredGeofence) await this.triggerManualFireOrder();
    else if (this.page.orderResponse) await this.areYouHereModal(this.page.orderResponse);
  }

  /** For a guest without an account, the browser remembers it; else the followed order does. */
  setUserOnTheWay(isOnTheWay: boolean): void {
    if (this.page.authentication) return this.updateActiveOrderStatus('userIsOnTheWay', isOnTheWay);
    this.page.isUserOnTheWay = isOnTheWay;
    this.setLocalStorageFlag(ON_THE_WAY, isOnTheWay);
  }

  updateActiveOrderStatus(field: string, value: unknown): void {
    const { userEnteredGeofence, isUserOnTheWay } = this.page;
    const setsOut = this.isAwaited && !(userEnteredGeofence && isUserOnTheWay);
    this.page.changeActiveOrder({ [field]: value, ...(setsOut && { status: STATUS_ON_THE_WAY }) });
  }

  checkGuestOrderFlags(): void {
    this.page.isUserOnTheWay = this.getLocalStorageFlag(ON_THE_WAY);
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
      const fired = await request;
      if (fired.status === STATUS_RECEIVED) throw { message: fired.error }; // refused, in an answer that is no failure
      await this.followFiredOrder(fired);
    } catch (failure) {
      this.loggerService.error('Failed to trigger manual fire order:', failure);
      this.page.tell(failure);
    } finally {
      this.isFiring = false;
    }
  }

  resetDineInOrderFlags(): void {
    this.setUserOnTheWay(false);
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

  private async followFiredOrder(fired: Order): Promise<void> {
    const { page } = this;
    if (page.orderResponse?.id === fired.id) {
      page.orderResponse = fired; // else the guest has gone to another page meanwhile
      page.startOrderReadyTimer(fired);
    }
    const record = page.activeOrders?.get(fired.id!);
    if (record) void this.statusBannerService.initializeOrderTimer(record);
    page.changeActiveOrder({ status: fired.status! }, fired.id);
    page.keepTopBanner(false);
    page.fireOrderStatusEvent('prepping', fired.deliverymode);
    void this.triggerImHereLocalNotification();
    setTimeout(() => this.resetDineInOrderFlags(), RESET_DELAY);
    setTimeout(() => {
      if (page.orderResponse?.status !== STATUS_CANCELED) void this.triggerOrderCompleteLocalNotification();
    }, ORDER_COMPLETE_DELAY);
    page.inBackground(this.radarTripService.arriveAndCompleteTrip(fired.oloid!));
  }

  private get isAwaited(): boolean {
    const { orderResponse: order } = this.page;
    return order?.deliverymode === MODE_DINE_IN && order.status === STATUS_RECEIVED;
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

  private getLocalStorageFlag(name: string): boolean {
    return deviceStorage.get(this.flagKey(name)) === 'true';
  }

  private setLocalStorageFlag(name: string, flag: boolean): void {
    if (!this.page.orderResponse) return;
    if (flag) deviceStorage.set(this.flagKey(name), 'true');
    else deviceStorage.remove(this.flagKey(name));
  }

  private flagKey(name: string): string {
    return `${name}-${this.page.orderResponse?.id}`;
  }

  private alertTexts(name: string) {
    const text = (part: string) => this.text(`Alert_Action.${name}.${part}`);
    return { title: text('title'), description: text('description'), button: text('buttonLabel') };
  }

  private text(key: string): string {
    return this.translateService.instant(key);
  }
}
