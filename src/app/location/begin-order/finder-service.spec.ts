/*
 * Runs the finder service against a sandbox server that is started once and reset before each
 * test, while the router, modals, dialogs and native shell are replaced by simple substitutes. A
 * test fills a bag when it needs one, sets how the guest answers, begins an order through the
 * attempt helper, then compares the client's basket with the server's record of it. Alerts are
 * collected and answered from shared variables, so a test has to set its answer before the attempt
 * that raises the alert. The last two tests cover the delivery search and the distance maths.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { facadeProviders } from '../../../testing/facade-providers';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { SharedComponentService } from '../../bag/order-setup/shared-component-service';
import { NativeShellService } from '../../core/flows/native-shell-service';
import { Address } from '../../core/models/places/address';
import type { AlertContent } from '../../core/models/screens/alert-content';
import { GeocodeResult } from '../../core/models/places/geocode-result';
import { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { OffsetDate } from '../../core/util/time/offset-date';
import { AvailabilityService } from '../../product/availability/availability-service';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { FinderService } from './finder-service';

/**
 * Has no behaviour: tests compare it by identity, to prove that the dialog handed to an attempt
 * reaches the order-setup step.
 */
class SetupDialog {}

const [LINDEN_GROVE, HARBOR_STREET, QUARRY_ROAD, PORT_ALDER, OLD_FOUNDRY] = [1001, 1002, 1003, 1010, 1012];
const [POTATOES, BEANS] = ['Mashed Potatoes', 'Green Beans'];
/**
 * The blank in the zip code is deliberate: a later test expects it to reach the basket as 43091.
 */
const HOME = new Address({ streetaddress: '12 Juniper Lane', city: 'Linden Grove', state: 'OH', zipcode: '43 091' });
const OUT_OF_REACH = new Address({ streetaddress: '1 Silo Road', city: 'Dry Creek', state: 'NE', zipcode: '69399' });

/** Open around the clock on the day that is so many days ahead. */
function openOn(type: string, daysAhead = 0): object {
  // Counted at offset 0, the same offset that the store helper gives its stores, so the day agrees
  // whatever the time zone of the machine.
  const midnight = OffsetDate.at(Date.now(), 0).startOf('day').add(daysAhead, 'day');
  const [start, end] = [midnight, midnight.add(1, 'day')].map((time) => time.format('YYYYMMDD HH:mm'));
  return { type, ranges: [{ start, end, weekday: midnight.format('ddd') }] };
}

