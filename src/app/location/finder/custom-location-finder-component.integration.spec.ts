/*
 * Plays a guest's visits to the finder page in a running sandbox, with only the browser's position
 * and the map provider replaced. Each test opens the page through `open`, answers the position
 * requests when it chooses to, and reads the outcome from `names`, from the search box or from a
 * spy on the services. Holding the position back is what lets the tests put late answers, picks
 * and tab changes in a fixed order. One sandbox serves the whole run and is reset before each
 * test, as is the list of unanswered requests.
 */
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { ActivatedRoute, provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { facadeProviders } from '../../../testing/facade-providers';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { QuorvaMapProvider } from '../../core/contracts/tokens';
import { settingsStore } from '../../core/settings/settings-store';
import { Address } from '../../core/models/places/address';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { provideInterfaceKit } from '../../shell/start/interface-kit';
import { FinderService } from '../begin-order/finder-service';
import { CustomLocationFinderComponent } from './custom-location-finder-component';

const LINDEN_GROVE = { coords: { latitude: 40.061, longitude: -82.935 } };

/**
 * Started once for all tests, since `beforeEach` only resets its data.
 */
let sandbox: RunningSandbox;
/**
 * Success callbacks of the position requests that nobody has answered yet; the length tells how
 * often the page has asked.
 */
let answerPosition: ((position: unknown) => void)[];

beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());
beforeEach(async () => {
  await sandbox.reset();
  answerPosition = [];
  const getCurrentPosition = (found: (position: unknown) => void) => answerPosition.push(found);
  // The request is only noted, so no position comes before a test calls `allowPosition`. Without
  // `configurable`, the property could be neither defined anew for the next test nor deleted
  // afterwards.
  Object.defineProperty(navigator, 'geolocation', { configurable: true, value: { getCurrentPosition } });
});
// `browserHasPosition` looks with `in`, so the property has to go altogether; setting it to
// undefined would still count as support.
afterEach(() => Reflect.deleteProperty(navigator, 'geolocation'));

/** The guest has come to the page, and the browser asks whether it may tell their position. */
async function open(params: Record<string, string> = {}): Promise<ComponentFixture<CustomLocationFinderComponent>> {
  // The map provider rejects, so these tests see the page as it works without a map.
  TestBed.configureTestingModule({
    providers: [
      ...facadeProviders,
      provideInterfaceKit(),
      provideTranslateService(),
      provideRouter([]),
      { provide: QuorvaMapProvider, useValue: () => Promise.reject(new Error('no map')) },
      { provide: ActivatedRoute, useValue: { params: of(params), snapshot: { params, data: {} } } },
    ],
  });
  const fixture = TestBed.createComponent(CustomLocationFinderComponent);
  fixture.autoDetectChanges();
  fixture.componentInstance.ionViewWillEnter();
  fixture.componentInstance.ionViewDidEnter();
  // Without a query the page must have asked at least twice, as its first search wants the
  // position too. With a query that search is skipped, and one request is enough.
  await vi.waitFor(() => expect(answerPosition.length).toBeGreaterThan('query' in params ? 0 : 1));
  return fixture;
}

/**
 * `splice(0)` empties the list while answering, so requests made later are counted from zero
 * again.
 */
const allowPosition = () => answerPosition.splice(0).forEach((answer) => answer(LINDEN_GROVE));
const names = ({ componentInstance: page }: ComponentFixture<CustomLocationFinderComponent>) =>
  (page.locations ?? []).map(({ name }) => name);
const find = async (text: string) => (await TestBed.inject(QuorvaLocationService).geocodeSearch(text))[0];
const box = ({ nativeElement: page }: ComponentFixture<CustomLocationFinderComponent>): HTMLInputElement =>
  page.querySelector('#locationSearch');
/**
 * Setting `value` by script fires no event, so the `input` event that the search box listens for
 * is sent by hand.
 */
const type = (fixture: ComponentFixture<CustomLocationFinderComponent>, text: string) => {
  box(fixture).value = text;
  box(fixture).dispatchEvent(new Event('input'));
  fixture.detectChanges();
};
/** Picks the first suggestion for a text. */
const pick = async (fixture: ComponentFixture<CustomLocationFinderComponent>, text: string) => {
  type(fixture, text);
  const option = () => fixture.nativeElement.querySelector('[role=option]') as HTMLElement | null;
  // Suggestions come only after the debounce and an answer from the sandbox, hence the long wait.
  await vi.waitFor(() => expect(option()).not.toBeNull(), 5000);
  option()!.click();
  fixture.detectChanges();
};
const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

