import type { ContactOptions } from '../../core/models/guests/contact-options';
import { UserProfile } from '../../core/models/guests/user-profile';

/** A profile as the loyalty service's proxy reads it; other records are taken to be in its form already. */
export function sessionMProfileBody(changes: unknown): unknown {
  if (!(changes instanceof UserProfile)) return changes;
  const { firstname, lastname, emailaddress, zip, birthday, contactnumber, accepted_terms, favorite_location_1 } =
    changes;
  const user_profile = {
    favorite_location_1,
    loyalty_opt_in: true,
    email_opt_in: changes.opted_in,
    ...(accepted_terms && { accepted_terms }),
  };
  const phone_numbers = [{ phone_number: contactnumber }];
  const user = { first_name: firstname, last_name: lastname, email: emailaddress, zip, dob: birthday, user_profile };
  return { user: { ...user, ...(contactnumber && { phone_numbers }) } };
}

/** The account service takes its flags as texts. */
export function cognitoProfileBody(changes: Partial<UserProfile & ContactOptions>): Record<string, unknown> {
  const flags = ['optin', 'emailreceipts', 'marketingsms', 'followups', 'upsell'] as const;
  return {
    first_name: changes.firstname,
    last_name: changes.lastname,
    phone_number: changes.contactnumber,
    birthdate: changes.birthday,
    emailaddress: changes.emailaddress,
    ...Object.fromEntries(flags.map((name) => [name, String(changes[name] ?? false)])),
  };
}
