import { HttpClient } from '@angular/common/http';
import { HttpTestingController, type TestRequest, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { facadeProviders } from '../../../testing/facade-providers';
import { MobileAppSettings } from '../../core/models/screens/mobile-app-settings';
import { Restaurant } from '../../core/models/stores/restaurant';
import { TemplateService } from '../../core/services/page/template-service';
import { type Settings, settingsStore } from '../../core/settings/settings-store';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import './bot-defence/challenge-solver'; // here before a request asks for them: no test waits for a download
import { InAppBrowser } from './native/in-app-browser';
import { type NativeAnswer, NativeHttpClient, type NativeRequest } from './native/native-http-client';
import './native/native-transport';
import { PageAddress } from './page-address';

const API = 'https://api.example.test/api';
const SITE_API = `${location.origin}/api`;
const CHALLENGED = { status: 403, statusText: 'Forbidden', headers: { 'cf-mitigated': 'challenge' } };

const left: string[] = [];
const natively: NativeRequest[] = [];
let nativeAnswers: (Partial<NativeAnswer> & { error?: string })[] = [];
const cookies: string[] = [];
const nativeHttpClient = {
  sendRequest: async (_address: string, request: NativeRequest) => {
    natively.push(request);
    const answer = nativeAnswers.shift() ?? { status: 200, data: '{"ok":true}', headers: {} };
    if (answer.error) throw answer;
    return answer;
  },
  setCookie: async (_address: string, cookie: string) => void cookies.push(cookie),
  setHeader: (host: string, name: string, value: string) => void cookies.push(`${host} ${name} ${value}`),
};

function start(settings: Settings, providers: object[] = []): void {
  for (const key of Object.keys(settingsStore)) delete settingsStore[key as keyof Settings];
  Object.assign(settingsStore, { apiBaseUrl: API, apiClientId: 'tarvos', supportsAPIv5: true }, settings);
  TestBed.configureTestingModule({
    providers: [
      ...facadeProviders,
      provideHttpClientTesting(),
      { provide: PageAddress, useValue: { encoded: () => 'HERE', leaveFor: (address: string) => left.push(address) } },
      { provide: NativeHttpClient, useValue: nativeHttpClient },
      { provide: TemplateService, useValue: { loadScript: async () => ({ loaded: true }) } },
      ...providers,
    ],
  });
}

const settled = () => new Promise((resolve) => setTimeout(resolve, 5));

function get(url: string): unknown[] {
  const heard: unknown[] = [];
  TestBed.inject(HttpClient)
    .get(url)
    .subscribe({ next: (body) => heard.push(body), error: (failure: unknown) => heard.push(failure) });
  return heard;
}

async function sent(url: string): Promise<TestRequest[]> {
  await settled();
  return TestBed.inject(HttpTestingController).match((request) => request.url === url);
}

async function headersOf(url: string): Promise<Record<string, string>> {
  get(url);
  const [{ request }] = await sent(url);
  return Object.fromEntries(request.headers.keys().map((name) => [name, request.headers.getAll(name)!.join(',')]));
}

beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
  for (const list of [left, natively, nativeAnswers, cookies]) list.length = 0;
});

describe('headers of a request', () => {
  it('name brand, device and visit to the API only', async () => {
    start({});
    const headers = await headersOf(`${API}/menu`);
    const traceId = localStorage.getItem('qv_trace_id');
    expect(headers).toEqual({
      clientid: 'tarvos',
      'Content-Type': 'application/json',
      'quorva-platform': 'web',
      'x-qvapi-trace-id': traceId,
      'x-qvapi-session-id': sessionStorage.getItem('qv_session_id'),
    });
    expect(sessionStorage.getItem('qv_trace_id')).toBe(traceId);
    expect(await headersOf('https://maps.example.test/api/x')).toEqual({ 'quorva-platform': 'web' });

    sessionStorage.clear(); // another tab
    const other = await headersOf(`${API}/stores`);
    expect(other['x-qvapi-trace-id']).toBe(traceId);
    expect(other['x-qvapi-session-id']).not.toBe(headers['x-qvapi-session-id']);
  });

  it('carry what fraud check, bot defence and content network ask for', async () => {
    document.cookie = '_px2=a';
    document.cookie = '_pxvid=b';
    start({ kount: true, pxEnabled: true, enableApiCdn: true });
    const state = TestBed.inject(StateDispatcher);
    state.dispatch('SET_LOCATION', new Restaurant({ id: 1, extref: '0042' }));
    state.dispatch('KOUNT_SESSION', 'k1');
    const payment = { RestaurantExtRef: '0042', KountSessionId: 'k1' };
    const always = { perimeterX: '_px2=a,_pxvid=b', 'x-quorva-api': '1' };
    expect(await headersOf(`${API}/pci/submit/b1`)).toMatchObject({ ...payment, ...always });
    expect(await headersOf(`${API}/menu`)).not.toHaveProperty('KountSessionId');
  });
});

