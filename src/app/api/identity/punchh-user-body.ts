import type { UserProfile } from '../../core/models/guests/user-profile';

/** A profile change as the loyalty service's proxy reads it. */
export function punchhUserBody(changes: Partial<UserProfile>): Record<string, unknown> {
  const optional = ['birthday', 'favourite_location_ids', 'anniversary', 'profile_field_answers'] as const;
  return {
    first_name: changes.firstname,
    last_name: changes.lastname,
    email: changes.emailaddress,
    phone: changes.contactnumber,
    marketing_email_subscription: changes.marketing_email_subscription,
    marketing_pn_subscription: changes.marketing_pn_subscription,
    terms_and_conditions: changes.accepted_terms,
    apn_token: changes.apn_token,
    gcm_token: changes.gcm_token,
    ...Object.fromEntries(optional.filter((name) => changes[name]).map((name) => [name, changes[name]])),
  };
}

export function punchhPasswordBody(change: { currentpassword?: string; newpassword?: string }) {
  const { currentpassword, newpassword } = change;
  return { user: { current_password: currentpassword, password: newpassword, password_confirmation: newpassword } };
}
