/** A push message as the phone hands it over. */
export interface PushNotification {
  title?: string;
  body?: string;
  badge?: number;
  /** The sender's own fields; a message that the system doesn't show by itself has its texts here. */
  data?: {
    title?: string;
    subtitle?: string;
    payload?: string;
    badge?: string | number;
    'content-available'?: string | number;
  };
}

/** What a back end does with the phone's push token and messages. All providers of the list are called, in its order. */
export interface PushProvider {
  /** Once, when push messages start in the phone app. */
  initProvider(): unknown;
  /** For every registration of the device, also when the token is an old one. */
  onPushTokenReceived(token: { value: string }): unknown;
  getProvider(): string | null;
  /** For every message that arrives while the app runs. */
  onPushNotificationReceived(notification: PushNotification): unknown;
  pushNotificationActionPerformed(action: unknown): unknown;
}
