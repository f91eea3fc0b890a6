import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { QuorvaSSOProvider } from '../../core/contracts/tokens';
import { AppleSignIn } from '../../core/models/providers/apple-sign-in';
import { CognitoLogin } from '../../core/models/providers/cognito-login';
import { CognitoPendingUser } from '../../core/models/providers/cognito-pending-user';
import { CognitoSignUp } from '../../core/models/providers/cognito-sign-up';
import { PunchhLogin } from '../../core/models/providers/punchh-login';
import { PunchhRedeemable } from '../../core/models/loyalty/punchh-redeemable';
import { PunchhCatalogRedeemable } from '../../core/models/loyalty/punchh-catalog-redeemable';
import { SessionMError } from '../../core/models/providers/session-m-error';
import { SessionMLogin } from '../../core/models/providers/session-m-login';
import { User } from '../../core/models/guests/user';
import { UserProfile } from '../../core/models/guests/user-profile';
import { type Settings, settingsStore } from '../../core/settings/settings-store';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { PunchhModule } from '../../loyalty/punchh/punchh-module';
import { AuthProviderApiService } from './auth-provider-api-service';
import { PunchhIDPService } from './punchh-idp-service';

const API = 'https://example.test/api';
const DANA = { first_name: 'Dana', phone: '5552345678' };
const TOKENS = { token: 'loyal', refresh_token: 'again', access_token: 'loyal' };

let http: HttpTestingController;

beforeEach(() => {
  localStorage.clear();
  for (const key of Object.keys(settingsStore)) delete settingsStore[key as keyof Settings];
  Object.assign(settingsStore, {
    apiBaseUrl: API,
    oauthProvider: 'punchh',
    punchhRedirectUri: 'https://example.test/back',
  });
  TestBed.configureTestingModule({
    imports: [PunchhModule.forRoot()],
    providers: [provideHttpClient(), provideHttpClientTesting(), provideAppStore(), AuthProviderApiService],
  });
  http = TestBed.inject(HttpTestingController);
});

/** Answers one request after the other and gives what was sent: address with query, and body. */
async function exchange(answers: [path: string, body: object][]): Promise<[string, unknown][]> {
  const sent: [string, unknown][] = [];
  for (const [path, body] of answers) {
    const { request, flush } = await vi.waitFor(() => {
      const found = http.expectOne((candidate) => candidate.url === API + path);
      return { request: found.request, flush: () => found.flush(body) };
    });
    sent.push([request.urlWithParams.slice(API.length), request.body]);
    flush();
  }
  return sent;
}

const CLASSIC: [string, object][] = [
  ['/users/getorcreate', { authtoken: 'T' }],
  ['/users/T', { authtoken: 'T', emailaddress: 'dana@example.com' }],
];
const LINK = { provider: 'punchh', providertoken: 'loyal', contactnumber: DANA.phone };

describe('PunchhIDPService', () => {
  it('signs in at the loyalty service, then to the classic account behind it', async () => {
    const login = TestBed.inject(QuorvaSSOProvider).login(new PunchhLogin({ code: 'c1' }), 'not a robot');
    const sent = await exchange([['/punchhv2/login', { access_token: TOKENS, user: DANA }], ...CLASSIC]);
    expect(sent[0][0]).toBe(
      '/punchhv2/login?redirect_uri=https://example.test/back&code=c1&challenge_response=not%20a%20robot',
    );
    expect(sent[1][1]).toMatchObject(LINK);
    expect(await login).toMatchObject({
      authtoken: 'T',
      access_token: 'loyal',
      refresh_token: 'again',
      loyaltyProfile: DANA,
    });
    expect(TestBed.inject(AppStateSelectors).snapshot.punchhUser).toMatchObject(DANA);
  });

  it('connects Apple through the loyalty service and other services directly', async () => {
    const service = TestBed.inject(PunchhIDPService);
    const apple = service.getOrCreateFromSocial(new AppleSignIn({ user: { first_name: 'Dana' } }));
    const sent = await exchange([['/apple/signin', { access_token: TOKENS, user: DANA }], ...CLASSIC]);
    expect(sent[1][1]).toMatchObject(LINK);
    expect(await apple).toMatchObject({ access_token: 'loyal', idpProfile: DANA });
    const held = () => TestBed.inject(AppStateSelectors).snapshot.authenticationOauth;
    const token = held();
    expect(token?.access_token).toBe('loyal');

    const google = service.getOrCreateFromSocial({ provider: 'google', providertoken: 'g' });
    await exchange(CLASSIC);
    expect((await google).access_token).toBeUndefined();
    expect(held()).toBe(token);
  });

  it('leaves out what was not filled in, but never the fixed fields', async () => {
    void TestBed.inject(PunchhIDPService).updateUser({
      firstname: '',
      birthday: '',
      sms_subscription: false,
      anniversary: '2020-01-01',
    });
    const [[, body]] = await exchange([['/punchhv2/update', { user: DANA }]]);
    const { user } = body as { user: object };
    expect(user).toMatchObject({ first_name: '', anniversary: '2020-01-01' });
    expect(Object.keys(user)).not.toEqual(expect.arrayContaining(['birthday']));
    expect(user).not.toHaveProperty('sms_subscription');
  });
});

