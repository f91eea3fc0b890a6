export interface NotificationContent {
  header: string;
  message: string;
  subtitle?: string | null;
  /** The first confirms, the second closes. */
  actions?: { title: string }[];
}

/**
 * Shows one message to the guest: as a notification of the phone while the app is in the background, else as an alert.
 * Push providers stand below the service that does it, so the app configuration binds that service to this class.
 */
export abstract class LocalNotifier {
  /** Gives the guest's answer, when there was one to give. */
  abstract sendCustomNotification(content: NotificationContent, followUp?: NotificationContent): Promise<unknown>;
}
