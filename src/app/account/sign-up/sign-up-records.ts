/*
 * Turns the raw form values into the records that the account services take. Creation uses either
 * the Punchh record or an account profile derived from it, so both carry the same values. The
 * later update is built from the form again, without passwords or invite code but with the zip.
 * Consents and dates come from one helper, so creation and update cannot disagree on them.
 */
import { AccountProfile } from '../../core/models/guests/account-profile';
import { PunchhSignUp } from '../../core/models/providers/punchh-sign-up';
import { PunchhUser } from '../../core/models/providers/punchh-user';
import { UserProfile } from '../../core/models/guests/user-profile';
import { isoDay } from '../../core/util/time/typed-day';

/** What the sign-up form holds; see `SignUpFormBase.constructForm`. */
export interface SignUpValues {
  /**
   * Null is allowed because the name controls are typed so.
   */
  first_name: string | null;
  last_name: string | null;
  email: string;
  phone: string;
  password: string;
  password_confirmation: string;
  terms_and_conditions: boolean;
  birthday: string;
  favLocation: string;
  zip: string;
  email_promo: boolean;
  push_notifications: boolean;
  anniversary: string;
  send_compliance_sms: boolean;
  invite_code: string;
}

/**
 * Drops every non-digit; an empty or digitless text gives null, not "".
 */
export function digitsOf(phone: string): string | null {
  return phone.replace(/\D/g, '') || null;
}

export function signUpRecord(values: SignUpValues): PunchhSignUp {
  const { email, first_name, last_name, password, password_confirmation } = values;
  return new PunchhSignUp({
    user: {
      email,
      first_name,
      last_name,
      password,
      password_confirmation,
      phone: digitsOf(values.phone),
      invite_code: values.invite_code || null,
      ...wishes(values),
    },
  });
}

/** The same account for the platform's profiles service. */
export function accountRecord({ user }: PunchhSignUp): AccountProfile {
  const profile = new AccountProfile(new UserProfile(new PunchhUser(user)));
  // Set separately on the outer profile, beside the details that went through `PunchhUser` and
  // `UserProfile`.
  profile.password = user?.password;
  return profile;
}

/** What a new account is told of the form after it was created. */
export function updateRecord(values: SignUpValues): UserProfile {
  const phone = digitsOf(values.phone);
  const { first_name, last_name, email, zip } = values;
  return new UserProfile(new PunchhUser({ first_name, last_name, email, zip_code: zip, phone, ...wishes(values) }));
}

function wishes(values: SignUpValues) {
  // An unchosen store (empty text) becomes null; a chosen one is sent as a string.
  return {
    terms_and_conditions: values.terms_and_conditions,
    favourite_location_ids: values.favLocation ? String(values.favLocation) : null,
    marketing_email_subscription: values.email_promo,
    marketing_pn_subscription: values.push_notifications,
    anniversary: isoDay(values.anniversary),
    birthday: isoDay(values.birthday),
    send_compliance_sms: values.send_compliance_sms,
  };
}
