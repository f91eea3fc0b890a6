import { Injectable, NgZone, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Subscription, exhaustMap, filter, interval } from 'rxjs';
import { readActiveOrders } from '../../core/models/orders/active-orders';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import { STATUS_RECEIVED } from '../../core/models/orders/order-status';
import { Radar, type TrackResult, followsInBackground } from '../../core/services/vendors/radar-plugin';
import { storedTrip } from '../../core/services/vendors/stored-trip';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { EventStateActions } from '../../core/state/event-state-actions';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { deviceStorage } from '../../core/util/browser-storage';
import { LoggerService } from '../../core/util/logger-service';
import { OrderNotifications } from './order-notifications';
import { TRACKING_OPTIONS, foregroundServiceOptions, tripOptions } from './trip-settings';

/** Written by the checkout: when and where the dine-in order was placed. */
const PLACED = 'dineInOrderPlacedTime';
const POLL_GAP = 30_000;
/** The phone reports one arrival in several events. */
const ENTRY_GUARD = 5000;
const INACTIVITY = 20 * 60 * 1000;

const ARRIVALS = ['user.entered_geofence', 'user.arrived_at_trip_destination'];

/**
 * Follows dine-in guests on their way, since the kitchen waits until they are there. The phone follows them in the background;
 * on the web, the open page looks where they are. An arrival is told to the rest of the app by `userEnteredGeofence`.
 */
@Injectable({ providedIn: 'root' })
export class RadarTripService {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  private readonly localAppStateActions = inject(LocalAppStateActions);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly orderNotifications = inject(OrderNotifications);
  private readonly ngZone = inject(NgZone);
  private readonly loggerService = inject(LoggerService).for('RadarTripService');
  private readonly radar = Radar;

  private polling = new Subscription();
  private inactivityTimer?: number;
  private entryGuard = false;
  /** The geofence that the trip begun by this run of the app leads to. */
  private destination?: string;

