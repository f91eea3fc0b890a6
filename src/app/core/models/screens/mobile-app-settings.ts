import { BaseModel, type Source } from '../base-model';

/** What the phone app remembers about this device and its guest's answers. */
export class MobileAppSettings extends BaseModel {
  hasBeenPromptedEnablePush = false;
  enablePushNotifications = false;
  enableLocationServices = false;
  hasBeenPromtedEnableLocation = false; // spelt so in the state that phones already hold
  onboardingComplete = false;
  saidNotToRemindAboutAppTracking = false;
  saidDoNotAskAboutReview = false;
  /** ISO 8601 text. */
  lastAppReview: string | null = null;
  punchhDeviceId?: string;
  punchhUserAgent?: string;

  constructor(source?: Source<MobileAppSettings>) {
    super();
    this.initialize(source);
  }
}
