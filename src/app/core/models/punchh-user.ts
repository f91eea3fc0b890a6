/*
 * Holds a loyalty guest's contact details, consents, referral data and balance under the loyalty
 * service's names. The constructor picks one of two readings: `fromProfile` renames a platform
 * profile, while other input keeps its names and has its balance and relations handled by
 * `withModels`. Both results end in `initialize`, which runs after the field set-up.
 */
import { settingsStore } from '../settings/settings-store';
import { BaseModel, type Source } from './base-model';
import { withModels } from './model-conversion';
import { PunchhBalance } from './punchh-balance';

export class PunchhUserRelation extends BaseModel {
  constructor(source?: Source<PunchhUserRelation>) {
    super();
    this.initialize(source);
  }
}

/** The guest as the loyalty service knows them. */
export class PunchhUser extends BaseModel {
  first_name?: string;
  last_name?: string;
  email?: string;
  communicable_email?: string;
  marketing_email_subscription?: boolean;
  marketing_pn_subscription?: boolean;
  zip_code?: string;
  birthday?: string;
  phone?: string;
  anniversary?: string;
  terms_and_conditions?: any;
  profile_field_answers?: any;
  user_relations?: PunchhUserRelation[];
  user_as_qrcode?: string;
  referral_code?: string;
  referral_path?: string;
  invite_code?: string;
  favourite_location_ids?: any;
  favourite_store_numbers?: any;
  balance?: PunchhBalance;

  constructor(source?: Source<PunchhUser>) {
    super();
    // The first name's spelling tells the shapes apart: `{ firstName: 'Ana' }` is renamed if the
    // setting is on, `{ first_name: 'Ana' }` is not. A missing or empty `firstName` also leads to
    // `withModels`.
    const fromPlatform = settingsStore.supportsAPIv5 && source?.['firstName'];
    this.initialize(
      fromPlatform
        ? fromProfile(source!)
        : withModels(source, { balance: PunchhBalance, user_relations: PunchhUserRelation }),
    );
  }
}

/** The platform's profiles service has names of its own; the balance is read apart from the profile. */
function fromProfile(profile: Record<string, any>): Source<PunchhUser> {
  // One email fills both address fields. Missing terms become false, whereas other missing values
  // stay undefined. The `||` takes the extrefs when the ids are missing, but an empty list of ids
  // is truthy and is kept.
  return {
    first_name: profile['firstName'],
    last_name: profile['lastName'],
    email: profile['email'],
    communicable_email: profile['email'],
    marketing_email_subscription: profile['emailOptIn'],
    marketing_pn_subscription: profile['pushOptIn'],
    zip_code: profile['zipCode'],
    birthday: profile['birthday'],
    phone: profile['phone'],
    anniversary: profile['anniversary'],
    terms_and_conditions: !!profile['termsAndConditions'],
    profile_field_answers: profile['profileFieldAnswers'],
    user_relations: profile['userRelations'],
    user_as_qrcode: profile['qrCode'],
    referral_code: profile['referralCode'],
    referral_path: profile['referralPath'],
    invite_code: profile['invite_code'],
    favourite_location_ids: profile['favouriteLocationIds'] || profile['favouriteLocationExtrefs'],
    favourite_store_numbers: profile['favouriteStoreNumbers'],
  };
}
