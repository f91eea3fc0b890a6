import { AccountProfile } from '../../core/models/guests/account-profile';
import { PushTokens } from '../../core/models/guests/push-tokens';
import { UserProfile } from '../../core/models/guests/user-profile';
import { settingsStore } from '../../core/settings/settings-store';
import { newAccountBody, profileChangeBody, socialBody } from './profile-bodies';

const context = {
  basketId: 'b-1',
  pushTokens: new PushTokens({ apnToken: 'apn', gcmTokenReadability: true }),
  bundleIdentifier: 'app.id',
};

beforeEach(() =>
  Object.assign(settingsStore, {
    isMobileApp: false,
    punchh: true,
    loyaltyProvider: 'PUNCHH',
    apiV5NullableProfileFields: ['birthday'],
  }),
);

it('sends of a profile what the service takes', () => {
  const profile = new AccountProfile({
    firstName: 'Ida',
    phone: '',
    birthday: null,
    favouriteLocationIds: '7',
    password: 'secret',
  });
  expect(newAccountBody(profile, context)).toEqual({
    firstName: 'Ida',
    birthday: null,
    password: 'secret',
    basketId: 'b-1',
  });
  expect(profileChangeBody(new UserProfile({ firstname: 'Ida', contactnumber: '6145550150' }), context)).toEqual({
    firstName: 'Ida',
    phone: '6145550150',
  });
});

it.each([
  ['PUNCHH', { apnToken: 'apn', gcmTokenReadability: true }],
  ['PAYTRONIX', { externalAccounts: [{ accountCode: 'apn', appIdentifier: 'app.id', integration: '' }] }],
])('adds the push tokens of the phone app for %s', (loyaltyProvider, tokens) => {
  Object.assign(settingsStore, { isMobileApp: true, loyaltyProvider });
  const body = JSON.parse(JSON.stringify(profileChangeBody(new AccountProfile({ firstName: 'Ida' }), context)));
  expect(body).toEqual({ firstName: 'Ida', ...tokens });
});

it('reads the sign-in records of Apple and of other services', () => {
  const user = { first_name: 'Ida', last_name: null, external_source_id: 'id-token', authorization_code: 'code' };
  const state = '{"platform":"web","redirect_uri":"https://example.test/apple/signin"}';
  const sent = (login: object, phone?: string) => JSON.parse(JSON.stringify(socialBody(login, phone, context)));
  expect(sent({ user, state }, '6145550150')).toEqual({
    provider: 'apple',
    providerToken: 'code',
    providerUserId: 'id-token',
    phone: '6145550150',
    basketId: 'b-1',
    firstName: 'Ida',
    redirectUri: 'https://example.test/apple/signin',
  });
  expect(sent({ provider: 'FACEBOOK', providertoken: 't', provideruserid: '9', state: 'any text' })).toEqual({
    provider: 'facebook',
    providerToken: 't',
    providerUserId: '9',
    basketId: 'b-1',
  });
});
