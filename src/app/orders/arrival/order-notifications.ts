import { Injectable, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { TranslateService } from '@ngx-translate/core';

/** Tells guests on their phone how the order is doing, also while the app is closed. */
@Injectable({ providedIn: 'root' })
export class OrderNotifications {
  private readonly translateService = inject(TranslateService);

  /** `text` names title and body in the text table. Fails where there are no notifications, as on most of the web. */
  async notify(text: string, at?: Date): Promise<void> {
    const { LocalNotifications } = await import('@capacitor/local-notifications');
    const notification = {
      id: Math.floor(Math.random() * 2 ** 31),
      title: this.translateService.instant(`Order.local_notifications.${text}_title`),
      body: this.translateService.instant(`Order.local_notifications.${text}_body`),
      schedule: { at, allowWhileIdle: true },
      sound: Capacitor.getPlatform() === 'android' ? 'file://sound.mp3' : 'file://beep.caf',
      smallIcon: 'res://local_notification_icon_small',
      iconColor: '#CD3237',
    };
    await LocalNotifications.schedule({ notifications: [notification] });
  }
}
