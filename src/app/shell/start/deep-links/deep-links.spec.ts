/*
 * Checks where links lead, through `AppLinkService` as in the phone app and through
 * `DeeplinkWebComponent` as in a browser. Router, browser launcher and event actions are stubs
 * that write into shared arrays, while the address rules, the settings object and the tab's
 * storage are real. Each test therefore starts from a reset, then puts its own guest and settings
 * on top.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router } from '@angular/router';
import { BrowserLauncherService } from '../../../core/services/page/browser-launcher-service';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { EventStateActions } from '../../../core/state/event-state-actions';
import { DialogOpener } from '../../../ui/dialog/dialog-opener';
import { AppLinkService } from './app-link-service';
import { DeeplinkWebComponent } from './deeplink-web-component';

/**
 * The rules ask only whether `authentication` is there, so an empty object is enough for a
 * signed-in guest.
 */
const signedIn = { authentication: {} };
const atStore = { selectedLocation: { slug: 'uptown' } };
/**
 * Any non-empty id turns on the rows that need a chain menu: code `100005` at a store leads to
 * `/menu` without it and to the store's menu with it.
 */
const chain = { globalMenuId: '1' };

/** The code of a link, where it leads, and whom. */
const links: [code: string, address: string, guest?: object, settings?: object][] = [
  ['100001', '/menu'],
  ['100001', '/location/uptown/menu', atStore],
  ['100002', '/account/login'],
  ['100002', '/order/my-rewards', signedIn],
  ['100003', '/account/signup'],
  ['100004', '/account/login'],
  ['100005', '/menu', atStore],
  ['100005', '/location/uptown/menu', atStore, chain],
  ['100006', '/menu', atStore, chain],
  ['100007', '/order/finder'],
  ['100008', '/order/finder'],
  ['100008', '/order/my-bag', atStore],
  ['100008', '/order/my-bag', { basket: {} }],
  ['100009', '/account/login'],
  ['100009', '/account/settings', signedIn],
  ['1000001', '/menu', atStore],
  ['1000071', '/order/finder'],
  ['2-burgers', '/menu'],
  ['2-burgers', '/menu/burgers', {}, chain],
  ['2', '/location/uptown/menu', atStore, chain],
  ['3-burgers-double', '/menu/burgers/double', {}, chain],
  ['3-burgers', '/location/uptown/menu', atStore, chain],
  ['4-downtown-burgers', '/location/downtown/menu/burgers', atStore],
  ['4-downtown', '/location/downtown/menu'],
  ['4', '/location/uptown/menu', atStore],
  ['4', '/order/finder'],
  ['5-downtown-burgers-double', '/location/downtown/menu/burgers/double'],
  ['5-downtown-burgers', '/location/downtown/menu/burgers'],
  ['5', '/order/finder'],
  ['lunch', '/menu'],
];

