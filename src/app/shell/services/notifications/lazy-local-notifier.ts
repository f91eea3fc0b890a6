import { Injectable, Injector, inject } from '@angular/core';
import type { LocalNotifier, NotificationContent } from '../../../core/contracts/local-notifier';

/** Loads what shows messages with the first message: the web site gets none. */
@Injectable({ providedIn: 'root' })
export class LazyLocalNotifier implements LocalNotifier {
  private readonly injector = inject(Injector);

  async sendCustomNotification(content: NotificationContent, followUp?: NotificationContent): Promise<unknown> {
    const { LocalNotificationService } = await import('./local-notification-service');
    return this.injector.get(LocalNotificationService).sendCustomNotification(content, followUp);
  }
}
