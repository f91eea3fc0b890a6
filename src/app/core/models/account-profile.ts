/*
 * Builds a guest's profile from either a `UserProfile`, whose fields are renamed first, or an
 * object that already uses these names. The constructor gathers everything in a separate copy,
 * wraps the auth token and, in the mobile app, the push tokens in their own models, then hands the
 * copy to `initialize`. Without a source it stops before that step.
 */
import { settingsStore } from '../settings/settings-store';
import { AuthToken } from './auth-token';
import { BaseModel, type Source } from './base-model';
import { PushTokens } from './push-tokens';
import { UserProfile } from './user-profile';

const PUSH_FIELDS = ['pushAccount', 'pushTokens', 'gcm_token', 'gcmToken', 'apnToken', 'apn_token', 'fcmToken'];

/** A guest's profile as the platform's profiles service names it; also what a profile change sends. */
export class AccountProfile extends BaseModel {
  firstName?: string;
  lastName?: string;
  email?: string;
  phone?: string;
  zipCode?: string;
  birthday?: string;
  anniversary?: string;
  pushOptIn?: boolean;
  emailOptIn?: boolean;
  smsOptIn?: boolean;
  marketingSms?: boolean;
  termsAndConditions?: any;
  favouriteLocationIds?: any;
  favouriteLocationExtrefs?: any;
  mfaDeliveryPreference?: string;
  mfaOptIn?: boolean;
  inviteCode?: string;
  biometricOptDevice?: any;
  biometricOptIn?: boolean;
  authToken?: AuthToken;
  pushTokens?: PushTokens;

  constructor(source?: Source<AccountProfile>) {
    super();
    if (!source) return;
    // Both branches give a new object, so the replacements below don't write to the caller's
    // source.
    const copy: Record<string, any> = source instanceof UserProfile ? fromUserProfile(source) : { ...source };
    // Read from the source because `fromUserProfile` doesn't carry the token over.
    if (source['authToken']) copy['authToken'] = new AuthToken(source['authToken']);
    if (settingsStore.isMobileApp && PUSH_FIELDS.some((name) => source[name])) {
      // Tokens may be nested or lie loose on the source: with only `fcmToken` set, the whole
      // source is passed on.
      copy['pushTokens'] = new PushTokens(source['pushTokens'] || source['pushAccount'] || source);
    }
    this.initialize(copy);
  }
}

/**
 * One `marketingsms` value fills both `smsOptIn` and `marketingSms`; the extrefs fall back to the
 * location ids when empty.
 */
function fromUserProfile(profile: UserProfile): Record<string, any> {
  return {
    firstName: profile.firstname,
    lastName: profile.lastname,
    email: profile.emailaddress,
    phone: profile.contactnumber,
    zipCode: profile.zip,
    birthday: profile.birthday,
    anniversary: profile['anniversary'],
    pushOptIn: profile['marketing_pn_subscription'],
    emailOptIn: profile['marketing_email_subscription'],
    smsOptIn: profile['marketingsms'],
    marketingSms: profile['marketingsms'],
    termsAndConditions: profile['terms_accept_date'],
    favouriteLocationIds: profile['favourite_location_ids'],
    favouriteLocationExtrefs:
      profile['favouriteLocationExtrefs'] || profile['favourite_location_ids'] || profile['favouriteLocationIds'],
    inviteCode: profile.invite_code,
    mfaDeliveryPreference: profile['mfaDeliveryPreference'],
    mfaOptIn: profile['mfaOptIn'],
    biometricOptDevice: profile['biometricOptDevice'],
    biometricOptIn: profile['biometricOptIn'],
  };
}
