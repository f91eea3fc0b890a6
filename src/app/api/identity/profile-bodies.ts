import { AccountProfile } from '../../core/models/guests/account-profile';
import type { SocialCredentials } from '../../core/models/guests/credentials';
import type { PushTokens } from '../../core/models/guests/push-tokens';
import { UserProfile } from '../../core/models/guests/user-profile';
import { settingsStore } from '../../core/settings/settings-store';
import { textAt } from '../../core/util/outside-data';

type Fields = Record<string, unknown>;

/** A record may hold push tokens itself, or as a member. */
type TokenHolder = PushTokens & { pushTokens?: PushTokens };

/** What the profiles service is told about the device and the bag, beside the guest's own data. */
export interface ProfileContext {
  pushTokens?: PushTokens | null;
  bundleIdentifier?: string;
  basketId?: string;
}

/** The device's push tokens as the profiles service wants them; the web site has none. A record's own tokens lead. */
export function pushTokenFields(record: TokenHolder | null, { pushTokens, bundleIdentifier }: ProfileContext): Fields {
  if (!settingsStore.isMobileApp) return {};
  const own = record ?? {};
  const held = own.pushTokens ?? pushTokens ?? {};
  const tokenOf = (name: keyof PushTokens) => [own, held, pushTokens ?? {}].find((source) => name in source)?.[name];
  const apnToken = tokenOf('apnToken');
  const gcmToken = tokenOf('gcmToken');
  if (settingsStore.loyaltyProvider !== 'PAYTRONIX') {
    const gcmTokenReadability = own.gcmTokenReadability ?? held.gcmTokenReadability ?? pushTokens?.gcmTokenReadability;
    return { apnToken, gcmToken, gcmTokenReadability };
  }
  const accountCode = apnToken || gcmToken || held.fcmToken;
  const appIdentifier = held.appIdentifier || bundleIdentifier;
  return accountCode ? { externalAccounts: [{ accountCode, appIdentifier, integration: '' }] } : {};
}

/** The profiles service takes an empty field for a wish to empty it: only those that the settings allow are sent. */
export function withoutEmptyFields(body: unknown): unknown {
  if (typeof body !== 'object' || !body) return body;
  const nullable = ['apnToken', 'gcmToken', ...(settingsStore.apiV5NullableProfileFields ?? [])];
  // the loyalty service keeps the favourite store itself and refuses this field
  const refused = settingsStore.punchh || settingsStore.par ? ['favouriteLocationIds'] : [];
  const isSent = ([name, value]: [string, unknown]) =>
    !refused.includes(name) && ((value !== null && value !== '') || nullable.includes(name));
  return Object.fromEntries(Object.entries(body).filter(isSent));
}

export function newAccountBody(signUp: object, context: ProfileContext): unknown {
  const profile =
    signUp instanceof AccountProfile
      ? signUp
      : new AccountProfile(signUp instanceof UserProfile ? signUp : new UserProfile(signUp));
  const body: Fields = { ...profile, ...pushTokenFields(profile, context), basketId: context.basketId };
  delete body['pushTokens'];
  delete body['externalAccounts'];
  return withoutEmptyFields(body);
}

export function profileChangeBody(changes: object, context: ProfileContext): unknown {
  const profile = changes instanceof UserProfile ? new AccountProfile(changes) : changes;
  const body: Fields = { ...profile, ...pushTokenFields(profile, context) };
  delete body['pushTokens'];
  delete body['pushAccount'];
  return withoutEmptyFields(body);
}

/** Sign-in with another service's token; Apple's records carry theirs in a `user` member. */
export function socialBody(
  login: SocialCredentials,
  phone: string | null | undefined,
  context: ProfileContext,
): unknown {
  const user = login.user ?? {};
  const provider = user.external_source_id ? user.external_source || 'apple' : login.provider;
  return withoutEmptyFields({
    provider: provider?.toLowerCase(),
    providerToken: login.providertoken || user.authorization_code,
    providerUserId: login.provideruserid || user.external_source_id,
    phone: login.phone || login.contactnumber || phone,
    basketId: context.basketId,
    firstName: login.firstname || login.firstName || user.first_name,
    lastName: login.lastname || login.lastName || user.last_name,
    email: login.email || login.emailaddress || login.emailAddress,
    emailOptIn: login.emailOptIn,
    signupChannel: login.signupChannel,
    redirectUri: login.redirectUri || login.redirect_uri || redirectOf(login.state),
    ...pushTokenFields(null, context),
  });
}

function redirectOf(state: unknown): string | undefined {
  try {
    return textAt(JSON.parse(String(state)), 'redirect_uri');
  } catch {
    return undefined; // the state may be any text of the provider's own
  }
}
