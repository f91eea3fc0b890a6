/*
 * Gives the guest one set of field names, whether the record comes from the loyalty service or
 * from the platform's profiles service. The constructor decides between the two by a setting and
 * by the presence of `firstName`. A platform profile is renamed field by field in fromProfile;
 * other sources keep their names, and withModels builds their nested balance and relations.
 */
import { settingsStore } from '../../settings/settings-store';
import type { AccountProfile } from '../guests/account-profile';
import { BaseModel, type Source, type SourceFields } from '../base-model';
import { withModels } from '../model-conversion';
import { PunchhBalance } from '../loyalty/punchh-balance';

export class PunchhUserRelation extends BaseModel {
  /**
   * Can be text or number, so a strict comparison between ids of different origin may fail though
   * they look alike.
   */
  id?: string | number;

  constructor(source?: Source<PunchhUserRelation>) {
    super();
    this.initialize(source);
  }
}

/**
 * Names two further fields that fromProfile reads beside those of the account.
 */
type PlatformProfile = AccountProfile & { userRelations?: PunchhUserRelation[]; invite_code?: string };

/** The guest as the loyalty service knows them. */
export class PunchhUser extends BaseModel {
  first_name?: string;
  last_name?: string;
  email?: string;
  /**
   * The same as `email` when the record comes from a platform profile.
   */
  communicable_email?: string;
  marketing_email_subscription?: boolean;
  marketing_pn_subscription?: boolean;
  zip_code?: string;
  birthday?: string;
  phone?: string;
  anniversary?: string;
  /**
   * Always true or false from a platform profile, where a missing answer counts as false;
   * otherwise it can be undefined.
   */
  terms_and_conditions?: boolean;
  profile_field_answers?: Record<string, string>;
  user_relations?: PunchhUserRelation[];
  user_as_qrcode?: string;
  referral_code?: string;
  referral_path?: string;
  invite_code?: string;
  /**
   * From a platform profile these are its location ids or, if those are empty, its external
   * references.
   */
  favourite_location_ids?: string;
  favourite_store_numbers?: string;
  balance?: PunchhBalance;
  /** The phone's push token, by its system. */
  apn_token?: string;
  gcm_token?: string;
  gcm_token_readability?: boolean;
  /** The profiles service's names stay on a record that came without a first name. */
  favouriteLocationExtrefs?: string;
  favouriteLocationIds?: string;

  constructor(source?: Source<PunchhUser & PlatformProfile>) {
    super();
    // An empty first name still marks a platform profile; only undefined sends the record down the
    // other path. The setting is read anew for each record, so it has to be loaded before users
    // are built.
    const fromPlatform = settingsStore.supportsAPIv5 && source?.firstName !== undefined; // it may be empty
    this.initialize(
      fromPlatform
        ? fromProfile(source!)
        : withModels<PunchhUser>(source, { balance: PunchhBalance, user_relations: PunchhUserRelation }),
    );
  }
}

/** The platform's profiles service has names of its own; the balance is read apart from the profile. */
function fromProfile(profile: SourceFields<PlatformProfile>): Source<PunchhUser> {
  // Only the fields listed here reach the model, so a new profile field needs a line here as well
  // as a declaration in PunchhUser.
  return {
    first_name: profile.firstName,
    last_name: profile.lastName,
    email: profile.email,
    communicable_email: profile.email,
    marketing_email_subscription: profile.emailOptIn,
    marketing_pn_subscription: profile.pushOptIn,
    zip_code: profile.zipCode,
    birthday: profile.birthday,
    phone: profile.phone,
    anniversary: profile.anniversary,
    terms_and_conditions: !!profile.termsAndConditions,
    profile_field_answers: profile.profileFieldAnswers,
    user_relations: profile.userRelations,
    user_as_qrcode: profile.qrCode,
    referral_code: profile.referralCode,
    referral_path: profile.referralPath,
    invite_code: profile.invite_code,
    favourite_location_ids: profile.favouriteLocationIds || profile.favouriteLocationExtrefs,
    favourite_store_numbers: profile.favouriteStoreNumbers,
  };
}