describe('the phone app', () => {
  const phone = { isMobileApp: true, enableNativeHTTP: true, punchh: true };

  it('sends through the native client what has passed the whole chain', async () => {
    start(phone);
    const device = new MobileAppSettings({ punchhDeviceId: 'd1', punchhUserAgent: 'Phone' });
    TestBed.inject(StateDispatcher).dispatch('MOBILE_APP_SETTINGS', device);
    nativeAnswers = [
      { status: 200, data: '{"id":1}', headers: {} },
      { status: 404, data: '{"num":7}', headers: {} },
      { status: 400, error: 'Too late', headers: { 'x-reason': 'clock' } },
    ];
    const heard = [];
    for (const path of ['/profiles', '/menu', '/orders']) {
      const answer = get(API + path);
      await vi.waitFor(() => expect(answer).toHaveLength(1));
      heard.push(answer[0]);
    }
    expect(heard).toMatchObject([{ id: 1 }, { status: 404, error: { num: 7 } }, { status: 400, error: 'Too late' }]);
    expect(natively[0]).toMatchObject({
      method: 'get',
      data: {},
      headers: { clientid: 'tarvos', 'punchh-app-device-id': 'd1' },
    });
    expect(natively[1].headers).not.toHaveProperty('punchh-app-device-id');
  });

  it('takes a clearance from the API host alone, and never a bearer with it', async () => {
    const loadStarts = new Subject<string>();
    let closed = false;
    const open = () => ({ loadStarts, close: () => (closed = true) });
    start({ ...phone, enableCloudflareManagedChallengeInterceptor: true }, [
      { provide: InAppBrowser, useValue: { open } },
    ]);
    nativeAnswers = [{ status: 403, error: 'no', headers: { 'cf-mitigated': 'challenge' } }];
    const answer = get(`${API}/menu`);
    await vi.waitFor(() => expect(loadStarts.observed).toBe(true));

    loadStarts.next('https://evil.test/hello#cf=stolen&user-agent=Evil');
    await settled();
    expect([sessionStorage.getItem('http_native_cookie'), closed]).toEqual([null, false]);

    const extra = encodeURIComponent(JSON.stringify({ 'x-clear': '1', Authorization: 'Bearer evil' }));
    loadStarts.next(`https://api.example.test/hello#cf=1&bm=2&user-agent=Phone&extra-headers=${extra}`);
    await vi.waitFor(() => expect(answer).toEqual([{ ok: true }]));
    expect(closed).toBe(true);
    expect(cookies).toEqual(['cf=1', 'bm=2', 'api.example.test User-Agent Phone']);
    expect(natively[1].headers).toMatchObject({ 'x-clear': '1' });
    expect(natively[1].headers).not.toHaveProperty('Authorization');
  });

  it('fails the waiting requests when the guest closes the challenge', async () => {
    const loadStarts = new Subject<string>();
    const browser = { provide: InAppBrowser, useValue: { open: () => ({ loadStarts, close: () => undefined }) } };
    start({ ...phone, enableCloudflareManagedChallengeInterceptor: true }, [browser]);
    const refusal = { status: 403, error: 'no', headers: { 'cf-mitigated': 'challenge' } };
    nativeAnswers = [refusal, refusal];
    const answers = [get(`${API}/menu`), get(`${API}/stores`)];
    await vi.waitFor(() => expect([loadStarts.observed, natively.length]).toEqual([true, 2]));
    await settled();
    loadStarts.complete();
    const failure = { message: 'Unable to obtain challenge clearance' };
    await vi.waitFor(() => expect(answers).toMatchObject([[failure], [failure]]));
    expect(sessionStorage.getItem('turnstile_active')).toBeNull();
  });
});

