import { Injectable, Injector, inject } from '@angular/core';
import { PushNotifications } from '@capacitor/push-notifications';
import { ModalController } from '@ionic/angular/modal-controller';
import { Platform } from '@ionic/angular/platform';
import { NativeShellService } from '../../core/flows/native-shell-service';
import { SystemSettings } from '../../core/flows/native-plugins';
import { NoticeService } from '../../core/flows/notice-service';
import { AlertContent } from '../../core/models/screens/alert-content';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import { clockNow, clockOffset } from '../../core/models/stores/store-clock';
import { Radar, followsInBackground } from '../../core/services/vendors/radar-plugin';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { EventStateActions } from '../../core/state/event-state-actions';
import { deviceStorage } from '../../core/util/browser-storage';
import { failureMessage } from '../../core/util/failures';
import { LoggerService } from '../../core/util/logger-service';
import { PushNotificationService } from '../../shell/services/notifications/push-notification-service';
import { type PermissionAlert, permissionAlert } from './dine-in-alerts';
import { SELECTED_HANDOFF } from './handoff-choice';
import { ORDER_SETUP_ID } from './order-setup-id';

/** Metres; a fix further off than this isn't a precise one. */
const PRECISE = 70;

/**
 * The kitchen begins a dine-in order when the guest comes near, which only their phone can tell. Leads the guest through the
 * phone's settings until it may: position at all times, the exact one, and notifications.
 *
 * Only what the guest has refused holds an order back. Where a plugin is missing or fails, no setting would help, and the
 * guest tells the kitchen with "I'm here", as on the web.
 */
@Injectable({ providedIn: 'root' })
export class DineInPermissionService {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly nativeShellService = inject(NativeShellService);
  private readonly modalController = inject(ModalController);
  private readonly noticeService = inject(NoticeService);
  private readonly platform = inject(Platform);
  private readonly injector = inject(Injector);
  private readonly loggerService = inject(LoggerService).for('DineInPermissionService');

  isLocEnabled = false;
  isPreciseLocEnabled = false;
  isNotificationEnabled = false;
  /** Of the last exact fix on an iPhone, in metres. */
  locAccuracy?: number;

  async performLocAndNotificationCheck(): Promise<void> {
    await this.isLocationServiceEnabled();
    await this.isPushNotificationEnabled();
  }

  async isLocationServiceEnabled(): Promise<void> {
    if (!followsInBackground()) {
      this.isLocEnabled = this.isPreciseLocEnabled = true; // a browser asks when the trip begins
      return;
    }
    let isRefused = false;
    try {
      isRefused = (await Radar.getLocationPermissionsStatus()).status !== 'GRANTED_BACKGROUND';
      this.isPreciseLocEnabled = this.platform.is('ios')
        ? await this.checkIOSPreciseLocation()
        : await this.isAndroidLocationGranted();
    } catch (failure) {
      this.loggerService.error('Error checking location services:', failure);
      this.isPreciseLocEnabled = !isRefused;
    }
    this.isLocEnabled = !isRefused;
  }

  async checkIOSPreciseLocation(): Promise<boolean> {
    const { location } = await Radar.getLocation({ desiredAccuracy: 'high' });
    this.locAccuracy = location?.accuracy;
    return this.locAccuracy !== undefined && this.locAccuracy < PRECISE;
  }

  async isPushNotificationEnabled(): Promise<void> {
    try {
      await PushNotifications.register();
      this.isNotificationEnabled = (await this.pushNotificationService.getPushPermissionStatus()) === 'granted';
    } catch (failure) {
      this.loggerService.error('Error checking push notification permission status:', failure);
      this.isNotificationEnabled = true;
    }
  }

  async allPermissionsGranted(): Promise<boolean> {
    await this.performLocAndNotificationCheck();
    return this.isLocEnabled && this.isPreciseLocEnabled && this.isNotificationEnabled;
  }

  /** Goes by what the last check has found: asks for what is missing, or makes the order a dine-in one. */
  async requiredDineInConditionalChecks(): Promise<void> {
    const alert = permissionAlert(this, this.platform.is('ios'));
    if (alert) this.ask(alert);
    else await this.handleSuccess();
  }

  async checkAllPermissions(): Promise<void> {
    try {
      await ((await this.allPermissionsGranted()) ? this.handleSuccess() : this.requiredDineInConditionalChecks());
    } catch (failure) {
      this.tellRefused('Error in requesting all the permissions:', failure);
    }
  }

  /** Fails as the facade does when the store refuses; the dialog then stays. */
  async handleSuccess(): Promise<void> {
    await this.appStateActions.setDeliveryMode('dinein');
    await this.setDineInTimeWanted();
    deviceStorage.remove(SELECTED_HANDOFF);
    await this.dismissModal(true);
  }

  /**
   * Tomorrow at one in the night on the store's clock: the store holds the order until the guest arrives, and has to be told
   * a time all the same. Not before the order is for dine-in, or a carry-out would wait too.
   */
  async setDineInTimeWanted(): Promise<void> {
    const now = clockNow(clockOffset(this.appStateSelectors.snapshot.basket?.restaurant));
    await this.appStateActions.setTimeWanted(now.add(1, 'day').startOf('day').add(1, 'hour'), true);
  }

