import { settingsStore } from '../settings/settings-store';
import { AccountProfile } from './account-profile';
import { AuthToken } from './auth-token';
import type { Source } from './base-model';
import { LoyaltyProviderType } from './enumerations';

/** The signed-in guest. */
export class User extends AccountProfile {
  /** Token of the ordering service's own accounts; with API v5 null, and the session's bearer counts. */
  authtoken?: string | null;
  userguid?: string;
  userId?: string;
  /** The guest's id at the loyalty service. */
  loyaltyId?: string;
  firstname?: string;
  lastname?: string;
  emailaddress?: string;
  contactdetails?: string;
  deliveryaddresses?: any;
  access_token?: string;
  refresh_token?: string;
  quorva?: any;
  dashboardseen = false;
  created_at = 0;
  expires_in = 0;
  biometricConsent: Record<string, any> = {};
  /** What the account service and the loyalty service know of the guest; the facade attaches both after sign-in. */
  idpProfile?: any;
  loyaltyProfile?: any;

  constructor(source?: Source<User>) {
    super();
    if (!source) return;
    const copy: Record<string, any> = { ...source };
    if (copy['authToken']) copy['authToken'] = new AuthToken(copy['authToken']);
    if (settingsStore.ssoProvider === 'COGNITO' && copy['providertoken']) copy['access_token'] = copy['providertoken'];
    const fields = settingsStore.supportsAPIv5 ? profileFields(copy) : copy;
    fields['biometricConsent'] = consentRecord(fields['biometricConsent'] ?? copy['biometricConsent']);
    this.initialize(fields);
  }
}

/** The profiles service answers one profile for each service that knows the guest; the loyalty service's one leads. */
function profileFields(source: Record<string, any>): Record<string, any> {
  const container = source['profile'] || source['profiles'];
  const profile: Record<string, any> = container ? container[loyaltyKey()] || container['olo'] || container : source;
  return {
    userguid: source['profiles']?.olo?.userId || source['profile']?.commerceProviderId || source['userId'],
    authToken: source['authToken'],
    access_token: source['access_token'],
    firstname: profile['firstName'],
    lastname: profile['lastName'],
    emailaddress: profile['email'],
    loyaltyId: profile['loyaltyId'],
    ...profile,
  };
}

function loyaltyKey(): string {
  const provider = settingsStore.loyaltyProvider ?? '';
  return provider in LoyaltyProviderType ? provider.toLowerCase() : '';
}

function consentRecord(consent: unknown): Record<string, any> {
  if (typeof consent !== 'string') return (consent as Record<string, any>) ?? {};
  try {
    return JSON.parse(consent) ?? {};
  } catch {
    return {}; // an unreadable consent is no consent
  }
}
