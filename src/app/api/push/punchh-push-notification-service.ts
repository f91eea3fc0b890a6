/*
 * Handles two separate flows, push tokens and push messages. A token is saved at once when a guest
 * is signed in; otherwise it waits in a field until the authentication in the state changes, which
 * is noticed only after initProvider has subscribed. A message sets the badge and is shown to
 * anybody, while refreshing points and marking things as read need a signed-in guest. Each step
 * catches its own failure, so one that fails doesn't keep the next from running.
 */
import { Injectable, type OnDestroy, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { Subscription } from 'rxjs';
import { LocalNotifier } from '../../core/contracts/local-notifier';
import type { PushNotification, PushProvider } from '../../core/contracts/push-provider';
import { PushProviderType } from '../../core/models/enumerations';
import { PunchhUser } from '../../core/models/providers/punchh-user';
import { UserProfile } from '../../core/models/guests/user-profile';
import { PushTokenStorageService } from '../../core/services/vendors/push-token-storage-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { LoggerService } from '../../core/util/logger-service';
import { PunchhApiService } from '../loyalty/punchh-api-service';
import { PunchhLoyaltyService } from '../loyalty/punchh-loyalty-service';

/**
 * Keeps the phone's push token on the guest's loyalty account, and shows what the loyalty service pushes. With profiles
 * (`supportsAPIv5`) the token travels with the profile instead. Nothing here ever fails outwards.
 */
@Injectable({ providedIn: 'root' })
export class PunchhPushNotificationService implements PushProvider, OnDestroy {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly pushTokenStorageService = inject(PushTokenStorageService);
  private readonly punchhApiService = inject(PunchhApiService);
  private readonly punchhLoyaltyService = inject(PunchhLoyaltyService);
  private readonly localNotifier = inject(LocalNotifier);
  private readonly platform = inject(Platform);
  private readonly loggerService = inject(LoggerService).for('PunchhPushNotificationService');
  /**
   * Once unsubscribed, it also ends whatever is added later, so initProvider has no effect after
   * ngOnDestroy.
   */
  private readonly subscriptions = new Subscription();
  /** A token that arrived while nobody was signed in. */
  private pendingPushToken: string | null = null;

  initProvider(): void {
    this.subscriptions.add(this.appStateSelectors.authentication.subscribe(() => this.savePendingToken()));
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  getProvider(): string {
    return PushProviderType.punchh;
  }

  async onPushTokenReceived({ value }: { value: string }): Promise<void> {
    // A single token is kept, a later one replacing it. Under supportsAPIv5 it is parked even for
    // a signed-in guest, and savePendingToken then leaves it where it is.
    if (settingsStore.supportsAPIv5 || !this.appStateSelectors.snapshot.authentication) {
      this.pendingPushToken = value;
      return;
    }
    try {
      // saveToken must let a failed update reject: that is how a token that wasn't saved stays due
      // for another try when it is received again.
      await this.pushTokenStorageService.updateTokenIfChanged(value, (token) => this.saveToken(token));
    } catch (failure) {
      this.loggerService.error('Error in onPushTokenReceived:', failure);
    }
  }

  async onPushNotificationReceived(notification: PushNotification): Promise<void> {
    const { badge = notification.data?.badge, data } = notification;
    // A badge of 0 passes this check and reaches the icon; text such as '3' becomes a number.
    // Nothing waits for the result.
    if (badge != null) void this.setIconBadge(Number(badge));
    // Started before the requests below, so the guest needn't wait for the network to see the
    // message; awaited at the end, so the returned promise covers it too.
    const shown = this.show(notification);
    if (this.appStateSelectors.snapshot.authentication) {
      // On Android each message refreshes the points, elsewhere only one whose content-available
      // is 1, as a number or as text.
      if (this.platform.is('android') || Number(data?.['content-available']) === 1) await this.refreshPoints();
      // Neither depends on the other, and both catch their failures in markRead, so this can't
      // reject.
      await Promise.all([this.readMessages(), this.readNotifications()]);
    }
    await shown;
  }

  /** A tap only opens the app. */
  pushNotificationActionPerformed(): void {
    return;
  }

  private savePendingToken(): void {
    const { authentication, mobileAppSettings } = this.appStateSelectors.snapshot;
    const token = this.pendingPushToken;
    // Without the settings the token stays parked until a later change of authentication finds
    // them.
    if (!token || !authentication || !mobileAppSettings || settingsStore.supportsAPIv5) return;
    // Emptied before the save starts, so another change of authentication in the meantime doesn't
    // send the same token twice.
    this.pendingPushToken = null;
    void this.onPushTokenReceived({ value: token });
  }

  private async saveToken(token: string): Promise<void> {
    const user = this.appStateSelectors.snapshot.authentication;
    if (!user || !settingsStore.isMobileApp) {
      this.loggerService.log('saveTokenToPunchhUserState: no Punchh user exists in appState');
      return;
    }
    const tokens = this.platform.is('android')
      ? { gcm_token: token, gcm_token_readability: true }
      : { apn_token: token };
    // The guest is copied with the token fields added, so the object in the state isn't altered
    // here.
    await this.appStateActions.updateUser(new UserProfile(new PunchhUser({ ...user, ...tokens })));
  }

  private async show({ title = '', body, data }: PushNotification): Promise<void> {
    if (!body && !data?.payload) return;
    // With a body, title and body are shown. Without one, the text comes from data, except on iOS:
    // a payload 'Two for one' titled 'Lunch' in data gives that header and message on Android, but
    // an empty message on iOS.
    const plain = body || this.platform.is('ios');
    try {
      await this.localNotifier.sendCustomNotification(
        plain
          ? { header: title, message: body ?? '' }
          : { header: data!.title!, message: data!.payload!, subtitle: data!.subtitle },
      );
    } catch (failure) {
      this.loggerService.error('error sending notification: ', failure);
    }
  }

  private async refreshPoints(): Promise<void> {
    this.loggerService.log('onPushNotificationReceived: refreshing user points due to push notification');
    try {
      // Given null, the loyalty service asks the account provider for the guest itself. It also
      // stores profile and points in the state, so the result isn't needed here.
      await this.punchhLoyaltyService.getLoyaltyProfile(null, '0');
    } catch (failure) {
      this.loggerService.error('IDP user refresh failed', failure);
    }
  }

  /** The guest has seen them on the phone: the loyalty service need not show them as new. */
  private async readMessages(): Promise<void> {
    await this.markRead(
      () => this.punchhApiService.fetchPunchhMessages(),
      (message) => (message.message_type === 'user_specific' ? message.message_id : null),
      (ids) => this.punchhApiService.markMessagesReadPunchh(ids),
    );
  }

  private async readNotifications(): Promise<void> {
    await this.markRead(
      () => this.punchhApiService.fetchPunchhNotifications(),
      (notification) => notification.id,
      (ids) => this.punchhApiService.markPunchhNotificationsRead(ids),
    );
  }

  /**
   * Shared by messages and notifications: fetches the entries, picks their ids and sends them as
   * one text, so entries 7 and 8 become '7, 8'.
   */
  private async markRead<Entry>(
    fetch: () => Promise<Entry[]>,
    idOf: (entry: Entry) => unknown,
    mark: (ids: string) => Promise<unknown>,
  ): Promise<void> {
    try {
      const entries = await fetch();
      // An answer that isn't a list counts as empty, and entries without an id are dropped.
      const ids = Array.isArray(entries) ? entries.map(idOf).filter(Boolean) : [];
      // With no ids left, no request is sent.
      if (ids.length) await mark(ids.join(', '));
    } catch (failure) {
      this.loggerService.warn('messages not marked as read', failure);
    }
  }

  private async setIconBadge(count: number): Promise<void> {
    try {
      // Loaded when a badge first arrives, and inside the try, so a plugin that can't be loaded is
      // passed over like a refused badge.
      const { Badge } = await import('@capawesome/capacitor-badge');
      await Badge.set({ count });
    } catch {
      // not allowed, or not on this phone's home screen: the number is an extra
    }
  }
}
