/*
 * Checks how token and profile records are built from service answers and whether they survive a
 * reload. The settings decide which path the constructors take, so they are set before each test
 * and removed after it. The token tests need the cipher, which is loaded once at the start.
 */
import { settingsStore } from '../../settings/settings-store';
import { loadCipher } from '../../util/session-cipher';
import { AccountProfile } from './account-profile';
import { OAuthToken } from './oauth-token';
import { PunchhUser } from '../providers/punchh-user';
import { SessionMUser } from '../providers/session-m-user';
import { User } from './user';
import { UserProfile } from './user-profile';

/**
 * Imitates a reload: the JSON round trip loses classes and undefined fields.
 */
const copyOf = <T>(record: T): any => JSON.parse(JSON.stringify(record));

beforeAll(loadCipher);
// `void` drops the store that `Object.assign` returns, so the hook itself returns nothing.
beforeEach(
  () => void Object.assign(settingsStore, { supportsAPIv5: true, loyaltyProvider: 'PUNCHH', ssoProvider: 'QUORVA' }),
);
// Also clears what a test changed itself, such as `supportsAPIv5` set to false.
afterEach(() => {
  for (const name of ['supportsAPIv5', 'loyaltyProvider', 'ssoProvider'] as const) delete settingsStore[name];
});

describe('session token', () => {
  it('holds the refresh token enciphered, in the answer too, and opens it again after a reload', () => {
    const answer = { authToken: 'aB3-xY', authExpiresAt: 1_700_000_000_000, refreshToken: 'secret-refresh' };
    const token = new OAuthToken(answer);
    // `authToken` and `authExpiresAt` are translated into the shorter names. `expires_at` stays at
    // its default of 0, because with API v5 the provider's fields are deleted.
    expect(token).toMatchObject({ token: 'aB3-xY', expiresAt: 1_700_000_000_000, expires_at: 0 });
    expect(JSON.stringify([token, answer])).not.toContain('secret-refresh');
    // `ready` survives the copy, so the refresh token is not enciphered a second time.
    expect(new OAuthToken(copyOf(token)).getRefreshToken()).toBe('secret-refresh');
    // The first construction wrote the enciphered token and `ready` back into `answer`, so it can
    // serve as a source again.
    expect(new OAuthToken(answer).getRefreshToken()).toBe('secret-refresh');

    // The phrase comes from the letters of the session token: 'aB3-xY' gives 'aBxY'. Another token
    // gives another phrase, which does not open the refresh token.
    token.token = 'another';
    expect(token.getRefreshToken()).toBeNull();
    expect(new OAuthToken({ token: 'only' }).getRefreshToken()).toBeNull();
  });

  it('works out when a provider token ends', () => {
    settingsStore.supportsAPIv5 = false;
    // The clock is in milliseconds and the token's times are in seconds: 5,000,900 rounds down to
    // 5000, and 60 more make 5060 below.
    vi.useFakeTimers({ now: 5_000_900 });
    // With both a creation time and a duration the clock is not used: 100 + 60 = 160.
    expect(new OAuthToken({ token: 't', created_at: 100, expires_in: 60 })).toMatchObject({
      access_token: 't',
      expires_at: 160,
    });
    expect(new OAuthToken({ expires_in: 60 }).expires_at).toBe(5060);
    // Without `created_at`, a given end wins over the duration.
    expect(new OAuthToken({ expires_in: 60, expires_at: 70 }).expires_at).toBe(70);
    vi.useRealTimers();
  });
});

