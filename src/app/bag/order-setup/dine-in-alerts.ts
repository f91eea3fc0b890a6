/** What the phone lets the app do. */
export interface PhonePermissions {
  /**
   * `DineInPermissionService` passes itself as this, so its fields have to keep these names.
   */
  isLocEnabled: boolean;
  isPreciseLocEnabled: boolean;
  isNotificationEnabled: boolean;
}

export interface PermissionAlert {
  title: string;
  /** With markup of ours. */
  description: string[];
  button: string;
  /**
   * Picks the handler for a yes: 'location' leads to the phone's settings, 'notification' first to
   * the system's own question.
   */
  handledBy: 'location' | 'notification';
  once: boolean;
  systemAlert: boolean;
  cancelTriggersCallback: boolean;
}

/**
 * The service also uses the button's text as the link label of its tracking event, so new wording
 * changes both.
 */
const BOTH_SETTINGS = 'Update Location & Notification Settings';

/** Asks for what is still missing; null when nothing is. */
export function permissionAlert(granted: PhonePermissions, isIos: boolean): PermissionAlert | null {
  const { isLocEnabled, isPreciseLocEnabled, isNotificationEnabled } = granted;
  // Each system's own name for access in the background, so that the guest finds the option.
  const always = isIos ? 'Allow Always' : 'Allow all the time';
  const byApp = { once: true, systemAlert: false, cancelTriggersCallback: false };
  // Notifications are looked at first. With them on, any gap in the position gets the same alert;
  // with them off, the cases below go from the largest gap to the smallest.
  if (isNotificationEnabled) {
    if (isLocEnabled && isPreciseLocEnabled) return null;
    const description = `Share your <strong>Precise Location</strong> and select <strong>${always}</strong> so we know when to start prepping your food.`;
    const title = 'Share your Location';
    return { title, description: [description], button: 'Share Precise Location', handledBy: 'location', ...byApp };
  }
  if (!isLocEnabled) {
    return {
      title: 'Update your settings',
      description: [
        `Please turn on your <strong>Location Settings</strong> and select <strong>${always}</strong> and <strong>Enable Precise Location</strong> as we will only start preparing your order when you are near the restaurant.`,
        'Please also turn on your <strong>Notification Settings</strong> so we can let you know your order status.',
      ],
      button: BOTH_SETTINGS,
      handledBy: 'location',
      once: false,
      systemAlert: true,
      cancelTriggersCallback: true,
    };
  }
  // Reached only with the position allowed at all times and notifications off. What remains after
  // this is a phone that lacks notifications alone.
  if (!isPreciseLocEnabled) {
    const description = `To continue with this order, share your <strong>Precise Location</strong> and select <strong>${always}</strong> so we know when to start making your food. Also switch on your <strong>Notification Settings</strong> so we can let you know when your order is ready!`;
    const title = 'Update your settings';
    return { title, description: [description], button: BOTH_SETTINGS, handledBy: 'location', ...byApp };
  }
  return {
    title: 'Turn on notifications',
    description: [
      'Turn on your <strong>Notification Settings</strong> too so we can let you know when your order is ready!',
    ],
    button: 'Turn on Notifications',
    handledBy: 'notification',
    once: false,
    systemAlert: true,
    cancelTriggersCallback: false,
  };
}
