/*
 * Covers the order button and the heart of a store's card, and the line read out for a saved
 * address. Only the date is faked, so promises and timers still run for real. The clock must be
 * set before a card is created, as the button's state is worked out when the inputs arrive.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../testing/facade-providers';
import { QuorvaMapProvider } from '../../core/contracts/tokens';
import { Address } from '../../core/models/places/address';
import { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { CustomDeliveryAddressCardComponent } from './custom-delivery-address-card-component';
import { CustomLocationCardComponent } from './custom-location-card-component';

/**
 * One range, on a Tuesday; with `utcoffset` 0 the store's clock equals the UTC times in the cases
 * below.
 */
const HOURS = { type: 'business', ranges: [{ start: '20250304 10:00', end: '20250304 22:00', weekday: 'Tue' }] };

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] });
  // Loading the map fails here, so no case depends on one.
  const noMap = { provide: QuorvaMapProvider, useValue: () => Promise.reject(new Error('no map')) };
  TestBed.configureTestingModule({ providers: [...facadeProviders, provideTranslateService(), noMap] });
});
afterEach(() => vi.useRealTimers());

function card(more: object = {}): CustomLocationCardComponent {
  const fixture = TestBed.createComponent(CustomLocationCardComponent);
  const store = { id: 7, name: 'Uptown', utcoffset: 0, isavailable: true, supportsonlineordering: true };
  // `setInput` makes `ngOnChanges` run, which plain assignment would not; without it the button
  // would keep its initial state.
  fixture.componentRef.setInput('location', new Restaurant({ ...store, calendars: [HOURS], ...more }));
  fixture.detectChanges();
  return fixture.componentInstance;
}

it.each([
  ['before it opens', '2025-03-04T08:00Z', {}, 'Common.Labels.Start_Order', false],
  ['while it is open', '2025-03-04T12:00Z', {}, 'Common.Labels.Start_Order', false],
  ['once it has closed', '2025-03-04T22:30Z', {}, 'Order.closed', true],
  ['on a day off', '2025-03-05T12:00Z', {}, 'Order.closed', true],
  ['that takes no orders', '2025-03-04T12:00Z', { isavailable: false }, 'Order.unavailable', true],
])('offers the order button of a store %s', (_, now, store, text, disabled) => {
  vi.setSystemTime(now);
  expect(card(store)).toMatchObject({ callToActionText: text, callToActionDisabled: disabled });
});

it('asks before the only favourite changes, and fills the heart only when that is saved', async () => {
  settingsStore.singleFavoriteOnly = true;
  const actions = TestBed.inject(AppStateActions);
  const ask = vi.spyOn(actions, 'ask').mockResolvedValue(false);
  const add = vi.spyOn(actions, 'addFavoriteLocation').mockRejectedValueOnce(new Error('offline'));
  const shown = card();
  const event = new Event('click');
  const tap = () => shown.clickHeart(event, shown.location!);
  // The guest declines, so nothing is saved.
  await tap();
  expect(add).not.toHaveBeenCalled();

  ask.mockResolvedValue(true);
  // The guest agrees, but saving fails once with 'offline'; the card swallows the error and the
  // heart stays empty.
  await tap();
  expect(shown.saved).toBe(false);

  add.mockResolvedValue(undefined as never);
  // The second tap comes while the first is saving and is dropped. That makes two calls in all,
  // the failed one and this one; without the lock there would be three.
  await Promise.all([tap(), tap()]);
  expect(shown.saved).toBe(true);
  expect(add).toHaveBeenCalledTimes(2);
});

// Covers a trailing blank, a building with leading zeros, a missing city and an empty address.
it.each([
  [
    { streetaddress: '9 Elm ', building: '007', city: 'Ames', state: 'IA', zipcode: '50010' },
    '9 Elm, Ames, IA\u00a050010, 007',
  ],
  [{ streetaddress: '9 Elm', state: 'IA', zipcode: '50010' }, '9 Elm, IA\u00a050010'],
  [{}, ''],
])('reads out a saved address', (address, line) => {
  const { componentInstance } = TestBed.createComponent(CustomDeliveryAddressCardComponent);
  componentInstance.address = new Address(address);
  expect(componentInstance.savedAddressLineForAria()).toBe(line);
});
