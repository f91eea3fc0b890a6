/** What the phone's push service registered this device with. */
export class PushTokens {
  gcmToken?: string;
  gcmTokenReadability?: boolean;
  apnToken?: string;
  fcmToken?: string;
  appIdentifier?: string;

  /** Reads the names of every service that reports tokens; `accountCode` serves for any token that is missing. */
  constructor(source?: Record<string, any> | null) {
    if (!source) {
      this.gcmTokenReadability = true;
      return;
    }
    this.gcmToken = source['gcm_token'] || source['gcmToken'] || source['accountCode'];
    this.apnToken = source['apn_token'] || source['apnToken'] || source['accountCode'];
    this.fcmToken = source['fcm_token'] || source['fcmToken'] || source['accountCode'];
    this.gcmTokenReadability = source['gcm_token_readability'] ?? source['gcmTokenReadability'];
    this.appIdentifier = source['appIdentifier'];
  }
}
