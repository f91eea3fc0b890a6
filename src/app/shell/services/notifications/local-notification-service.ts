import { Injectable, inject } from '@angular/core';
import { App } from '@capacitor/app';
import { LocalNotifications } from '@capacitor/local-notifications';
import { Platform } from '@ionic/angular/platform';
import type { LocalNotifier, NotificationContent } from '../../../core/contracts/local-notifier';
import { NativeShellService } from '../../../core/flows/native-shell-service';
import { AppStateActions } from '../../../core/state/actions/app-state-actions';
import { LoggerService } from '../../../core/util/logger-service';

/** Every message has this number, so that a new one takes the place of the last. */
const NOTIFICATION_ID = 1;

/** Shows a message where the guest is: in the phone's list while the app is in the background, else in an app alert. */
@Injectable({ providedIn: 'root' })
export class LocalNotificationService implements LocalNotifier {
  private readonly appStateActions = inject(AppStateActions);
  private readonly nativeShellService = inject(NativeShellService);
  private readonly platform = inject(Platform);
  private readonly loggerService = inject(LoggerService).for('LocalNotificationService');

  /** Whether notifications may be shown; asks the guest if need be. */
  async requestLocalNotificationPermissions(): Promise<boolean> {
    try {
      if ((await LocalNotifications.checkPermissions()).display === 'granted') return true;
      return (await LocalNotifications.requestPermissions()).display === 'granted';
    } catch (failure) {
      this.loggerService.error('notifications not permitted', failure);
      return false;
    }
  }

  /**
   * `followUp` is what the guest gets to see on coming back to the app, and its answer is the one given; an alert shows it
   * at once. Without it, a notification has no answer.
   */
  async sendCustomNotification(content: NotificationContent, followUp?: NotificationContent): Promise<unknown> {
    const permitted = await this.requestLocalNotificationPermissions();
    const { isActive } = await App.getState();
    if (isActive || !permitted || !(await this.notify(content))) return this.showAlert(content, followUp);
    if (!followUp) return undefined;
    await this.nativeShellService.waitForResume();
    return this.sendCustomNotification(followUp);
  }

  private async notify({ header, message }: NotificationContent): Promise<boolean> {
    const notification = {
      title: header,
      body: message,
      id: NOTIFICATION_ID,
      sound: this.platform.is('android') ? 'file://sound.mp3' : 'file://beep.caf',
      schedule: { allowWhileIdle: true },
      smallIcon: 'ic_notification',
      largeIcon: 'ic_notification',
    };
    try {
      await LocalNotifications.schedule({ notifications: [notification] });
      return true;
    } catch (failure) {
      this.loggerService.error('failed to send local notification: ', failure);
      return false;
    }
  }

  private showAlert(content: NotificationContent, followUp?: NotificationContent): Promise<boolean> {
    const { header, message } = followUp ?? content;
    const [confirm, close] = (followUp?.actions?.length ? followUp : content).actions ?? [];
    return this.appStateActions.ask({
      title: header,
      description: message,
      subTitle: content.subtitle ?? undefined,
      button: confirm?.title ?? 'Ok',
      closeButton: close?.title,
      backdropDismiss: false,
    });
  }
}
