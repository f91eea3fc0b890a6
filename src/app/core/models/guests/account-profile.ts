/*
 * Brings a guest's profile into the platform's names, whether the source uses them already or is a
 * `UserProfile`. The constructor works on a copy, translates it if needed, then builds the nested
 * token records and sets the fields last. `User` extends this class.
 */
import { settingsStore } from '../../settings/settings-store';
import { AuthToken } from './auth-token';
import { BaseModel, type Source } from '../base-model';
import { copyOf } from '../model-conversion';
import { type PushTokenSource, PushTokens } from './push-tokens';
import { UserProfile } from './user-profile';

/**
 * One truthy field of these is enough for the constructor to build `pushTokens` in the mobile app.
 */
const PUSH_FIELDS = [
  'pushAccount',
  'pushTokens',
  'gcm_token',
  'gcmToken',
  'apnToken',
  'apn_token',
  'fcmToken',
] as const;

/** A source may name the device's push tokens in any service's way. */
type AccountProfileSource = AccountProfile & PushTokenSource & { pushAccount: PushTokenSource };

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
  /**
   * Holds a date as text when read from a `UserProfile`, whose `terms_accept_date` goes here.
   */
  termsAndConditions?: boolean | string;
  favouriteLocationIds?: string;
  favouriteLocationExtrefs?: string;
  favouriteStoreNumbers?: string;
  /** Answers to the loyalty programme's own questions, by key. */
  profileFieldAnswers?: Record<string, string>;
  /** The guest's loyalty code. */
  qrCode?: string;
  referralCode?: string;
  referralPath?: string;
  mfaDeliveryPreference?: string;
  mfaOptIn?: boolean;
  inviteCode?: string;
  biometricOptDevice?: string;
  biometricOptIn?: boolean;
  authToken?: AuthToken;
  pushTokens?: PushTokens;
  /** Of a new account only. */
  password?: string;

  constructor(source?: Source<AccountProfileSource>) {
    super();
    // `User` calls this constructor without a source and fills itself afterwards, so an empty call
    // must set nothing.
    if (!source) return;
    const given = copyOf<AccountProfileSource>(source);
    const copy = source instanceof UserProfile ? fromUserProfile(source) : given;
    // Read from `given`, because the translation of a `UserProfile` carries no tokens; the push
    // tokens below are too.
    if (given.authToken) copy.authToken = new AuthToken(given.authToken);
    if (settingsStore.isMobileApp && PUSH_FIELDS.some((name) => given[name])) {
      // Nested records win over loose fields. For example, `pushAccount: { accountCode: 'x' }`
      // without `pushTokens` gives 'x' as all three tokens.
      copy.pushTokens = new PushTokens(given.pushTokens || given.pushAccount || given);
    }
    this.initialize(copy);
  }
}

/**
 * Fields not listed here are dropped. `marketingsms` feeds both SMS fields, and the store
 * references fall back in turn: `favourite_location_ids` of '12' without extrefs gives '12' in
 * both favourite fields.
 */
function fromUserProfile(profile: UserProfile): Partial<AccountProfile> {
  return {
    firstName: profile.firstname,
    lastName: profile.lastname,
    email: profile.emailaddress,
    phone: profile.contactnumber,
    zipCode: profile.zip,
    birthday: profile.birthday,
    anniversary: profile.anniversary,
    pushOptIn: profile.marketing_pn_subscription,
    emailOptIn: profile.marketing_email_subscription,
    smsOptIn: profile.marketingsms,
    marketingSms: profile.marketingsms,
    termsAndConditions: profile.terms_accept_date,
    favouriteLocationIds: profile.favourite_location_ids,
    favouriteLocationExtrefs:
      profile.favouriteLocationExtrefs || profile.favourite_location_ids || profile.favouriteLocationIds,
    inviteCode: profile.invite_code,
    mfaDeliveryPreference: profile.mfaDeliveryPreference,
    mfaOptIn: profile.mfaOptIn,
    biometricOptDevice: profile.biometricOptDevice,
    biometricOptIn: profile.biometricOptIn,
  };
}
