import { SalesForceProfile } from '../../core/models/providers/sales-force-profile';
import type { User } from '../../core/models/guests/user';
import { UserProfile } from '../../core/models/guests/user-profile';
import { settingsStore } from '../../core/settings/settings-store';
import { birthdayToProfile } from '../profile/birthdays';

type Text = string | null;

interface ProfileValues {
  firstname?: Text;
  lastname?: Text;
  emailaddress?: Text;
  contactdetails?: Text;
  birthday?: Text;
  zip?: Text;
  optin?: boolean | null;
}

interface ContactValues {
  optin?: boolean | null;
  marketing_email_subscription?: boolean | null;
  marketing_pn_subscription?: boolean | null;
}

/** The forms of the settings page; those that a deployment has no use for, or that are still to come, are absent. */
export interface SettingsValues {
  profile: ProfileValues;
  contactOptions?: ContactValues;
  mfa?: { mfaDeliveryPreference?: Text; mfaOptIn?: boolean | null };
}

/** The whole profile as the forms have it. */
export function profileUpdate({ profile, contactOptions, mfa }: SettingsValues, user?: User | null): UserProfile {
  const { firstname, lastname, optin, birthday } = profile;
  return new UserProfile({
    firstname,
    lastname,
    emailaddress: profile.emailaddress || user?.emailaddress,
    opted_in: optin,
    contactnumber: profile.contactdetails?.replace(/\D/g, '') || null,
    ...(settingsStore.supportsAPIv5 && {
      // a form that isn't there yet says nothing about the guest's wishes
      ...(contactOptions && optIns(contactOptions)),
      zip: profile.zip ?? null,
      ...(birthday && { birthday: birthdayToProfile(birthday) }),
    }),
    ...mfa,
  });
}

/** What the guest allows us to send. */
export function optIns(contactOptions: ContactValues) {
  return {
    marketing_email_subscription: contactOptions.marketing_email_subscription ?? false,
    marketing_pn_subscription: contactOptions.marketing_pn_subscription ?? false,
  };
}

/** What one marketing service keeps of a profile. */
export function salesForceProfile({ profile, contactOptions }: SettingsValues): SalesForceProfile {
  const optin = contactOptions?.optin;
  const dob = profile.birthday ? birthdayToProfile(profile.birthday) : undefined;
  return new SalesForceProfile({ emailOptIn: optin, smsOptIn: optin, dob, zipcode: profile.zip });
}
