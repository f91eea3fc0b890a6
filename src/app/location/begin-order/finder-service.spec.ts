import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslateService } from '@ngx-translate/core';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { SharedComponentService } from '../../bag/order-setup/shared-component-service';
import { NativeShellService } from '../../core/flows/native-shell-service';
import { Address } from '../../core/models/address';
import { Basket } from '../../core/models/basket';
import { GeocodeResult } from '../../core/models/geocode-result';
import { Restaurant } from '../../core/models/restaurant';
import { GlobalService } from '../../core/services/global-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { EventStateActions } from '../../core/state/event-state-actions';
import { OffsetDate } from '../../core/util/offset-date';
import { AvailabilityService } from '../../product/availability/availability-service';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { FinderService } from './finder-service';

class SetupDialog {}

/** Open around the clock on the day that is so many days ahead. */
function openOn(type: string, daysAhead = 0): object {
  const midnight = OffsetDate.at(Date.now(), 0).startOf('day').add(daysAhead, 'day');
  const [start, end] = [midnight, midnight.add(1, 'day')].map((time) => time.format('YYYYMMDD HH:mm'));
  return { type, ranges: [{ start, end, weekday: midnight.format('ddd') }] };
}

function store(id: number, facts: object = {}): Restaurant {
  const calendars = [openOn('business'), openOn('dispatch')];
  const orders = { isavailable: true, supportsonlineordering: true };
  return new Restaurant({ id, slug: `store-${id}`, utcoffset: 0, calendars, ...orders, ...facts });
}

