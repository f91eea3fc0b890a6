import { settingsStore } from '../../settings/settings-store';
import { AccountProfile } from './account-profile';
import { AuthToken } from './auth-token';
import type { Source } from '../base-model';
import { LoyaltyProviderType } from '../enumerations';
import { copyOf } from '../model-conversion';
import type { ProviderProfile } from '../providers/provider-profile';
import type { SalesForceProfile } from '../providers/sales-force-profile';

type ServiceKey = Lowercase<LoyaltyProviderType> | 'olo';

/** One profile, or one for each service. */
type Profiles = Partial<User> & Partial<Record<ServiceKey, Partial<User>>>;

interface UserSource extends User {
  profile?: Profiles & { commerceProviderId?: string };
  profiles?: Profiles;
  providertoken?: string;
}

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
  deliveryaddresses?: unknown;
  access_token?: string;
  refresh_token?: string;
  quorva?: SalesForceProfile;
  dashboardseen = false;
  created_at = 0;
  expires_in = 0;
  biometricConsent: Record<string, unknown> = {};
  /** What the account service and the loyalty service know of the guest; the facade attaches both after sign-in. */
  idpProfile?: ProviderProfile | null;
  loyaltyProfile?: ProviderProfile | null;
  /** The loyalty service's answer, where the sign-in brought it along. */
  loyalty?: ProviderProfile;
  /** Which service has signed the guest in: one of `SsoProviderType`. */
  idp_source?: string;
  /** The account service's own tokens. */
  cognito?: object;

  constructor(source?: Source<UserSource>) {
    super();
    if (!source) return;
    const copy = copyOf<UserSource>(source);
    if (copy.authToken) copy.authToken = new AuthToken(copy.authToken);
    if (settingsStore.ssoProvider === 'COGNITO' && copy.providertoken) copy.access_token = copy.providertoken;
    const fields = settingsStore.supportsAPIv5 ? profileFields(copy) : copy;
    fields.biometricConsent = consentRecord(fields.biometricConsent ?? copy.biometricConsent);
    this.initialize(fields);
  }
}

/** The profiles service answers one profile for each service that knows the guest; the loyalty service's one leads. */
function profileFields(source: Partial<UserSource>): Partial<User> {
  const container = source.profile || source.profiles;
  const profile: Partial<User> = container ? container[loyaltyKey()] || container.olo || container : source;
  return {
    userguid: source.profiles?.olo?.userId || source.profile?.commerceProviderId || source.userId,
    authToken: source.authToken,
    access_token: source.access_token,
    firstname: profile.firstName,
    lastname: profile.lastName,
    emailaddress: profile.email,
    loyaltyId: profile.loyaltyId,
    ...profile,
  };
}

function loyaltyKey(): ServiceKey {
  const provider = settingsStore.loyaltyProvider ?? '';
  return provider in LoyaltyProviderType ? (provider.toLowerCase() as ServiceKey) : 'olo';
}

function consentRecord(consent: unknown): Record<string, unknown> {
  if (typeof consent !== 'string') return (consent as Record<string, unknown>) ?? {};
  try {
    return JSON.parse(consent) ?? {};
  } catch {
    return {}; // an unreadable consent is no consent
  }
}