it('shows the stores around the guest, also when they come back at once', async () => {
  const fixture = await open();
  const { componentInstance: page } = fixture;
  allowPosition();
  await vi.waitFor(() => expect(names(fixture)).toContain('Linden Grove'), 3000);
  // Leaving sets `pageLoaded`, and this makes the next `ionViewDidEnter` start the page again
  // although the component is the same.
  page.ionViewWillLeave();
  expect(names(fixture)).toEqual([]);
  page.ionViewWillEnter();
  page.ionViewDidEnter();
  // Exactly two, because `allowPosition` has taken the earlier requests out of the list.
  await vi.waitFor(() => expect(answerPosition).toHaveLength(2));
  allowPosition();
  await vi.waitFor(() => expect(names(fixture)).toContain('Linden Grove'), 3000);
});

it('keeps the place that the guest has picked when their position comes late', async () => {
  const fixture = await open();
  // The pick takes the way of one made elsewhere in the app: through the finder service, which the
  // page follows.
  TestBed.inject(FinderService).selectedGeolocationPositionSource.next(await find('19 Lantern Court'));
  await vi.waitFor(() => expect(names(fixture)).toEqual(['Cedar Heights']), 3000);
  allowPosition();
  // Nothing is meant to happen, so there is nothing to wait for; the pause gives a late position
  // time to replace the list if it could.
  await pause(300);
  expect(names(fixture)).toEqual(['Cedar Heights']);
  expect(fixture.componentInstance.myLocation).toEqual(LINDEN_GROVE);
});

it('leaves the list alone when an older search fails late', async () => {
  const fixture = await open();
  const { componentInstance: page } = fixture;
  let fail!: () => void;
  const search = vi.spyOn(TestBed.inject(QuorvaLocationService), 'search');
  // Only the first call hangs; the second goes through to the real search. The older search thus
  // fails after the newer one has filled the list.
  search.mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  const older = page.selectedLocationResult(await find('845 Canal Street'));
  await page.selectedLocationResult(await find('19 Lantern Court'));
  fail();
  await older;
  expect(names(fixture)).toEqual(['Cedar Heights']);
  expect(page.searchAgain).toBeUndefined();
});

it('looks up the place in its address, not the guest’s position', async () => {
  const fixture = await open({ query: '19 Lantern Court' });
  allowPosition();
  await vi.waitFor(() => expect(names(fixture)).toEqual(['Cedar Heights']), 3000);
  await pause(300);
  expect(names(fixture)).toEqual(['Cedar Heights']);
});

it('delivers to the suite of the saved address, and to no suite of another one', async () => {
  const fixture = await open({ actions: 'delivery' });
  const { componentInstance: page } = fixture;
  const attempt = vi.spyOn(TestBed.inject(FinderService), 'basketAttempt').mockResolvedValue();
  // The second argument of the last attempt is the address that would be delivered to.
  const deliveredTo = () => attempt.mock.lastCall![1];

  type(fixture, '12 Ju'); // the guest sees their address below just now
  page.geocodeDeliveryAddress(
    new Address({ streetaddress: '12 Juniper Lane', city: 'Linden Grove', building: 'Apt 4' }),
  );
  // Passes the new `searchTerm` on to the template, where the lookup of the saved address begins.
  fixture.detectChanges();
  await vi.waitFor(() => expect(attempt).toHaveBeenCalledOnce(), 5000);
  expect(deliveredTo()).toMatchObject({ streetaddress: '12 Juniper Lane', building: 'Apt 4' });
  expect(TestBed.inject(FinderService).selectedGeolocationPositionSource.value).toBeNull(); // or the next screen orders again

  await page.selectedLocationResult(await find('845 Canal Street'));
  expect(deliveredTo()).toMatchObject({ streetaddress: '845 Canal Street' });
  // The 'Apt 4' of the saved address must not stick to an address picked after it.
  expect(deliveredTo()!.building).toBeFalsy();

  // Forgets the two deliveries above but keeps the mocked result, so the last expectation speaks
  // of the incomplete address alone.
  attempt.mockClear();
  await page.selectedLocationResult(await find('Juniper Trail'));
  expect(page.errorIncompleteDeliveryAddress).toBe(true);
  expect(attempt).not.toHaveBeenCalled();
});

it('offers a delivery to no other address than the one in the search box', async () => {
  const fixture = await open({ actions: 'delivery' });
  const goodNews = () => fixture.nativeElement.querySelector('app-custom-location-delivery-result-card');
  // Another address and an emptied box both have to take the good news away.
  for (const text of ['12 Juniper Lane', '']) {
    await pick(fixture, '845 Canal Street');
    expect(goodNews()).not.toBeNull();
    type(fixture, text);
    expect(goodNews()).toBeNull();
  }
});

