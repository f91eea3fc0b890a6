/** The names under which the services report tokens. */
export interface PushTokenSource extends PushTokens {
  gcm_token?: string;
  gcm_token_readability?: boolean;
  apn_token?: string;
  fcm_token?: string;
  accountCode?: string;
}

/** What the phone's push service registered this device with. */
export class PushTokens {
  gcmToken?: string;
  gcmTokenReadability?: boolean;
  apnToken?: string;
  fcmToken?: string;
  appIdentifier?: string;

  /** Reads the names of every service that reports tokens; `accountCode` serves for any token that is missing. */
  constructor(source?: PushTokenSource | null) {
    if (!source) {
      this.gcmTokenReadability = true;
      return;
    }
    this.gcmToken = source.gcm_token || source.gcmToken || source.accountCode;
    this.apnToken = source.apn_token || source.apnToken || source.accountCode;
    this.fcmToken = source.fcm_token || source.fcmToken || source.accountCode;
    this.gcmTokenReadability = source.gcm_token_readability ?? source.gcmTokenReadability;
    this.appIdentifier = source.appIdentifier;
  }
}