  constructor() {
    if (followsInBackground()) void this.addListeners();
    this.appStateSelectors.guestChanged
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.inBackground(this.stopTracking()));
  }

  /** Resolves with Radar's trip. When it rejects, nobody is followed. */
  async startTrip(tripId: string, orderGuid: string): Promise<unknown> {
    // Still set when the last order was canceled at the restaurant, and would send this one to the kitchen at once.
    this.localAppStateActions.setUserEnteredGeofence(false);
    try {
      const options = {
        tripOptions: tripOptions(tripId, orderGuid, this.appStateSelectors.snapshot.selectedLocation!),
      };
      this.destination = options.tripOptions.destinationGeofenceExternalId;
      if (!followsInBackground()) {
        const trip = await this.radar.startTrip({ options });
        this.startWebForegroundTracking();
        return trip;
      }
      const notice = foregroundServiceOptions(settingsStore.phoneAppId);
      this.inBackground(this.radar.setForegroundServiceOptions({ options: notice }));
      const trip = await this.radar.startTrip({ options: { ...options, trackingOptions: TRACKING_OPTIONS } });
      this.startInactivityCheck();
      this.inBackground(this.radar.startTrackingContinuous());
      return trip;
    } catch (failure) {
      this.inBackground(this.stopTracking());
      throw failure;
    }
  }

  /** Looks for the guest every half minute until `stopTracking`. */
  startWebForegroundTracking(): void {
    this.polling.unsubscribe();
    this.polling = interval(POLL_GAP)
      .pipe(
        exhaustMap(() => this.lookForArrival()),
        filter(Boolean),
      )
      .subscribe(() => this.reportArrival());
  }

  /** Once, when the web app starts: the guest may have reloaded the page on the way, or opened it again on arrival. */
  async resumeTrip(): Promise<void> {
    if (!storedTrip()) return;
    this.startWebForegroundTracking(); // whatever the first look finds: the trip ends when the order goes to the kitchen
    if (await this.lookForArrival()) this.reportArrival();
  }

  /** Reports to analytics, once for every order, how long the guest was on the way. */
  geofenceEntryEvent(): void {
    const placed = takePlacement();
    if (!placed) return;
    const params = {
      time_after_order_confirm: Math.round((Date.now() - placed.timePlaced) / 60_000),
      store_name: placed.storeName,
      store_id: placed.storeId,
    };
    this.eventStateActions.genericEvent(new GenericTrackingEvent({ event_name: 'accessed_geo_location', params }));
  }

  async triggerLocalNotification(): Promise<void> {
    try {
      await this.orderNotifications.notify('geofence_entry_notification');
    } catch (failure) {
      this.loggerService.error('Failed to send local notification:', failure);
    }
  }

  async triggerInactivityNotification(): Promise<void> {
    try {
      await this.orderNotifications.notify('inactivity_notification', new Date(Date.now() + 1000));
    } catch (failure) {
      this.loggerService.error('Failed to send inactivity notification:', failure);
    }
  }

  /** After the order went to the kitchen. A trip whose arrival the phone's Radar doesn't accept goes on. */
  async arriveAndCompleteTrip(tripId: string): Promise<void> {
    if (followsInBackground()) {
      try {
        const answer = await this.radar.updateTrip({ options: { externalId: tripId }, status: 'arrived' });
        if (answer?.status?.toLowerCase() !== 'success') return this.diagnose(answer);
      } catch (failure) {
        return this.diagnose(failure);
      }
    }
    await this.completeTrip();
  }

  /** Keeps with the trip what the guest answered, such as `{ clicked_im_here: true }`. Never rejects. */
  async recordTripMetadata(tripId: string, metadata: Record<string, unknown>): Promise<void> {
    const options = { externalId: tripId, metadata };
    try {
      this.diagnose(await this.radar.updateTrip(followsInBackground() ? { options, status: 'unknown' } : { options }));
    } catch (failure) {
      this.diagnose(failure);
    }
  }

  async completeTrip(): Promise<void> {
    await this.radar.completeTrip();
    await this.stopTracking();
  }

  async cancelTrip(): Promise<void> {
    await this.radar.cancelTrip();
    await this.stopTracking();
  }

  async stopTracking(): Promise<void> {
    this.polling.unsubscribe();
    window.clearTimeout(this.inactivityTimer);
    await this.radar.stopTracking();
  }

  /** Hears of the arrivals that the phone notices, for as long as the app runs. */
  async addListeners(): Promise<void> {
    try {
      await this.radar.addListener('events', (result) => this.ngZone.run(() => this.phoneNoticed(result)));
    } catch (failure) {
      this.loggerService.error('arrivals are not listened to', failure);
    }
  }

  /** Reminds a guest who has neither come nor set out 20 minutes after ordering. */
  startInactivityCheck(): void {
    window.clearTimeout(this.inactivityTimer);
    this.inactivityTimer = window.setTimeout(() => {
      const orders = [...readActiveOrders(this.localAppStateSelectors.snapshot.activeOrders).values()];
      const isWaiting = orders.some(
        ({ status, userIsOnTheWay, deliveryMode }) =>
          status === STATUS_RECEIVED && !userIsOnTheWay && deliveryMode === 'dinein',
      );
      if (isWaiting) void this.triggerInactivityNotification();
    }, INACTIVITY);
  }

  private phoneNoticed(result: TrackResult): void {
    if (this.entryGuard || !this.hasArrived(result)) return;
    this.entryGuard = true;
    setTimeout(() => (this.entryGuard = false), ENTRY_GUARD);
    this.reportArrival();
    void this.triggerLocalNotification();
  }

  /** Every restaurant of the chain has a geofence, and the way may lead past another one. */
  private hasArrived({ events = [], user }: TrackResult): boolean {
    const destination = storedTrip()?.destination ?? this.destination ?? user?.trip?.destinationGeofenceExternalId;
    return events.some(
      ({ type, geofence }) =>
        ARRIVALS.includes(type) && (!geofence || !destination || geofence.externalId === destination),
    );
  }

  private reportArrival(): void {
    this.localAppStateActions.setUserEnteredGeofence(true);
    this.geofenceEntryEvent();
  }

  private async lookForArrival(): Promise<boolean> {
    try {
      return this.hasArrived(await this.radar.trackOnce());
    } catch (failure) {
      this.loggerService.error('Error in startWebForegroundTracking:', failure);
      return false;
    }
  }

  /** For those who try the app on a phone, where no console is at hand. */
  private diagnose(answer: unknown): void {
    if (settingsStore.production) return;
    const text = JSON.stringify(answer instanceof Error ? answer.message : answer);
    if (settingsStore.isMobileApp) window.alert(`(this message will not be shown in production) Radar: ${text}`);
    else this.loggerService.log('Radar:', text);
  }

  private inBackground(work: Promise<unknown>): void {
    work.catch((failure: unknown) => this.loggerService.error('Radar failed', failure));
  }
}

function takePlacement() {
  const placement = deviceStorage.getJson<{ timePlaced: number; storeName: string; storeId: number }>(PLACED);
  deviceStorage.remove(PLACED);
  return placement;
}