describe('Deep links', () => {
  // One object for all tests, handed to the selectors' stub by reference: tests change its fields
  // rather than replace it.
  const snapshot = {};
  const opened: string[] = [];
  const events: any[] = [];

  beforeEach(() => {
    // `noteCampaign` reuses a session id it finds here, so one left by an earlier test would
    // replace the expected one.
    sessionStorage.clear();
    opened.length = events.length = 0;
    // Takes away the guest of the row before; a leftover basket, for instance, would turn `100008`
    // from the finder to the bag.
    for (const key of Object.keys(snapshot)) Reflect.deleteProperty(snapshot, key);
    // The settings object outlives a test too: without this reset, the chain menu of one row would
    // apply to the next.
    Object.assign(settingsStore, { apiClientId: 'tarvos', globalMenuId: undefined, loggerLevels: [] });
    TestBed.configureTestingModule({
      providers: [
        { provide: AppStateSelectors, useValue: { snapshot } },
        { provide: EventStateActions, useValue: { genericEvent: (event: object) => events.push(event) } },
        { provide: ActivatedRoute, useValue: {} },
        { provide: DialogOpener, useValue: { leaveAll: () => undefined } },
        {
          provide: BrowserLauncherService,
          useValue: { launchBrowser: async (_: string, inApp: boolean) => inApp && opened.push('in-app browser') },
        },
        { provide: Router, useValue: { navigateByUrl: async (address: string) => opened.push(address) } },
      ],
    });
  });

  // Codes match by content, not by equality: `1000071` contains `100007` and opens the finder,
  // while `1000001` doesn't contain `100001` and so reaches its own row. `4-downtown-burgers`
  // splits into three parts and gives `/location/downtown/menu/burgers`, whatever store is
  // selected.
  it.each(links)('%s leads to %s, in the app and in a browser', async (code, address, guest, settings) => {
    Object.assign(snapshot, guest);
    Object.assign(settingsStore, settings);
    // The query holds a hyphen and a digit on purpose of the check: only the path after `/DL/` may
    // count as the code.
    await TestBed.inject(AppLinkService).openLink(`https://order.tarvos.com/DL/${code}?utm_source=sms-4#top`);
    // Called directly, as no Ionic outlet is there to fire `ionViewWillEnter`.
    await TestBed.createComponent(DeeplinkWebComponent).componentInstance.handleDeeplink(code);
    expect(opened).toEqual([address, address]);
  });

  // A code is honoured on each of the brand's hosts, catering included, because it is tested
  // before the host. Otherwise a catering page goes to the browser unless it is under `/account/`,
  // even `/menu`, which the app has too. Hosts that aren't the brand's end at `/menu`, also when
  // its name stands in their path.
  it.each([
    ['https://www.brand.example/DL/100003', '/account/signup'],
    ['https://order.brand.example/DL/100003', '/account/signup'],
    ['https://catering.brand.example/DL/100003', '/account/signup'],
    [
      'https://www.tarvos.com/account/forgot-password?verification_token=a',
      '/account/forgot-password?verification_token=a',
    ],
    ['https://www.brand.example/?utm_source=sms', '/menu'],
    ['https://order.brand.example/order/finder/?utm_source=mail', '/order/finder?utm_source=mail'],
    ['https://www.brand.example/news', 'in-app browser'],
    ['https://catering.brand.example/menu?utm_source=mail', 'in-app browser'],
    ['https://catering.brand.example', 'in-app browser'],
    ['https://catering.brand.example/account/login', '/account/login'],
    ['https://not-tarvos.com/account/logout', '/menu'],
    ['https://elsewhere.example/tarvos.com/DL/100003', '/menu'],
    ['tarvos://', '/menu'],
  ])('the app opens %s at %s', async (link, address) => {
    Object.assign(settingsStore, {
      baseUrl: 'https://www.brand.example',
      mealTimeMenubaseUrl: 'https://order.brand.example',
      cateringbaseUrl: 'https://catering.brand.example',
    });
    await TestBed.inject(AppLinkService).openLink(link);
    // One entry exactly: a link opens either a page or the browser, not both.
    expect(opened).toEqual([address]);
  });

  it('credits every link of a session to one session of campaigns', async () => {
    // The clock stands at 1000, which becomes the session id, as none is stored yet.
    vi.useFakeTimers({ now: 1_000 });
    const service = TestBed.inject(AppLinkService);
    await service.openLink('https://order.tarvos.com/location/5th-street');
    vi.setSystemTime(2_000);
    // The second link comes at 2000 but keeps id 1000. Its host is foreign, so the code is ignored
    // and `/menu` opens, yet its campaign is still noted; `x` isn't a campaign parameter and is
    // dropped.
    await service.openLink('https://elsewhere.example/DL/100007?campaign=Taco%20Day&utm_source=sms&x=1');
    vi.useRealTimers();

    expect(opened).toEqual(['/location/5th-street', '/menu']);
    const none = { campaign_id: 'not set', utm_medium: 'not set', utm_term: 'not set', utm_content: 'not set' };
    const params = { ...none, campaign: 'Taco Day', utm_source: 'sms', session_id: 1_000 };
    expect(events).toEqual([
      { event_name: 'deeplink_open', params: { ...params, campaign: 'not set', utm_source: 'not set' } },
      { event_name: 'deeplink_open', params },
    ]);
    // Each link overwrites the stored campaign, so the values of the second remain.
    expect(JSON.parse(sessionStorage.getItem('campaignAnalyticsData')!)).toEqual(params);
  });
});