describe('User', () => {
  const profile = {
    userId: 'p-1',
    loyaltyId: 'L1',
    firstName: 'Ada',
    lastName: 'Byron',
    email: 'ada@example.test',
    phone: '5551234567',
  };
  // A function, so that each call gives a new token record; building an `AuthToken` writes into
  // its source.
  const answer = () => ({
    authToken: { authToken: 'aB', refreshToken: 'secret' },
    profiles: { olo: { userId: 'o-1', firstName: 'A.' }, punchh: profile },
  });

  it('takes the loyalty profile, and is the same after a reload', () => {
    const user = new User(answer());
    // Names come from the `punchh` profile, which the loyalty setting selects, but `userguid`
    // comes from the `olo` one.
    expect(user).toMatchObject({
      userguid: 'o-1',
      userId: 'p-1',
      loyaltyId: 'L1',
      firstname: 'Ada',
      emailaddress: 'ada@example.test',
      dashboardseen: false,
    });
    expect(user).not.toHaveProperty('profiles');
    expect(JSON.stringify(user)).not.toContain('secret');
    // A stored user has no `profiles`, so its own fields serve as the profile. `userguid` is first
    // derived as 'p-1' from `userId`, then the spread puts the stored 'o-1' back.
    const restored = new User(copyOf(user));
    expect(restored).toEqual(user);
    expect(restored.authToken!.getRefreshToken()).toBe('secret');
  });

  // The first three rows follow the fallbacks: the `olo` profile where `punchh` is missing, the
  // container itself, then the source's own fields.
  it.each([
    [
      'the ordering service without a loyalty profile',
      { profiles: { olo: { userId: 'o-1', firstName: 'Olo' } } },
      { firstname: 'Olo', userguid: 'o-1' },
    ],
    [
      'a single profile',
      { profile: { commerceProviderId: 'c-1', firstName: 'Solo' } },
      { firstname: 'Solo', userguid: 'c-1' },
    ],
    [
      'bare fields',
      { userId: 'u-1', firstName: 'Bare', biometricConsent: '{"asked":true}' },
      { firstname: 'Bare', userguid: 'u-1', biometricConsent: { asked: true } },
    ],
    ['a consent that cannot be read', { biometricConsent: '{' }, { biometricConsent: {} }],
  ])('reads %s', (_, source, expected) => expect(new User(source)).toMatchObject(expected));
});

describe('profiles', () => {
  // The phone number shows the whole way: `phone`, then `contactnumber`, then `phone` again.
  it('turn from the loyalty services into the older form and from there into the platform form', () => {
    const guest = new PunchhUser({
      first_name: 'Ada',
      phone: '555',
      zip_code: '02110',
      marketing_pn_subscription: true,
      referral_code: 'R',
    });
    const older = new UserProfile(guest);
    expect(older).toMatchObject({ firstname: 'Ada', contactnumber: '555', zip: '02110' });
    expect(older).not.toHaveProperty('referral_code');
    expect(new AccountProfile(older)).toMatchObject({
      firstName: 'Ada',
      phone: '555',
      zipCode: '02110',
      pushOptIn: true,
    });

    settingsStore.supportsAPIv5 = false;
    // An empty list of phone numbers must not throw.
    expect(new UserProfile(new SessionMUser({ first_name: 'Bo', phone_numbers: [] }))).toMatchObject({
      firstname: 'Bo',
      contactnumber: undefined,
    });
  });

  it('give the platform names to a loyalty guest', () => {
    // The empty first name must be kept as given, and 1 must become true. Spreading `other` avoids
    // the compiler's check for unknown fields.
    const guest = new PunchhUser({
      firstName: '',
      lastName: 'Ada',
      qrCode: 'Q',
      favouriteLocationExtrefs: '12',
      termsAndConditions: 1,
      ...{ other: 'x' },
    });
    expect(guest).toMatchObject({
      first_name: '',
      last_name: 'Ada',
      user_as_qrcode: 'Q',
      favourite_location_ids: '12',
      terms_and_conditions: true,
    });
    expect(guest).not.toHaveProperty('other');
    // With the service's own names as the source, an unknown field is kept; with platform names,
    // as above, it is dropped.
    expect(new PunchhUser({ first_name: 'Ada', ...{ other: 'x' } })).toHaveProperty('other', 'x');
  });
});
