/*
 * Holds a loyalty guest's account, profile and tiers, filled from one of two shapes. A record in
 * the loyalty service's own names goes through `withModels`, which is given the class for each
 * nested key; a platform profile goes through `fromProfile`, which renames it field by field. Each
 * class calls `initialize` in its own constructor because field defaults are assigned when
 * `super()` returns and would overwrite values set earlier.
 */
import { settingsStore } from '../../settings/settings-store';
import { BaseModel, type Source, type SourceFields } from '../base-model';
import { withModels } from '../model-conversion';
import type { User } from '../guests/user';

/** `smsOptin` is spelt so for this service. */
type PlatformProfile = User & { smsOptin?: boolean; favoriteLocation1?: string };

/** The guest as the loyalty service knows them, with the levels reached. */
export class SessionMUser extends BaseModel {
  account_status?: string;
  created_at?: string;
  email?: string;
  first_name?: string;
  id?: string;
  last_name?: string;
  profile_photo_url?: string;
  referrer_code?: string;
  registered_at?: string;
  tier_ends_value?: unknown;
  tier?: string;
  next_tier_points?: number;
  updated_at?: string;
  zip?: string;
  password?: string;
  dob?: string;
  /**
   * A list of records, or plain text when `fromProfile` has copied the profile's `phone`; check
   * the type before reading.
   */
  phone_numbers?: { phone_number?: string }[] | string;
  external_id?: string;
  activated = false;
  opted_in = false;
  suspended = false;
  test_account = false;
  available_points = 0;
  test_points = 0;
  unclaimed_achievement_count = 0;
  user_profile: SessionMUserProfile = new SessionMUserProfile();
  tier_levels?: TierLevel[];
  tier_details?: TierDetails;

  constructor(source?: Source<SessionMUser & PlatformProfile>) {
    super();
    const models = { tier_levels: TierLevel, tier_details: TierDetails, user_profile: SessionMUserProfile };
    // An instance of this class already has the names used here, so copying one must bypass
    // `fromProfile`, which would look for `firstName` and the like and lose the values.
    const fromPlatform = settingsStore.supportsAPIv5 && source && !(source instanceof SessionMUser);
    this.initialize(fromPlatform ? fromProfile(source) : withModels<SessionMUser>(source, models));
  }
}

export class SessionMUserProfile extends BaseModel {
  loyalty_opt_in = true;
  sms_opt_in?: boolean;
  email_opt_in?: boolean;
  birthday?: string;
  phone_number?: string;
  favorite_location_1?: string;
  /** Wins over `favorite_location_1`. */
  favorite_location_restaurant?: string;
  accepted_terms?: boolean | string;

  constructor(source?: Source<SessionMUserProfile>) {
    super();
    const restaurant = source?.favorite_location_restaurant;
    // The spread leaves the caller's object as it was. With '12' in `favorite_location_1` and '34'
    // in `favorite_location_restaurant`, both names are passed on as '34'; an empty restaurant
    // changes nothing.
    this.initialize(restaurant ? { ...source, favorite_location_1: restaurant } : source);
  }
}

/** The platform's profiles service has names of its own. */
function fromProfile(profile: SourceFields<PlatformProfile>): Source<SessionMUser> {
  // Tiers, points and account flags are not mapped, so `available_points`, for one, stays 0.
  // Birthday and phone are written twice, at the top level and in `user_profile`.
  return {
    dob: profile.birthday,
    email: profile.email,
    first_name: profile.firstName,
    last_name: profile.lastName,
    phone_numbers: profile.phone,
    id: profile.loyaltyId,
    user_profile: new SessionMUserProfile({
      sms_opt_in: profile.smsOptin,
      birthday: profile.birthday,
      phone_number: profile.phone,
      favorite_location_1: profile.favoriteLocation1,
      favorite_location_restaurant: profile.favoriteLocation1,
      accepted_terms: profile.termsAndConditions,
      email_opt_in: profile.emailOptIn,
      loyalty_opt_in: true,
    }),
  };
}

export class TierOverview extends BaseModel {
  constructor(source?: Source<TierOverview>) {
    super();
    this.initialize(source);
  }
}

export class TierLevel extends BaseModel {
  tier_overview?: TierOverview;
  next_tier_overview?: TierOverview;

  constructor(source?: Source<TierLevel>) {
    super();
    this.initialize(withModels(source, { tier_overview: TierOverview, next_tier_overview: TierOverview }));
  }
}

export class PointBalanceDetail extends BaseModel {
  constructor(source?: Source<PointBalanceDetail>) {
    super();
    this.initialize(source);
  }
}

export class PointBalanceSummary extends BaseModel {
  constructor(source?: Source<PointBalanceSummary>) {
    super();
    this.initialize(source);
  }
}

export class PointAccountBalances extends BaseModel {
  details?: PointBalanceDetail[];
  summary?: PointBalanceSummary;

  constructor(source?: Source<PointAccountBalances>) {
    super();
    // The map names one class per key, whether the field holds a list, as `details` does, or a
    // single object, as `summary` does.
    this.initialize(withModels(source, { details: PointBalanceDetail, summary: PointBalanceSummary }));
  }
}

export class TierDetails extends BaseModel {
  point_account_balances?: PointAccountBalances;
  tier_levels?: TierLevel[];

  constructor(source?: Source<TierDetails>) {
    super();
    this.initialize(withModels(source, { point_account_balances: PointAccountBalances, tier_levels: TierLevel }));
  }
}
