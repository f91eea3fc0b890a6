/*
 * Drives WhatsHotComponent through its public methods, with the state, router, browser and HTTP
 * client replaced by doubles. Each test sets the snapshot or sends a profile through punchhUser,
 * calls the page, and then looks at the addresses opened, the screen chosen or the list stored on
 * the device.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router } from '@angular/router';
import { BehaviorSubject, of } from 'rxjs';
import { NativeHttpClient } from '../../api/interceptors/native/native-http-client';
import type { AppMessage } from '../../core/models/loyalty/app-message';
import { BrowserLauncherService } from '../../core/services/page/browser-launcher-service';
import { SeoService } from '../../core/services/page/seo-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { WhatsHotComponent } from './whats-hot-component';

const inside = (link: string) => ({ type: 'internal_web_link', link });
const outside = (link: string) => ({ type: 'external_web_link', link });
/**
 * The email matters: it begins the name under which this guest's dismissed messages are stored.
 */
const guest = (...messages: Partial<AppMessage>[]) => ({ email: 'ann@example.com', balance: { messages } });

describe("What's Hot", () => {
  const opened: string[] = [];
  // The provider holds this very object, so it is emptied key by key and never replaced.
  const snapshot: Record<string, unknown> = {};
  const punchhUser = new BehaviorSubject<unknown>(null);
  const getLocation = vi.fn();
  const getPunchhUser = vi.fn();
  const sendRequest = vi.fn();
  let page: WhatsHotComponent;

  beforeEach(() => {
    // Dismissed ids outlive a page here and would hide messages in the next test.
    localStorage.clear();
    opened.length = 0;
    for (const key of Object.keys(snapshot)) delete snapshot[key];
    punchhUser.next(null);
    getLocation.mockReset().mockResolvedValue({ slug: 'uptown' });
    // The service fails unless a test says otherwise, so a dismissal has to work without it.
    sendRequest.mockReset().mockRejectedValue(new Error('offline'));
    // With "prod" the page adds no samples, which would otherwise upset the screens and the counts
    // of messages.
    Object.assign(settingsStore, { envName: 'prod', apiBaseUrl: 'https://api.example/api', loggerLevels: [] });
    // Router and browser write to the same list: a case shows which address was opened, not which
    // of the two opened it.
    const open = async (address: string) => opened.push(address);
    TestBed.configureTestingModule({
      providers: [
        { provide: AppStateActions, useValue: { getLocation, getPunchhUser, ask: async () => true } },
        { provide: AppStateSelectors, useValue: { snapshot, punchhUser, authentication: of(null) } },
        { provide: BrowserLauncherService, useValue: { launchBrowser: open } },
        { provide: NativeHttpClient, useValue: { sendRequest } },
        { provide: Router, useValue: { navigateByUrl: open } },
        { provide: ActivatedRoute, useValue: {} },
        { provide: SeoService, useValue: {} },
      ],
    });
    // The constructor subscribes already, so a profile sent from now on reaches the page even
    // before it is entered.
    page = TestBed.createComponent(WhatsHotComponent).componentInstance;
  });

  // The third column goes into the snapshot, where an empty object is enough to count as a bag or
  // a session. A script is no web address, so that case falls through to the inside link "/",
  // which leads to the rewards.
  it.each<[string, AppMessage['cta'], object, string[]]>([
    ['no link', [], {}, ['/menu']],
    ['a page outside, before our own', [inside('/'), outside('https://a.example/')], {}, ['https://a.example/']],
    ['a script in place of a page', [outside('javascript:alert(1)'), inside('/')], {}, ['/my-rewards']],
    ['the menu', [inside('https://order.tarvos.com/menu')], {}, ['/menu']],
    ['the menu, with a bag', [inside('https://order.tarvos.com/menu')], { basket: {} }, ['/location/uptown/menu']],
    ['our own site', [inside('https://www.tarvos.example/menu?a=1')], {}, ['/menu?a=1']],
    ['".com" within a name', [inside('order.company.com/location/uptown')], {}, ['/location/uptown']],
    ['a store', [inside('/location/uptown')], { basket: {} }, ['/location/uptown']],
    ['the bare site', [inside('https://tarvos.com')], {}, ['/menu']],
    ['the settings, signed out', [inside('/account/settings')], {}, ['/account/login']],
    ['the settings', [inside('/account/settings')], { authentication: {} }, ['/account/settings']],
  ])('"Order Now" follows %s', async (_, cta, state, addresses) => {
    Object.assign(snapshot, state);
    await page.orderNowCta({ message_id: 1, cta });
    expect(opened).toEqual(addresses);
  });

  // The rejection is caught and logged by orderNowCta; it doesn't fall back to the plain menu.
  it("stays when the bag's store can't be loaded", async () => {
    snapshot['basket'] = {};
    getLocation.mockRejectedValue(new Error('offline'));
    await page.orderNowCta({ message_id: 1, cta: [inside('/menu')] });
    expect(opened).toEqual([]);
  });

  it('keeps a dismissed message away, even if the service never heard of it', async () => {
    // Without a token the page would send no request at all.
    snapshot['authenticationOauth'] = { token: 'abc' };
    const news = guest({ message_id: 7 }, { message_id: 8 });
    punchhUser.next(news);
    await page.ionViewDidEnter();
    await page.dismissCta(page.whatsHot[0]);
    expect(sendRequest.mock.lastCall).toMatchObject([
      'https://api.example/api/punchh/api2/mobile/message_readerships/7',
      { method: 'delete', headers: { Authorization: 'Bearer abc' } },
    ]);
    // The service still delivers message 7; the list on the device filters it out.
    punchhUser.next({ ...news });
    expect(page.whatsHot.map(({ message_id }) => message_id)).toEqual([8]);
    await page.dismissCta(page.whatsHot[0]);
    expect(page.screen).toBe('empty');
    // Both ids are kept, in the order of their dismissal.
    expect(localStorage.getItem('ann@example.com_Campagain')).toBe('[7,8]');
  });

  it('never asks a signed-in guest to log in, even when their messages fail to come', async () => {
    snapshot['authentication'] = {};
    getPunchhUser.mockRejectedValue(new Error('offline'));
    // Not awaited yet: the waiting screen is set before the first pause, so it can be seen here.
    const entered = page.ionViewDidEnter();
    expect(page.screen).toBe('waiting');
    await entered;
    expect(page.screen).toBe('empty');
  });

  it('shows the messages to a guest who has signed in meanwhile', async () => {
    await page.ionViewDidEnter();
    expect(page.screen).toBe('sign-in');
    // The page isn't entered again; the profile alone changes the screen, because one had been
    // chosen already.
    punchhUser.next(guest({ message_id: 7 }));
    expect(page.screen).toBe('messages');
  });
});