it('lists the stores near the address in the search box when the guest turns from delivery to carry-out', async () => {
  const fixture = await open();
  allowPosition();
  await vi.waitFor(() => expect(names(fixture)).toContain('Linden Grove'), 3000);
  fixture.componentInstance.onHandoffChange('delivery');
  await pick(fixture, '19 Lantern Court');
  fixture.componentInstance.onHandoffChange('carryout');
  // The picked address wins over the list from before delivery, which held Linden Grove.
  await vi.waitFor(() => expect(names(fixture)).toEqual(['Cedar Heights']), 3000);
  expect(box(fixture).value).toContain('19 Lantern Court');
});

it('ends the search that is under way when the guest changes the order type', async () => {
  const fixture = await open();
  const search = vi.spyOn(TestBed.inject(QuorvaLocationService), 'placesSearch');
  // Both directions are tried, because the box is emptied in a different branch of
  // `onHandoffChange` for each.
  for (const tab of ['delivery', 'carryout'] as const) {
    type(fixture, '12 Juniper');
    fixture.componentInstance.onHandoffChange(tab);
    fixture.detectChanges();
    expect(box(fixture).value).toBe('');
  }
  // Waits 100 ms beyond the debounce, by when a search that was still pending would have been
  // sent.
  await pause(settingsStore.locationSearchDebounce! + 100);
  expect(search).not.toHaveBeenCalled();
});

it('takes a store off the list that turns out to be hidden', async () => {
  const fixture = await open();
  allowPosition();
  await vi.waitFor(() => expect(names(fixture)).toContain('Linden Grove'), 3000);
  const { extref } = fixture.componentInstance.locations!.find(({ name }) => name === 'Linden Grove')!;
  TestBed.inject(LocalAppStateActions).setHiddenFavLocationExtrefList([extref!]);
  expect(names(fixture)).not.toContain('Linden Grove');
  expect(names(fixture)).toContain('Harbor Street');
});

it('leaves out the closed stores while the guest wants open ones', async () => {
  // Ionic puts its dialogs into `ion-app` when the document has one, so the test can look for them
  // there.
  const app = document.body.appendChild(document.createElement('ion-app'));
  const fixture = await open();
  allowPosition();
  await vi.waitFor(() => expect(names(fixture)).toContain('Linden Grove'), 3000);
  const { componentInstance: page } = fixture;
  const before = names(fixture);
  // Closes the first store and opens the others: of stores A, B and C, the filter has to leave B
  // and C, and the second press brings A back.
  page.locations!.forEach((store, index) => (store.iscurrentlyopen = index > 0));
  const shown: string[][] = [];
  for (const press of ['on', 'off']) {
    const chosen = page.openFilterModal();
    const find = (type: string) => app.querySelector<HTMLElement>(`custom-location-filter [type=${type}]`);
    await vi.waitFor(() => expect(find('checkbox'), press).not.toBeNull(), 5000);
    find('checkbox')!.click();
    find('submit')!.click();
    await chosen;
    shown.push(names(fixture) as string[]);
    // The old dialog must be gone, or the next round would find its checkbox instead of the new
    // one's.
    await vi.waitFor(() => expect(app.querySelector('ion-modal')).toBeNull(), 5000);
  }
  expect(shown).toEqual([before.slice(1), before]);
  app.remove();
});

it('begins one order for two taps', async () => {
  const fixture = await open();
  allowPosition();
  await vi.waitFor(() => expect(names(fixture)).toContain('Linden Grove'), 3000);
  const { componentInstance: page } = fixture;
  const attempt = vi.spyOn(TestBed.inject(FinderService), 'basketAttempt').mockResolvedValue();
  // Both calls are made before either is awaited, as with a quick double tap.
  await Promise.all([page.makeBasketAt(page.locations![0]), page.makeBasketAt(page.locations![0])]);
  expect(attempt).toHaveBeenCalledTimes(1);
});

it('brings back the carry-out results after a look at delivery', async () => {
  const fixture = await open();
  allowPosition();
  await vi.waitFor(() => expect(names(fixture)).toContain('Linden Grove'), 3000);
  const before = names(fixture);
  const { componentInstance: page } = fixture;
  page.onHandoffChange('delivery');
  // Set by hand, to stand for a refused address; `switchToPickup` is then the guest's way back.
  page.errorCannotDeliverToThatAddress = true;
  page.switchToPickup();
  expect(page).toMatchObject({ currentTab: 'carryout', regionOnly: true });
  expect(names(fixture)).toEqual(before);
});