describe('FinderService', () => {
  const before = { ...settingsStore };
  const snapshot: { basket?: Basket | null } = {};
  const beginOrderAt = vi.fn();
  const showTimeModeSelection = vi.fn();
  const navigate = vi.fn();
  const openDialog = vi.fn();
  const availability = {
    validateTimeIsFuture: vi.fn(),
    checkForUnavailableProducts: vi.fn(),
    removeItems: vi.fn(),
    checkStoreIsOpen: vi.fn(),
  };
  const actions = {
    ask: vi.fn(),
    setAsap: vi.fn(),
    setLocation: vi.fn(),
    setTimeWanted: vi.fn(),
    setDeliveryMode: vi.fn(),
    clearBasket: vi.fn(),
    addGuestAddress: vi.fn(),
  };
  const search = vi.fn();
  let service: FinderService;

  const triedStores = () => beginOrderAt.mock.calls.map((call) => call[4].id);
  const shown = () => actions.ask.mock.calls.map(([question]) => question.description);
  const attempt = (stores: Restaurant[], address?: Address, mode?: string) =>
    service.basketAttempt(stores, address, mode, 'chili-bowl', SetupDialog);

  beforeEach(() => {
    vi.resetAllMocks();
    Object.assign(settingsStore, {
      loggerLevels: [],
      limitDispatchAttemptStores: 3,
      alwaysRequireTimeSelection: true,
      bypassHandoffModeSelection: true,
      displayDeliveryUnavailableModal: false,
    });
    snapshot.basket = new Basket({ deliverymode: 'pickup' });
    availability.validateTimeIsFuture.mockReturnValue(true);
    availability.checkForUnavailableProducts.mockResolvedValue([]);
    showTimeModeSelection.mockResolvedValue({ done: true });
    actions.ask.mockResolvedValue(true);
    const stands: [unknown, object][] = [
      [AppStateActions, actions],
      [AppStateSelectors, { snapshot }],
      [AvailabilityService, availability],
      [EventStateActions, {}],
      [GlobalService, { beginOrderAt }],
      [ModalController, { getTop: async () => undefined }],
      [DialogOpener, { open: openDialog }],
      [NativeShellService, {}],
      [QuorvaLocationService, { search }],
      [Router, { navigate }],
      [SharedComponentService, { showTimeModeSelection }],
      [TranslateService, { instant: (key: string) => key }],
    ];
    TestBed.configureTestingModule({ providers: stands.map(([provide, useValue]) => ({ provide, useValue })) });
    service = TestBed.inject(FinderService);
  });
  afterEach(() => Object.assign(settingsStore, before));

  it('begins at the store, asks how and when, and opens the menu', async () => {
    await attempt([store(1)], undefined, 'curbside');
    expect(actions.setDeliveryMode).toHaveBeenCalledWith('curbside');
    expect(showTimeModeSelection).toHaveBeenCalledWith('handoff', true, undefined, SetupDialog, undefined);
    expect(navigate).toHaveBeenCalledExactlyOnceWith(['/location', 'store-1', 'menu']);
  });

  it('tries three stores for a delivery and says why the last one refused', async () => {
    beginOrderAt.mockImplementation(async (...args) => Promise.reject({ message: `no ${args[4].id}` }));
    const address = new Address({ streetaddress: '12 Juniper Lane', zipcode: 'K1A 0B1' });
    await attempt([store(1), store(2), store(3)], address);
    expect(triedStores()).toEqual([1, 2, 3]);
    expect(beginOrderAt.mock.calls[0][5].zipcode).toBe('K1A0B1');
    expect(shown()).toEqual(['no 3']);
  });

  it('rejects when nobody delivers to the address, but not the next time', async () => {
    const address = new Address();
    await expect(attempt([], address)).rejects.toEqual(['errorCannotDeliverToThatAddress']);
    await attempt([store(1)], address);
  });

  it('tells a guest why the store that they picked took no order', async () => {
    beginOrderAt.mockRejectedValue({ message: 'The kitchen is closed' });
    await attempt([store(1)]);
    expect(shown()).toEqual(['The kitchen is closed']);
  });

  it('ends when the store cannot be asked what it sells', async () => {
    availability.checkForUnavailableProducts.mockRejectedValue({ message: 'No connection' });
    await attempt([store(1)]);
    expect(shown()).toEqual(['No connection']);
  });

  it('keeps the bag when a store takes no orders online', async () => {
    await attempt([store(1, { isavailable: false }), store(2)]);
    expect(triedStores()).toEqual([2]);
    expect(actions.clearBasket).not.toHaveBeenCalled();
  });

  it('takes an order that has begun to no other store', async () => {
    snapshot.basket = new Basket({ deliverymode: 'dispatch' });
    navigate.mockRejectedValue({ message: 'The page could not be loaded' });
    await attempt([store(1), store(2)], new Address());
    expect(triedStores()).toEqual([1]);
    expect(shown()).toEqual(['The page could not be loaded']);
  });

  it('brings an order whose time has passed to as soon as possible, with the same dialogs', async () => {
    availability.validateTimeIsFuture.mockReturnValueOnce(false);
    await attempt([store(1), store(2)]);
    expect(actions.setAsap).toHaveBeenCalledOnce();
    expect(triedStores()).toEqual([1]);
    expect(showTimeModeSelection.mock.calls[0][3]).toBe(SetupDialog);
  });

  it('goes on without the lines that the store lacks only when the guest agrees', async () => {
    const lines = [{ id: 5 }];
    availability.checkForUnavailableProducts.mockResolvedValue(lines);
    openDialog.mockResolvedValue({ data: undefined });
    await attempt([store(1)]);
    expect(availability.removeItems).not.toHaveBeenCalled();

    availability.checkForUnavailableProducts.mockResolvedValueOnce(lines).mockResolvedValue([]);
    availability.checkStoreIsOpen.mockReturnValue(true);
    openDialog.mockResolvedValue({ data: true });
    await attempt([store(1)]);
    expect(availability.removeItems).toHaveBeenCalledWith(lines);
    expect(triedStores()).toEqual([1]);
  });

  it('begins anew where the basket cannot be taken along, and keeps it until then', async () => {
    const products = [{ id: 5 }, { id: 6 }];
    snapshot.basket = new Basket({ vendorid: 1, deliverymode: 'pickup', products });
    openDialog.mockResolvedValue({ data: true });
    await attempt([store(2, { supportsbaskettransfers: false })]);
    expect(openDialog.mock.lastCall![0].componentProps?.['invalids']).toEqual(snapshot.basket.products);
    expect(triedStores()).toEqual([2]);
    expect(availability.removeItems).not.toHaveBeenCalled();
  });

  it('says that a store is closed today, but not to dine-in guests of an open one', async () => {
    snapshot.basket = new Basket({ deliverymode: 'dinein' });
    await attempt([store(1, { calendars: [openOn('business')] })]);
    expect(shown()).toEqual([]);
    await attempt([store(1, { calendars: [openOn('business', 7)] })]); // the same weekday, a week later
    expect(shown()).toEqual(['Error.location_is_closed_you_can_browse_menu']);
  });

  it('finds the nearest stores that deliver to a place', async () => {
    const far = store(1, { candeliver: true, distance: 9 });
    const near = store(2, { supportsdispatch: true, distance: 1 });
    search.mockResolvedValue([far, store(3, { distance: 0.5 }), near]);
    const place = new GeocodeResult({ latitude: 40, longitude: -83 });
    place.parsedAddress = { street: '12 Juniper Lane', subpremise: '12' } as GeocodeResult['parsedAddress'];
    const { locations, address } = await service.setupBasket(place, false);
    expect(locations).toEqual([near, far]);
    expect(address).toMatchObject({ streetaddress: '12 Juniper Lane', building: '#12' });
    expect(actions.addGuestAddress).toHaveBeenCalledWith(address);
  });

  it('measures miles', () => {
    const columbus = { latitude: 39.9612, longitude: -82.9988 };
    expect(service.findDistance(columbus, columbus)).toBe(0);
    expect(service.findDistance(columbus, { latitude: 39.7589, longitude: -84.1916 })).toBeCloseTo(65, 0);
  });
});