describe('a challenge on the web', () => {
  type Widget = {
    callback: (token: string, preClearance: boolean) => void;
    'error-callback': (error: unknown) => void;
  };
  const managed = {
    apiBaseUrl: SITE_API,
    enableCloudflareManagedChallengeInterceptor: true,
    enableCloudflareTurnstile: true,
    cloudflareTurnstileSiteKey: 'site-key',
    enableNativeHTTP: true,
  };
  const widgets: Widget[] = [];
  const overlay = () => document.querySelector('.turnstile_intro')?.textContent;

  beforeEach(() => {
    widgets.length = 0;
    Object.assign(window, { turnstile: { render: (_place: string, widget: Widget) => widgets.push(widget) } });
  });

  async function challenge(url: string): Promise<void> {
    for (const request of await sent(url)) request.flush('no', CHALLENGED);
    await settled();
  }

  it('is solved once for all requests, again later, and after a reload in its middle', async () => {
    sessionStorage.setItem('turnstile_active', 'true');
    start(managed);
    for (const round of [1, 2]) {
      const answers = [get(`${SITE_API}/menu`), get(`${SITE_API}/stores`)];
      await challenge(`${SITE_API}/menu`);
      await challenge(`${SITE_API}/stores`);
      expect([widgets.length, overlay()]).toEqual([round, 'One more step before you proceed...']);
      widgets.at(-1)!.callback('token', true);
      for (const path of ['/menu', '/stores']) (await sent(SITE_API + path))[0].flush({ path });
      await settled();
      expect([answers, overlay()]).toEqual([[[{ path: '/menu' }], [{ path: '/stores' }]], undefined]);
    }
    expect(left).toEqual([]);
  });

  it('fails without pre-clearance, and leaves the page when the widget breaks or the API has another origin', async () => {
    start(managed);
    const answer = get(`${SITE_API}/menu`);
    await challenge(`${SITE_API}/menu`);
    widgets[0].callback('token', false);
    await settled();
    expect(answer).toMatchObject([{ message: 'Unable to obtain pre-clearance' }]);

    const broken = get(`${SITE_API}/menu`);
    await challenge(`${SITE_API}/menu`);
    widgets[1]['error-callback']('300010');
    await settled();
    expect([broken, overlay()]).toEqual([['300010'], undefined]);

    settingsStore.apiBaseUrl = API;
    const foreign = get(`${API}/menu`);
    const [request] = await sent(`${API}/menu`);
    expect(request.request.withCredentials).toBe(true);
    request.flush('no', CHALLENGED);
    await settled();
    expect(foreign).toMatchObject([{ status: 403 }]);
    expect(left).toEqual([
      `https://${location.host}/managed-challenge-redirect?url=HERE`,
      'https://api.example.test/managed-challenge-redirect?url=HERE',
    ]);
  });

  it('goes to the pages of the site where the app does not solve it', async () => {
    start({});
    const page = { 'content-type': 'text/html', server: 'cloudflare' };
    const cases: [number, Record<string, string>, string][] = [
      [503, page, 'a captcha'],
      [403, page, 'a challenge'],
      [403, { 'content-type': 'application/json', server: 'cloudflare' }, 'a challenge'],
      [500, page, 'a captcha'],
      [403, { 'cf-mitigated': 'block' }, ''],
    ];
    for (const [status, headers, body] of cases) {
      get(`${API}/menu`);
      (await sent(`${API}/menu`))[0].flush(body, { status, statusText: 'No', headers });
      await settled();
    }
    expect(left).toEqual(['challenge', 'js-challenge', 'block'].map((kind) => `/security-${kind}?originalUrl=HERE`));
  });
});
