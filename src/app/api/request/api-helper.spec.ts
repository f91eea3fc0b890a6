/*
 * Checks how calls through ApiHelper share requests, how failures reach the caller and the log,
 * and how addresses are judged and masked. Each test gets a new injector, empty storages, fresh
 * settings and a faked clock, so the 3 s of sharing pass without waiting. A test asks, lets
 * pending work run with `pass`, and then answers by hand through the testing controller. Nothing
 * is answered by itself, so a result that arrives without a flush was shared or kept.
 */
import { HttpTestingController, type TestRequest, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { facadeProviders } from '../../../testing/facade-providers';
import { OAuthToken } from '../../core/models/guests/oauth-token';
import { User } from '../../core/models/guests/user';
import { settingsStore } from '../../core/settings/settings-store';
import { SessionStateActions } from '../../core/state/session-state-actions';
import { OloOrderingService } from '../clients/olo-ordering-service';
import { isPlatformAddress, withoutApiSegment, textForLog } from './addresses';
import { ApiHelper } from './api-helper';

const API = 'https://api.example.test/api';
const MENU = { method: 'get', url: `${API}/menu` };

describe('ApiHelper', () => {
  let apiHelper: ApiHelper;
  let http: HttpTestingController;

  beforeEach(() => {
    // Faked before anything is injected, so that timers and `Date.now()` follow the same clock
    // from the start.
    vi.useFakeTimers({ now: new Date('2026-03-04T12:00:00Z') });
    localStorage.clear();
    sessionStorage.clear();
    // Emptied in place, because the code under test imports this very object; a setting made by
    // one test would otherwise reach the next.
    for (const key of Object.keys(settingsStore)) delete settingsStore[key as keyof typeof settingsStore];
    Object.assign(settingsStore, { apiBaseUrl: API, supportsAPIv5: true, supportsApiLogger: true, production: true });
    TestBed.configureTestingModule({ providers: [...facadeProviders, provideHttpClientTesting()] });
    apiHelper = TestBed.inject(ApiHelper);
    http = TestBed.inject(HttpTestingController);
  });
  afterEach(() => vi.useRealTimers());

  // Even 0 seconds are of use: promise callbacks and timers that are due get their turn, which a
  // request may need before it is sent.
  const pass = (seconds = 0) => vi.advanceTimersByTimeAsync(seconds * 1000);
  // `match` also takes what it finds off the controller's list, so a second call counts just the
  // requests sent since. The query isn't part of `request.url`.
  const sent = (path: string): TestRequest[] => http.match((request) => request.url.endsWith(path));

  async function answer(path: string, body: object, status = 200): Promise<void> {
    await pass();
    const [request, ...others] = sent(path);
    expect(others).toHaveLength(0);
    request.flush(body, { status, statusText: `Status ${status}` });
    await pass();
  }

  /** Asks as the clients do, who take one answer and leave. */
  function ask(options: Partial<Parameters<ApiHelper['quorvaRequest']>[0]> = {}): unknown[] {
    const heard: unknown[] = [];
    const hear = (answer: unknown) => heard.push(answer);
    firstValueFrom(apiHelper.quorvaRequest({ ...MENU, ...options })).then(hear, hear);
    return heard;
  }

  // The third call comes 1 s after the answer and is served from it. Another 3 s later, 4 s after
  // the answer, the window is over and a new request goes out.
  it('sends identical reads once while one is under way and for 3 s after its answer', async () => {
    const first = ask();
    // The headers aren't part of the key under which requests are shared, so this call joins the
    // first one.
    const other = ask({ headers: apiHelper.createHeaders([['ui-cache-key', 'other']]) });
    await answer('/menu', { id: 1 });
    await pass(1);
    const third = ask();
    await pass();
    expect([first, other, third]).toEqual([[{ id: 1 }], [{ id: 1 }], [{ id: 1 }]]);
    expect(sent('/menu')).toHaveLength(0);

    await pass(3);
    const later = ask();
    // This header passes over the request under way and puts its own in that one's place.
    const fresh = ask({ headers: apiHelper.createHeaders([['ui-update-cache', '1']]) });
    await pass();
    const [old, renewed] = sent('/menu');
    // Answered in reverse order: the older request must neither hand its late answer to the next
    // caller nor remove the newer one from the shared requests.
    renewed.flush({ id: 3 });
    old.flush({ id: 2 });
    const next = ask();
    await pass();
    expect([later, fresh, next]).toEqual([[{ id: 2 }], [{ id: 3 }], [{ id: 3 }]]);

    ask({ method: 'post' });
    ask({ method: 'post' });
    await pass();
    expect(sent('/menu')).toHaveLength(2);
  });

  // The second request is still open 5 s after the failure, well beyond the 3 s window: nothing
  // left over from the failed one may drop it or send it twice.
  it('keeps a slow caller waiting for the answer after an earlier failure', async () => {
    const failed = ask();
    await answer('/menu', {}, 503);
    expect(failed).toMatchObject([{ status: 503 }]);
    await pass(1);
    const second = ask();
    await pass(4);
    await answer('/menu', { id: 1 });
    expect(second).toEqual([{ id: 1 }]);
  });

  it('gives no guest the saved cards of the one before', async () => {
    const session = TestBed.inject(SessionStateActions);
    const ordering = TestBed.inject(OloOrderingService);
    const cards = '/billingaccounts';
    const signIn = (name: string) => {
      session.setUser(new User({ userId: name }));
      session.setOAuthToken(new OAuthToken({ token: `token${name}`, expiresAt: Date.now() + 3_600_000 }));
    };
    const listed = () =>
      ordering.billingAccounts(new User({})).then((accounts) => accounts.map(({ accountid }) => accountid));

    signIn('Ada');
    void listed();
    await pass();
    // Taking the first guest's request off the list here keeps it unanswered, and lets `answer`
    // find just one request for the second guest.
    const [adas] = sent(cards);
    session.setOAuthToken(null);
    session.setUser(null);
    signIn('Ben');
    const bens = listed();
    await answer(cards, { billingaccounts: [{ accountid: 'ben' }] });
    // The first guest's answer arrives last, when the second guest's list has already been
    // delivered.
    adas.flush({ billingaccounts: [{ accountid: 'ada' }] });
    expect(await bens).toEqual(['ben']);
    await pass(10);
    // Nothing is flushed here and the 3 s of sharing are long over, so this list comes from what
    // is kept for longer, where the late answer must not have replaced it.
    expect(await listed()).toEqual(['ben']);
  });

  it('reads a list again after each change to it', async () => {
    const ordering = TestBed.inject(OloOrderingService);
    const list = async (ids: string[]) => {
      const accounts = ordering.billingAccounts(new User({}));
      // Fails when no request went out, so each call of `list` also proves that the server was
      // asked again.
      await answer('/billingaccounts', { billingaccounts: ids.map((accountid) => ({ accountid })) });
      return (await accounts).map(({ accountid }) => accountid);
    };
    expect(await list(['1', '2'])).toEqual(['1', '2']);
    for (const [id, left] of [
      ['1', ['2']],
      ['2', []],
    ] as [string, string[]][]) {
      void ordering.deleteBillingAccount(new User({}), id);
      await answer(`/billingaccounts/${id}`, {});
      expect(await list(left)).toEqual(left);
      // The next deletion thus falls within 3 s of the last list, which would still be handed out
      // if the change didn't make it forgotten.
      await pass(1);
    }
  });

  it('passes a failure on as it came, and logs neither tokens nor queries', async () => {
    settingsStore.loggerLevels = ['error'];
    const written = vi.spyOn(console, 'error').mockReturnValue();
    const failed = ask({ url: `${API}/users/T0ken/faves`, params: apiHelper.createParams([['authToken', 'T0ken']]) });
    await answer('/users/T0ken/faves', { num: 101, message: 'No such guest' }, 500);
    expect(failed).toMatchObject([{ status: 500, error: { num: 101 } }]);
    expect(written.mock.calls[0].at(-1)).toMatchObject({
      error: { message: 'No such guest', code: 101, statusCode: 500 },
    });

    const [report] = http.match('https://api.example.test/webhook/log');
    expect(report.request.body).toMatchObject({ level: 'error', eventType: 'ui-logging' });
    expect(report.request.body.message).toContain('get to https://api.example.test/api/users/***/faves');
    // The log's own request fails with 500 as well. Reporting that in turn would go round in
    // circles, so no further request may be open below.
    report.flush('', { status: 500, statusText: 'Server error' });
    await pass();
    expect(JSON.stringify([report.request.body, written.mock.calls])).not.toContain('T0ken');
    expect(http.match(() => true)).toHaveLength(0);
    written.mockRestore();
  });

  it('tells the platform from other hosts, and its base from its path', () => {
    expect(isPlatformAddress(`${API}/menu`)).toBe(true);
    // In turn: the platform's address within a query, its host as the beginning of a longer one,
    // and a path that merely starts with the same letters.
    const others = [
      'https://other.test/?to=https://api.example.test/api/',
      'https://api.example.test.evil.test/api/x',
      `${API}x/menu`,
    ];
    expect(others.map(isPlatformAddress)).toEqual([false, false, false]);
    expect(withoutApiSegment('https://api/api')).toBe('https://api');
    // The query is cut up to the next space, so the colon behind it goes too.
    expect(textForLog('failure for https://x.test/users/T/faves?e=a@b.c: 500')).toBe(
      'failure for https://x.test/users/***/faves 500',
    );
  });
});