describe('FinderService', () => {
  const showTimeModeSelection = vi.fn();
  const navigate = vi.fn();
  const openDialog = vi.fn();
  let sandbox: RunningSandbox;
  let service: FinderService;
  let actions: AppStateActions;
  let availability: AvailabilityService;
  let alerts: AlertContent[];
  /** What the guest presses in an alert; null while they read it. */
  let answer: boolean | null;

  const basket = () => TestBed.inject(AppStateSelectors).snapshot.basket!;
  const shown = () => alerts.map(({ description }) => String(description));
  // Ids are turned into stores open today; a ready-made store passes through unchanged, for tests
  // that need other facts.
  const attempt = async (stores: (number | Restaurant)[], address?: Address, mode?: string) => {
    const found = await Promise.all(stores.map((entry) => (typeof entry === 'number' ? store(entry) : entry)));
    return service.basketAttempt(found, address, mode, null, SetupDialog);
  };

  /** One of the sandbox, open whenever the test runs. */
  async function store(id: number, facts: object = {}): Promise<Restaurant> {
    const calendars = ['business', 'carryout', 'dispatch'].map((type) => openOn(type));
    // The extra facts are spread last, so a test can override even the calendars set here.
    return new Restaurant({ ...(await actions.getLocation(id, false)), utcoffset: 0, calendars, ...facts });
  }

  async function fillBag(): Promise<void> {
    await actions.getLocation(LINDEN_GROVE);
    await actions.addToBasket([1_001_032, 1_001_033].map((productid) => ({ productid, quantity: 1, choices: [] })));
  }

  async function expectBag(vendorid: number, names: string[]): Promise<void> {
    // Both copies must agree, or a move that failed halfway could go unnoticed. The product list
    // must match in length and order, so an empty list of names demands an empty bag.
    for (const bag of [basket(), await sandbox.record('basket', basket().id!)]) {
      expect(bag).toMatchObject({ vendorid, products: names.map((name) => ({ name })) });
    }
  }

  beforeAll(async () => (sandbox = await RunningSandbox.start()));
  afterAll(() => sandbox.stop());

  beforeEach(async () => {
    // Clears what earlier tests made the shared mocks return; it has to come before the defaults
    // below, which it would otherwise wipe.
    vi.resetAllMocks();
    await sandbox.reset();
    // The settings object is a module-wide import that a new test bed doesn't renew. Switched off,
    // an attempt without stores rejects without opening a further dialog.
    settingsStore.displayDeliveryUnavailableModal = false;
    showTimeModeSelection.mockResolvedValue({ done: true });
    const stands: [unknown, object][] = [
      [ModalController, { getTop: async () => undefined }],
      [DialogOpener, { open: openDialog }],
      [NativeShellService, {}],
      [Router, { navigate }],
      [SharedComponentService, { showTimeModeSelection }],
    ];
    TestBed.configureTestingModule({
      providers: [facadeProviders, stands.map(([provide, useValue]) => ({ provide, useValue }))],
    });
    service = TestBed.inject(FinderService);
    actions = TestBed.inject(AppStateActions);
    availability = TestBed.inject(AvailabilityService);
    alerts = [];
    answer = true;
    // Answers at once, within the call that opens the alert. With a null answer the callback stays
    // uncalled, and whatever waits for the guest keeps waiting.
    vi.spyOn(actions, 'openAlertModal').mockImplementation((alert) => {
      alerts.push(alert);
      if (answer !== null) alert.callback?.(answer);
    });
  });

  it('begins at the store, asks how and when, and opens the menu', async () => {
    await attempt([HARBOR_STREET], undefined, 'curbside');
    expect(basket()).toMatchObject({ vendorid: HARBOR_STREET, deliverymode: 'curbside' });
    expect(showTimeModeSelection).toHaveBeenCalledWith('handoff', true, undefined, SetupDialog, undefined);
    expect(navigate).toHaveBeenCalledExactlyOnceWith(['/location', 'harbor-street', 'menu']);
  });

  it('leaves the bag alone when three stores refuse a delivery, and says why the last one did', async () => {
    await fillBag();
    await attempt([OLD_FOUNDRY, PORT_ALDER, QUARRY_ROAD], OUT_OF_REACH);
    // Each refusal moves on to the remaining stores: three stores give three rejected requests,
    // yet one alert, since a failure is shown when no store is left.
    expect(await sandbox.requests('PUT', '/api/olo/baskets/*/*')).toMatchObject(Array(3).fill({ status: 400 }));
    expect(shown()).toEqual([expect.stringContaining('does not deliver')]);
    await expectBag(LINDEN_GROVE, [POTATOES, BEANS]);
  });

  it('rejects when nobody delivers to the address, but not the next time', async () => {
    await expect(attempt([], HOME)).rejects.toEqual(['errorCannotDeliverToThatAddress']);
    // The error flag is cleared at the start of each attempt; left set, it would make this one
    // reject too.
    await attempt([LINDEN_GROVE], HOME);
    expect(basket().deliveryaddress?.zipcode).toBe('43091');
  });

  it.each([undefined, HOME])('tells why the only store took no order', async (address) => {
    await sandbox.fault({
      method: 'POST',
      path: '/api/olo/baskets/create',
      status: 500,
      message: 'The kitchen is closed',
    });
    await attempt([LINDEN_GROVE], address);
    expect(shown()).toEqual(['The kitchen is closed']);
  });

  it('ends when the store cannot be asked what it sells', async () => {
    vi.spyOn(availability, 'checkForUnavailableProducts').mockRejectedValue({ message: 'No connection' });
    await attempt([LINDEN_GROVE]);
    expect(shown()).toEqual(['No connection']);
  });

  it('takes the bag past a store that takes no orders online', async () => {
    await fillBag();
    await attempt([await store(OLD_FOUNDRY, { isavailable: false }), HARBOR_STREET]);
    await expectBag(HARBOR_STREET, [POTATOES, BEANS]);
  });

  it('takes an order that has begun to no other store', async () => {
    // Navigation comes after the order has begun, outside the part that tries other stores, so its
    // failure is shown and the second store stays untouched.
    navigate.mockRejectedValue({ message: 'The page could not be loaded' });
    await attempt([LINDEN_GROVE, OLD_FOUNDRY], HOME);
    expect(basket().vendorid).toBe(LINDEN_GROVE);
    expect(shown()).toEqual(['The page could not be loaded']);
  });

  it('brings an order whose time has passed to as soon as possible, with the same dialogs', async () => {
    await fillBag();
    // False just once: setting the order to as soon as possible starts the attempt again, and a
    // lasting false would repeat that without end.
    vi.spyOn(availability, 'validateTimeIsFuture').mockReturnValueOnce(false);
    await attempt([HARBOR_STREET, OLD_FOUNDRY]);
    expect(await sandbox.requests('DELETE', '/api/olo/baskets/*/timewanted')).toHaveLength(1);
    await expectBag(HARBOR_STREET, [POTATOES, BEANS]);
    expect(showTimeModeSelection.mock.calls[0][3]).toBe(SetupDialog);
  });

  it.each([LINDEN_GROVE, OLD_FOUNDRY])('gives up lines only when guest and store %i agree', async (id) => {
    await fillBag();
    // Reports all but the first line, the beans, on every check. The repeated attempt leaves out
    // lines already given up, so the guest isn't asked again.
    vi.spyOn(availability, 'checkForUnavailableProducts').mockImplementation(async () => basket().products.slice(1));
    openDialog.mockResolvedValue({ data: undefined });
    await attempt([id]);
    openDialog.mockResolvedValue({ data: true });
    // The guest agrees but the store refuses this address, so the beans must stay: lines are
    // removed after the store has taken the order.
    await attempt([id], OUT_OF_REACH);
    await expectBag(LINDEN_GROVE, [POTATOES, BEANS]);
    await attempt([id]);
    await expectBag(id, [POTATOES]);
  });

  it('begins anew where the bag cannot be taken along, unless the guest keeps it', async () => {
    await fillBag();
    answer = false;
    // Keeping the bag ends the whole attempt, so the second store isn't tried although it could
    // take the bag.
    await attempt([QUARRY_ROAD, HARBOR_STREET]);
    await expectBag(LINDEN_GROVE, [POTATOES, BEANS]);
    expect([alerts.length, navigate.mock.calls.length]).toEqual([1, 0]);
    answer = true;
    await attempt([QUARRY_ROAD]);
    await expectBag(QUARRY_ROAD, []);
  });

  it('asks how and when only after the guest has read what stayed behind', async () => {
    await fillBag();
    // The check beforehand finds nothing missing, so the loss of the beans first shows when the
    // bag moves.
    vi.spyOn(availability, 'checkForUnavailableProducts').mockResolvedValue([]);
    await sandbox.patch('product', 1_002_033, { availability: { isdisabled: true } });
    answer = null;
    // Not awaited yet: it can't finish until the alert's callback is called below.
    const begun = attempt([HARBOR_STREET]);
    await vi.waitFor(() => expect(shown()).toEqual([expect.stringContaining(BEANS)]), 10_000);
    await expectBag(HARBOR_STREET, [POTATOES]);
    expect(showTimeModeSelection).not.toHaveBeenCalled();
    alerts[0].callback?.(true);
    await begun;
    expect(showTimeModeSelection).toHaveBeenCalled();
  });

  it('says that a store is closed today, but not to dine-in guests of an open one', async () => {
    await attempt([await store(LINDEN_GROVE, { calendars: [openOn('business')] })], undefined, 'dinein');
    expect(shown()).toEqual([]);
    await attempt([await store(LINDEN_GROVE, { calendars: [openOn('business', 7)] })]); // the same weekday, a week later
    expect(shown()).toEqual(['Error.location_is_closed_you_can_browse_menu']);
  });

  it('finds the nearest stores that deliver to a place', async () => {
    // The third is nearest but doesn't deliver, so it would lead the list if the filter failed.
    // The others qualify by different flags and arrive in the wrong order, 9 before 1.
    const [far, near, counter] = [
      { candeliver: true, distance: 9 },
      { supportsdispatch: true, distance: 1 },
      { distance: 0.5 },
    ].map((facts) => new Restaurant({ isavailable: true, ...facts }));
    vi.spyOn(TestBed.inject(QuorvaLocationService), 'search').mockResolvedValue([far, counter, near]);
    const remember = vi.spyOn(actions, 'addGuestAddress');
    const place = new GeocodeResult({ latitude: 40, longitude: -83 });
    // A unit of digits alone gains a number sign, 12 becoming #12; other text is kept as it is.
    place.parsedAddress = { street: '12 Juniper Lane', subpremise: '12' } as GeocodeResult['parsedAddress'];
    const { locations, address } = await service.setupBasket(place, false);
    expect(locations).toEqual([near, far]);
    expect(address).toMatchObject({ streetaddress: '12 Juniper Lane', building: '#12' });
    expect(remember).toHaveBeenCalledWith(address);
  });

  it('measures miles', () => {
    const columbus = { latitude: 39.9612, longitude: -82.9988 };
    expect(service.findDistance(columbus, columbus)).toBe(0);
    // Zero digits of precision accept a difference below 0.5, so anything between 64.5 and 65.5
    // miles passes.
    expect(service.findDistance(columbus, { latitude: 39.7589, longitude: -84.1916 })).toBeCloseTo(65, 0);
  });
});