describe('AuthProviderApiService', () => {
  it('sends each sign-in to the service it is for', async () => {
    const service = TestBed.inject(AuthProviderApiService);
    void service.authenticate(new SessionMLogin({ email: 'a', password: 'b' }));
    void service.authenticate({ email: 'plain' }, 'human');
    const sent = await exchange([
      ['/sessionm/oauth/authorization', {}],
      ['/users/authenticate', { user: {} }],
    ]);
    expect(sent.map(([address]) => address)).toEqual([
      `/sessionm/oauth/authorization?email=YQ%3D%3D&password=Yg%3D%3D`.replaceAll('%3D', '='),
      '/users/authenticate?challenge_response=human',
    ]);
  });

  it.each([
    ['SESSIONM', '/sessionm/passwordreset'],
    ['PUNCHH', '/punchhv2/password'],
    ['PAR', '/parv2/password'],
    ['COGNITO', '/cognito/forgotPassword'],
    ['QUORVA', '/users/forgotpassword'],
  ])('asks %s for a new password at %s', async (ssoProvider, path) => {
    Object.assign(settingsStore, { ssoProvider });
    void TestBed.inject(AuthProviderApiService).forgotPassword('dana@example.com');
    const [[, body]] = await exchange([[path, {}]]);
    expect(JSON.stringify(body)).toContain('dana@example.com');
  });

  it('follows a Cognito sign-in from its code to the classic account', async () => {
    const user = TestBed.inject(AuthProviderApiService).authenticate(new CognitoLogin({ email: 'a', password: 'b' }));
    const sent = await exchange([
      ['/cognito/login?challenge_response=', { code: 'c1' }],
      ['/cognito/authorization', { authtoken: 'T', providertoken: 'P' }],
      ['/users/T', { authtoken: 'T' }],
    ]);
    expect(sent[1][0]).toBe('/cognito/authorization?code=c1');
    expect(await user).toMatchObject({ authtoken: 'T', access_token: 'P' });
  });

  it('knows a Cognito sign-up that waits for its confirmation, and sends flags there as texts', async () => {
    Object.assign(settingsStore, { ssoProvider: 'COGNITO' });
    const service = TestBed.inject(AuthProviderApiService);
    const created = service.createUser(new CognitoSignUp(), 'human');
    await exchange([['/cognito/create?challenge_response=human', { confirmationCodeDestination: 'd***@example.com' }]]);
    expect(await created).toBeInstanceOf(CognitoPendingUser);

    void service.updateUser(new User(), true, { firstname: 'Dana', optin: true });
    const [[, body]] = await exchange([['/cognito/updateUser', {}]]);
    expect(body).toMatchObject({ first_name: 'Dana', optin: 'true', marketingsms: 'false' });
  });

  it('takes a refusal of SessionM for a failure, though it comes with status 200', async () => {
    Object.assign(settingsStore, { ssoProvider: 'SESSIONM', apiClientId: 'brand' });
    const changes = new UserProfile({ firstname: 'Dana', contactnumber: DANA.phone });
    const outcome = TestBed.inject(AuthProviderApiService)
      .updateUser(new User(), true, changes)
      .catch((failure: unknown) => failure);
    const [[, body]] = await exchange([['/brand/update_user', { status: 'error', errors: { message: 'Taken' } }]]);
    expect(body).toMatchObject({ user: { first_name: 'Dana', phone_numbers: [{ phone_number: DANA.phone }] } });
    expect(await outcome).toBeInstanceOf(SessionMError);
    expect(await outcome).toMatchObject({ message: 'Taken' });
  });

  it('buys held rewards and points rewards under their own names', async () => {
    const service = TestBed.inject(AuthProviderApiService);
    const source = { redeemable_id: 42, redeemable_image_url: '/42.png' };
    const bought = [
      service.purchaseRedeemable(new PunchhRedeemable(source)),
      service.purchaseRedeemable(new PunchhCatalogRedeemable(source)),
    ];
    const requests = http.match(`${API}/punchhv2/reward`);
    for (const request of requests) request.flush({ redemption_tracking_code: 'abc' });
    expect(requests.map(({ request }) => request.body)).toEqual([{ reward_id: '42' }, { redeemable_id: 42 }]);
    expect((await bought[0]).getImageUri()).toBe('/42.png');
  });

  it('reads a guest again once after their synchronisation', async () => {
    Object.assign(settingsStore, { sessionmSfSync: true, sessionmApiKey: 'k' });
    const me = '/sessionm/proxy/api/v1/apps/k/me?user[user_profile]=true&show_identifiers=true&expand_incentives=true';
    const user = TestBed.inject(AuthProviderApiService).getSessionMUser();
    await exchange([
      [me, { user: { id: 1 } }],
      ['/bistrel/sf_sync', {}],
      [me, { user: { id: 2 } }],
    ]);
    expect((await user).id).toBe(2);
  });
});