  async switchToCarryout(): Promise<void> {
    await this.appStateActions.setDeliveryMode('pickup');
    await this.appStateActions.setAsap();
    deviceStorage.remove(SELECTED_HANDOFF);
    await this.dismissModal(true);
  }

  /** True when messages are allowed now; else the guest may be on the way to the settings. */
  async enablePushNotes(): Promise<boolean> {
    try {
      await this.pushNotificationService.requestPushPermissions(false);
      await new Promise((resolve) => setTimeout(resolve, 500)); // the phone answers with the old state right after
      await PushNotifications.register();
      const state = await this.pushNotificationService.getPushPermissionStatus();
      if (state === 'granted') return true;
      if (state !== 'prompt') await this.openAppSettings();
    } catch (failure) {
      this.loggerService.error('Error requesting notification permission:', failure);
    }
    return false;
  }

  openAppSettings(): Promise<boolean> {
    return this.openSettings('app_notification');
  }

  async openAppLocSettings(): Promise<boolean> {
    await this.askForPosition();
    if (this.platform.is('ios') && !this.isNotificationEnabled) {
      try {
        await PushNotifications.register(); // else the app's settings have no entry for notifications
        await this.pushNotificationService.requestPushPermissions(false);
      } catch (failure) {
        this.loggerService.error('Error requesting notification permission:', failure);
      }
    }
    return this.openSettings(this.isNotificationEnabled ? 'application_details' : 'app_notification');
  }

  /** The guest's answer to one of the alerts, as the alert gives it: yes, no, or the click that closed it. */
  async handleModalResponse(answer: unknown): Promise<void> {
    if (isTrustedResponse(answer)) {
      if (await this.dismissModal()) return;
      deviceStorage.remove(SELECTED_HANDOFF);
      this.fireGtm('Close');
    } else if (answer === false) {
      this.fireGtm('Switch to Carry Out');
      await this.switchToCarryout();
    }
  }

  async handleLocationResponse(answer: unknown, label: string): Promise<void> {
    await this.handleModalResponse(answer);
    if (answer !== true) return;
    this.fireGtm(label);
    await this.handleLocationPermissions();
  }

  async handleNotificationResponse(answer: unknown, label: string): Promise<void> {
    await this.handleModalResponse(answer);
    if (answer !== true) return;
    this.fireGtm(label);
    await this.handleNotificationPermissions();
  }

  async handleLocationPermissions(): Promise<void> {
    // Listen first: the guest may be back before the opener has answered.
    const back = this.resumeChecks();
    await this.openAppLocSettings();
    await back;
    await this.checkAllPermissions();
  }

  async handleNotificationPermissions(): Promise<void> {
    const back = this.resumeChecks();
    if (!(await this.enablePushNotes())) await back;
    await this.checkAllPermissions();
  }

  resumeChecks(): Promise<void> {
    return this.nativeShellService.waitForResume();
  }

  fireGtm(label: string): void {
    const event = { event_name: 'update_your_settings', params: { link_text: label } };
    this.eventStateActions.genericEvent(new GenericTrackingEvent(event));
  }

  /** The order-setup dialog, never another one that may lie over it. False when it isn't open. */
  dismissModal(result?: unknown): Promise<boolean> {
    return this.modalController.dismiss(result, undefined, ORDER_SETUP_ID).catch(() => false);
  }

  private ask({ handledBy, ...alert }: PermissionAlert): void {
    const label = alert.button;
    const answered = (answer: unknown): void => {
      const handled =
        handledBy === 'location'
          ? this.handleLocationResponse(answer, label)
          : this.handleNotificationResponse(answer, label);
      handled.catch((failure: unknown) => this.tellRefused('Error dismissing modal:', failure));
    };
    this.appStateActions.openAlertModal(
      new AlertContent({
        ...alert,
        formatted: true,
        closeButton: 'Switch to Carry-Out',
        hasCloseButton: true,
        callback: answered,
      }),
    );
  }

  /** The alert has closed as if all were well, and the order is still what it was. */
  private tellRefused(step: string, failure: unknown): void {
    this.loggerService.error(step, failure);
    this.noticeService.somethingWrong(failureMessage(failure));
  }

  private async isAndroidLocationGranted(): Promise<boolean> {
    const { Geolocation } = await import('@capacitor/geolocation');
    return (await Geolocation.checkPermissions()).location === 'granted';
  }

  /** An iPhone's settings have no entry for the position before the guest was asked for it. */
  private async askForPosition(): Promise<void> {
    try {
      const { Geolocation } = await import('@capacitor/geolocation');
      if ((await Geolocation.checkPermissions()).location === 'prompt') await Geolocation.requestPermissions();
    } catch (failure) {
      this.loggerService.error('Error requesting the position:', failure);
    }
  }

  private async openSettings(optionAndroid: 'application_details' | 'app_notification'): Promise<boolean> {
    try {
      return (await SystemSettings.open({ optionIOS: 'app', optionAndroid })).status;
    } catch {
      return false; // a browser has no such settings
    }
  }

  /** Only phones need it, and it brings the push providers with it. */
  private get pushNotificationService(): PushNotificationService {
    return this.injector.get(PushNotificationService);
  }
}

function isTrustedResponse(answer: unknown): boolean {
  return answer instanceof Event && answer.isTrusted;
}
