/*
 * Connects the phone's push plugin with a configurable list of providers. Starting loads and
 * creates the providers, tells them to get ready, subscribes to the plugin's events and only then
 * registers with the phone. From there on the events drive the class: a token is put into the app
 * state and passed on, while messages and the guest's reactions to them go to the providers as
 * they come. The permission methods stand apart from this and need no start before them.
 */
import { Injectable, Injector, NgZone, type OnDestroy, inject } from '@angular/core';
import { Capacitor, type PermissionState } from '@capacitor/core';
import { PushNotifications } from '@capacitor/push-notifications';
import { Platform } from '@ionic/angular/platform';
import type { PushNotification, PushProvider } from '../../../core/contracts/push-provider';
import { QuorvaPushProviders } from '../../../core/contracts/tokens';
import { NativeShellService } from '../../../core/flows/native-shell-service';
import { PushTokens } from '../../../core/models/guests/push-tokens';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateActions } from '../../../core/state/actions/app-state-actions';
import { LoggerService } from '../../../core/util/logger-service';

/** Push messages of the phone app, handed to each provider that the deployment names. */
@Injectable({ providedIn: 'root' })
export class PushNotificationService implements OnDestroy {
  private readonly loadProviders = inject(QuorvaPushProviders);
  private readonly nativeShellService = inject(NativeShellService);
  private readonly appStateActions = inject(AppStateActions);
  private readonly platform = inject(Platform);
  private readonly injector = inject(Injector);
  private readonly ngZone = inject(NgZone);
  private readonly loggerService = inject(LoggerService).for('PushNotificationService');
  private readonly pushNotifications = PushNotifications;
  /**
   * Empty until start has created them; an event told before that reaches nobody.
   */
  private providers: PushProvider[] = [];

  /** A browser gets no push messages. */
  readonly isAvailable = Capacitor.isPluginAvailable('PushNotifications');

  /** Once, when the phone app starts. Without push messages the app goes on. */
  async start(): Promise<void> {
    if (!this.loadProviders.length) return;
    try {
      // The classes load side by side but keep the order of the list. One load that rejects ends
      // the start in the catch below, so no provider is set and the phone is not registered.
      const classes = await Promise.all(this.loadProviders.map((load) => load()));
      this.providers = classes.map((provider) => this.injector.get(provider));
      // Not waited for: a provider may still be getting ready when its first token or message
      // arrives.
      this.tellProviders((provider) => provider.initProvider());
      this.loggerService.log('PushNotificationService init');
      // The listeners must be in place before register, whose answer comes as an event and would
      // otherwise find nobody listening.
      await this.listen();
      await this.pushNotifications.register();
      await this.pushNotifications.removeAllDeliveredNotifications();
      this.loggerService.log('PushNotifications.register() complete.');
    } catch (failure) {
      this.loggerService.error('error - ', failure);
    }
  }

  ngOnDestroy(): void {
    this.pushNotifications.removeAllListeners().catch(noMatter);
  }

  /** Asks the guest when the phone allows it; with `offerSettings`, one who once refused may change that there. */
  async requestPushPermissions(offerSettings = false): Promise<PermissionState> {
    const state = await this.getPushPermissionStatus();
    if (state === 'granted') return state;
    // Neither granted nor denied means the phone can still put its own question to the guest.
    if (state !== 'denied') return (await this.pushNotifications.requestPermissions()).receive;
    if (!offerSettings || !(await this.nativeShellService.askToGoToSettings('notification'))) return state;
    // The guest is in the phone's settings now, so the state read above may be out of date; it is
    // read afresh once the app is back.
    await this.nativeShellService.waitForResume();
    return this.getPushPermissionStatus();
  }

  async getPushPermissionStatus(): Promise<PermissionState> {
    try {
      const { receive } = await this.pushNotifications.checkPermissions();
      this.loggerService.log('getPushPermissionStatus: ', receive);
      return receive;
    } catch {
      return 'denied'; // a browser gets no push messages
    }
  }

  async onPushTokenReceived(token: { value: string }): Promise<void> {
    this.loggerService.log('push token received');
    const { value } = token;
    // The same token goes under other names on each system: "abc" becomes both gcmToken and
    // fcmToken on Android, and apnToken elsewhere.
    const tokens = this.platform.is('android')
      ? { gcmToken: value, fcmToken: value, gcmTokenReadability: true }
      : { apnToken: value, gcmTokenReadability: false };
    this.appStateActions.setPushTokens(new PushTokens(tokens));
    this.tellProviders((provider) => provider.onPushTokenReceived(token));
  }

  async onPushNotificationReceived(notification: PushNotification): Promise<void> {
    this.loggerService.log('onPushNotificationReceived', JSON.stringify(notification));
    this.tellProviders((provider) => provider.onPushNotificationReceived(notification));
  }

  private async listen(): Promise<void> {
    await this.pushNotifications.addListener('registration', (token) => void this.onPushTokenReceived(token));
    await this.pushNotifications.addListener('pushNotificationReceived', (message) => {
      void this.onPushNotificationReceived(message);
    });
    await this.pushNotifications.addListener('registrationError', (error) => {
      if (settingsStore.production) return;
      window.alert(`(this message will not be shown in production) Error on registration: ${JSON.stringify(error)}`);
    });
    await this.pushNotifications.addListener('pushNotificationActionPerformed', (action) =>
      this.tellProviders((provider) => provider.pushNotificationActionPerformed(action)),
    );
  }

  /** In the order of the list. A slow or failing provider holds up no other. */
  private tellProviders(tell: (provider: PushProvider) => unknown): void {
    // Plugin callbacks can arrive outside Angular's zone; running in it lets change detection see
    // what the providers change.
    this.ngZone.run(() =>
      this.providers.forEach(async (provider) => {
        try {
          // The await brings a rejected promise into the same catch as a direct throw. forEach
          // does not wait for it, so the next provider is told as soon as this one first pauses.
          await tell(provider);
        } catch (failure) {
          this.loggerService.error('push provider', failure);
        }
      }),
    );
  }
}

/** Listeners that go with the app anyway. */
function noMatter(): void {
  return;
}
