/*
 * Reads guests of several services into one older set of field names. The constructor leaves the
 * choice to `profileFields`, which tells the services apart by the class of the source and returns
 * plain fields for `initialize`. `AccountProfile` can then translate the result into the
 * platform's names.
 */
import { BaseModel, type Source } from '../base-model';
import { CognitoUser } from '../providers/cognito-user';
import type { ContactDetails } from './contact-details';
import { PunchhUser } from '../providers/punchh-user';
import type { SalesForceProfile } from '../providers/sales-force-profile';
import { SessionMUser } from '../providers/session-m-user';

/** The older form of a guest's profile, into which the loyalty services' guests are read. */
export class UserProfile extends BaseModel {
  contactnumber?: string;
  emailaddress?: string;
  firstname?: string;
  lastname?: string;
  zip?: string;
  birthday?: string;
  favorite_location_1?: string;
  invite_code?: string;
  accepted_terms?: boolean | string;
  terms_accept_date?: string;
  anniversary?: string;
  profile_field_answers?: Record<string, string>;

  /** Consents; each service has names of its own. */
  opted_in?: boolean;
  marketing_email_subscription?: boolean;
  marketing_pn_subscription?: boolean;
  marketingsms?: boolean;
  sms_subscription?: boolean;
  quorva?: SalesForceProfile;

  /** Store references, parted by commas. */
  favourite_location_ids?: string;
  /**
   * `AccountProfile` falls back to this one last when it looks for store references.
   */
  favouriteLocationIds?: string;
  favouriteLocationExtrefs?: string;

  apn_token?: string;
  gcm_token?: string;
  gcm_token_readability?: boolean;
  mfaDeliveryPreference?: string;
  mfaOptIn?: boolean;
  biometricOptDevice?: string;
  biometricOptIn?: boolean;

  constructor(source?: Source<UserProfile & ContactDetails>) {
    super();
    this.initialize(profileFields(source));
  }
}

/**
 * Fields that bear the same name in `PunchhUser` and here, so they are copied without renaming.
 */
const PUNCHH_FIELDS = [
  'marketing_email_subscription',
  'marketing_pn_subscription',
  'favourite_location_ids',
  'apn_token',
  'gcm_token',
  'gcm_token_readability',
  'anniversary',
  'profile_field_answers',
  'invite_code',
] as const;

/**
 * The checks use `instanceof`, so a guest restored from JSON as a plain object matches none of
 * them and takes the last path with its names unchanged. A new service needs its own class and its
 * own branch here.
 */
function profileFields(source: Source<UserProfile & ContactDetails>): Source<UserProfile> {
  // Only the first phone number is kept; an empty list gives undefined. Most of the rest comes
  // from the nested `user_profile`, which may be absent.
  if (source instanceof SessionMUser) {
    return {
      firstname: source.first_name,
      lastname: source.last_name,
      emailaddress: source.email,
      zip: source.zip,
      opted_in: source.opted_in,
      birthday: source.user_profile?.birthday,
      favorite_location_1: source.user_profile?.favorite_location_1,
      accepted_terms: source.user_profile?.accepted_terms,
      contactnumber: Array.isArray(source.phone_numbers) ? source.phone_numbers[0]?.phone_number : undefined,
    };
  }
  // Fields neither renamed here nor listed in `PUNCHH_FIELDS` stay behind, such as
  // `referral_code`.
  if (source instanceof PunchhUser) {
    return {
      firstname: source.first_name,
      lastname: source.last_name,
      emailaddress: source.email,
      zip: source.zip_code,
      birthday: source.birthday,
      contactnumber: source.phone,
      accepted_terms: source.terms_and_conditions,
      ...Object.fromEntries(PUNCHH_FIELDS.map((name) => [name, source[name]])),
    };
  }
  // The spread comes first, so `zipcode` decides `zip` even if the source has a `zip` too.
  if (source instanceof CognitoUser) return { ...source, zip: source.zipcode };
  // A filled `contactdetails` replaces `contactnumber`. Any other source passes through untouched,
  // null and undefined included.
  return source?.contactdetails ? { ...source, contactnumber: source.contactdetails } : source;
}
