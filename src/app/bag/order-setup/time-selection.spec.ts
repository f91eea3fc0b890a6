/*
 * Checks which times the component for picking an order time offers, when it allows ASAP and which
 * later time it holds. A case describes a scene, from which `open` sets the faked clock, builds a
 * restaurant and a basket, dispatches both to the app's store and only then creates the component.
 * `AppStateActions` is a set of mocks, so a case decides when and how the answer to a chosen time
 * arrives. The clock and `settingsStore` outlive a single case, which is why both are put back
 * after each one.
 */
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { provideTranslateService } from '@ngx-translate/core';
import { failureOf } from '../../../testing/failure-of';
import { Basket } from '../../core/models/basket/basket';
import { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { OffsetDate } from '../../core/util/time/offset-date';
import { CustomTimeSelectionComponent } from './custom-time-selection-component';
import { SharedOrderingService } from './shared-ordering-service';

/**
 * Hours from UTC, not minutes. It serves both to read the times in the scenes and as the store's
 * `utcoffset`.
 */
const EST = -5;
/**
 * The hours of most scenes. With a quarter closed to orders at each end, they run from 10:15 to
 * 21:45, which makes 47 times.
 */
const TUESDAY: [string, string] = ['20250304 10:00', '20250304 22:00'];
const actions = {
  setAsap: vi.fn(),
  setTimeWanted: vi.fn(),
  openAlertModalWith: vi.fn(),
  setOrderVolumeErrorMoment: vi.fn(),
};
/**
 * A shallow copy of the settings, taken before a case changes them.
 */
let restore: object;

beforeEach(() => {
  localStorage.clear();
  vi.resetAllMocks();
  // Resetting the mocks also drops what they return, so `setAsap` needs its promise again before
  // each case.
  actions.setAsap.mockResolvedValue(undefined);
  restore = { ...settingsStore };
  // These are minutes. The expected lists rest on them: 10:00 becomes 10:15 and 22:00 becomes
  // 21:45.
  Object.assign(settingsStore, { dosNotSupportOrdersAtOpeningOffset: 15, dosNotSupportOrders2CloseOffset: 15 });
  // Only `Date` is faked. Timers stay real, so code that waits for them isn't held up.
  vi.useFakeTimers({ toFake: ['Date'] });
  TestBed.configureTestingModule({
    providers: [
      provideAppStore(),
      provideTranslateService(),
      { provide: AppStateActions, useValue: actions },
      { provide: Platform, useValue: { is: () => false } },
    ],
  });
});

afterEach(() => {
  vi.useRealTimers();
  // Writes the old values into the same object, since other modules hold a reference to it.
  Object.assign(settingsStore, restore);
});

/**
 * Goes straight to the store and so works although the actions are mocks.
 */
const set = (type: string, value: unknown) => TestBed.inject(StateDispatcher).dispatch(type, value);

interface Scene {
  now?: string;
  hours?: [string, string][];
  /**
   * Spread last over the restaurant's defaults, so a key given here replaces the default whole:
   * `calendars: []` also discards `hours`.
   */
  store?: object;
  basket?: object;
  /** The offset that newer answers of the store bring, after a clock change. */
  offset?: number;
  inputs?: Record<string, unknown>;
}

/** The step on a store's clock, all times as the store's wall shows them. */
function open({ now = '20250304 12:00', hours = [TUESDAY], store, basket, offset = EST, inputs = {} }: Scene = {}) {
  // The clock has to stand before the restaurant, the basket and the component are made. Noon at
  // -5 is 17:00 UTC.
  vi.setSystemTime(OffsetDate.parse(now, offset).valueOf());
  const ranges = hours.map(([start, end]) => ({ start, end }));
  // The offset is a parameter because the selected location always gets `EST`, while the basket's
  // restaurant gets the scene's offset. With -4, the two disagree as they do after a clock change.
  const restaurant = (utcoffset: number) =>
    new Restaurant({
      ...{ id: 1, utcoffset, isavailable: true, supportsonlineordering: true, advanceorderdays: 6 },
      ...{ supportedtimemodes: ['asap', 'advance'], calendars: [{ type: 'business', ranges }], ...store },
    });
  const bag = (changes?: object) =>
    new Basket({ id: 'a', deliverymode: 'pickup', timemode: 'asap', restaurant: restaurant(offset), ...changes });
  set('SET_LOCATION', restaurant(EST));
  set('SET_BASKET', bag(basket));
  const fixture = TestBed.createComponent(CustomTimeSelectionComponent);
  // Inputs are set before the first `detectChanges`, so the component already has them when it
  // initialises.
  Object.entries(inputs).forEach(([name, value]) => fixture.componentRef.setInput(name, value));
  fixture.detectChanges();
  // `update` builds a new basket from the defaults and the given changes alone. What an earlier
  // call or the scene put in is gone, so `update({})` brings back a plain ASAP basket.
  return { step: fixture.componentInstance, fixture, update: (changes: object) => set('SET_BASKET', bag(changes)) };
}

const at = (text: string, offset = EST) => OffsetDate.parse(text, offset);
const clock = (time?: OffsetDate | null) => time?.format('ddd HH:mm');

describe('The times on offer', () => {
  const early = { acceptsordersbeforeopening: true };
  const late = { acceptsordersuntilclosing: true };
  const untilMidnight: [string, string] = ['20250304 17:00', '20250305 00:00'];
  const ready = (time: string, offset = EST) => ({ earliestreadytime: at(time, offset) });

  // Each expected text holds the first time of a day, its last time and their number. From 12:15
  // to 21:45 are 570 minutes, hence 38 steps and 39 times. In the overlapping hours, 21:30 and
  // 21:45 come from the first range and the second adds only 22:00 to 22:45, hence 6. Hours from
  // 10:30 start at 10:30, because the closed quarter counts from the full hour and ends at 10:15.
  it.each<[string, Scene, string[]]>([
    ['spare the first and the last quarter', { basket: ready('20250304 09:00') }, ['Tue 10:15-21:45 (47)']],
    [
      'may reach both ends',
      { store: { ...early, ...late }, basket: ready('20250304 09:00') },
      ['Tue 10:00-22:00 (49)'],
    ],
    [
      'keep to the quarters of an hour',
      { hours: [['20250304 10:30', '20250304 22:00']], basket: ready('20250304 09:00') },
      ['Tue 10:30-21:45 (46)'],
    ],
    ['begin when the order can be ready', { basket: ready('20250304 12:07') }, ['Tue 12:15-21:45 (39)']],
    [
      'stand once where hours overlap',
      { hours: [TUESDAY, ['20250304 21:00', '20250304 23:00']], basket: ready('20250304 21:20') },
      ['Tue 21:30-22:45 (6)'],
    ],
    [
      'leave out hours that are over',
      { hours: [TUESDAY, ['20250305 10:00', '20250305 11:00']], basket: ready('20250304 21:50') },
      ['Wed 10:15-10:45 (3)'],
    ],
    [
      'end before a midnight that belongs to a closed day',
      { hours: [untilMidnight], store: late },
      ['Tue 17:15-23:45 (27)'],
    ],
    [
      'give midnight to a day with hours of its own',
      { hours: [untilMidnight, ['20250305 17:00', '20250305 18:00']], store: late },
      ['Tue 17:15-23:45 (27)', 'Wed 00:00-18:00 (5)'],
    ],
    [
      'go on after midnight where the store does',
      { hours: [['20250304 23:00', '20250305 01:00']] },
      ['Tue 23:15-23:45 (3)', 'Wed 00:00-00:45 (4)'],
    ],
    [
      'go by the wall when the clocks have changed since the hours were read',
      {
        now: '20250309 12:00',
        offset: -4,
        hours: [['20250309 10:00', '20250309 22:00']],
        basket: ready('20250309 12:07', -4),
      },
      ['Sun 12:15-21:45 (39)'],
    ],
    ['are none at a store without hours', { store: { calendars: [] } }, []],
  ])('%s', (_name, scene, expected) => {
    const { step } = open(scene);
    // A day enters the list together with its first time, so `times` has a last element.
    const shown = step.dropdownDates.map(
      ({ times }) => `${clock(times[0])}-${times.at(-1)!.format('HH:mm')} (${times.length})`,
    );
    expect(shown).toEqual(expected);
  });

  it('leave the kitchen its hours for catering', () => {
    const hours: [string, string][] = [TUESDAY, ['20250305 10:00', '20250305 22:00']];
    // Each call sets the clock and the store anew, so the result is turned into text before the
    // next call. From 14:10, 20 hours lead to 10:10 the next day and so to 10:15. Without that
    // input the expected 16:15 fits two hours. From 08:00 the result is the opening itself, 10:00,
    // without the closed quarter.
    const first = (now: string, neededPrepTimerHrs?: number) =>
      clock(open({ now, hours, inputs: { isCateringMenuTimeMode: true, neededPrepTimerHrs } }).step.storeStartTime);
    expect([first('20250304 14:10', 20), first('20250304 14:10'), first('20250304 08:00')]).toEqual([
      'Wed 10:15',
      'Tue 16:15',
      'Tue 10:00',
    ]);
  });
});

describe('ASAP', () => {
  // The default `vendorid` is the id of the restaurant that `open` builds; 2 stands for another
  // store.
  const busyUntil = (time: string, vendorid = 1) => ({ now: '20250304 12:00', busy: at(time).toJSON(), vendorid });
  const tomorrow = { timemode: 'advance', timewanted: at('20250305 12:00') };
  const twoDays: [string, string][] = [TUESDAY, ['20250305 10:00', '20250305 22:00']];

  // Both ends of the hours count, so 22:00 passes and 22:01 doesn't. A ready time far beyond the
  // estimate only rules out ASAP when it falls on another day: at 21:50 with 12 minutes, 10:00
  // tomorrow does, while at 10:10 with 12 minutes, 13:20 today doesn't.
  it.each<[string, Scene & { busy?: string; vendorid?: number }, boolean]>([
    ['while the store is open', {}, true],
    ['not a minute before it opens', { now: '20250304 09:59' }, false],
    ['at the moment it closes', { now: '20250304 22:00' }, true],
    ['not after', { now: '20250304 22:01' }, false],
    [
      'not at night, though the guest has wanted a time at noon',
      { now: '20250304 23:00', hours: twoDays, basket: tomorrow },
      false,
    ],
    [
      'not when the order would be the next day’s first',
      {
        now: '20250304 21:50',
        hours: twoDays,
        basket: { earliestreadytime: at('20250305 10:00'), leadtimeestimateminutes: 12 },
      },
      false,
    ],
    [
      'within the hours, though the device’s clock is hours behind',
      { now: '20250304 10:10', basket: { earliestreadytime: at('20250304 13:20'), leadtimeestimateminutes: 12 } },
      true,
    ],
    [
      'when the order waited for the guest so far',
      { basket: { timemode: 'manualfire', timewanted: at('20250305 01:00') } },
      true,
    ],
    ['not while the store is too busy', busyUntil('20250304 12:10'), false],
    ['again after that', busyUntil('20250304 11:59'), true],
    ['while another store is too busy', busyUntil('20250304 12:10', 2), true],
  ])('%s', (_name, { busy, vendorid, ...scene }, available) => {
    // The moment carries no store of its own, so the basket with the `vendorid` has to be there
    // when it is dispatched. `open` replaces that basket afterwards.
    if (busy) set('SET_BASKET', new Basket({ id: 'refused', vendorid }));
    if (busy) set('SET_ORDER_VOLUME_ERROR_MOMENT', busy);
    const { step } = open(scene);
    expect(step.asapIsAvailable).toBe(available);
    // When ASAP is out, the choice must have moved to the later time and not just be blocked.
    if (!available) expect([step.asapChecked, step.laterChecked]).toEqual([false, true]);
  });

  it('gives way to a later time when the store refuses it', async () => {
    // Set before `open`, because the component asks for ASAP by itself while it opens.
    actions.setAsap.mockRejectedValue(new Error('closed'));
    const { step } = open();
    // The refusal arrives in a later turn, after `open` has returned.
    await vi.waitFor(() => expect(step.laterChecked).toBe(true));
    expect(step).toMatchObject({ asapIsAvailable: false, asapChecked: false, waitTimeLabel: 'Select a time' });
  });
});

describe('A later time', () => {
  it('is the one that the guest has wanted, or the first', () => {
    // 17:30 on Tuesday is on the list. Saturday has no hours in this scene, so that wish falls
    // back to the first time, as does a basket without one.
    const chosen = (basket: object) => clock(open({ basket }).step.selectedTimeDropdownIndex);
    const wanted = (time: string) => ({ timemode: 'advance', timewanted: at(time) });
    expect([chosen(wanted('20250304 17:30')), chosen(wanted('20250308 17:30')), chosen({})]).toEqual([
      'Tue 17:30',
      'Tue 12:00',
      'Tue 12:00',
    ]);
  });

  it('stays as picked when the answer about ASAP comes late, and goes out after it', async () => {
    let answer!: () => void;
    // The promise stays pending until the case calls `answer`, which is assigned at once because a
    // promise runs its executor synchronously.
    actions.setAsap.mockReturnValue(new Promise<void>((resolve) => (answer = resolve)));
    const { step, update } = open();
    step.changed({ value: 'later', checked: true });
    // The list starts at 12:00, so the fifth time is 13:00.
    step.dateForm.controls.time.setValue(step.dropdownDates[0].times[4]);
    const written = step.updateDeliveryTimeInBasket();
    // Gives a call that doesn't wait for the ASAP answer the chance to show itself before the
    // check.
    await Promise.resolve();
    expect(actions.setTimeWanted).not.toHaveBeenCalled();
    // A fresh ASAP basket comes in before the answer and must not undo the guest's pick.
    update({});
    answer();
    await written;
    expect(clock(actions.setTimeWanted.mock.lastCall![0])).toBe('Tue 13:00');
  });

  it('follows a bag that is read anew, and stays as picked while it is on offer', () => {
    const ready = (time: string) => ({ earliestreadytime: at(time) });
    const { step, update } = open({ basket: ready('20250304 12:10') });
    const chosen = () => [step.dropdownDates[0].times[0], step.selectedTimeDropdownIndex].map(clock);
    step.changed({ value: 'later', checked: true });
    // The list starts at 12:15; twenty quarters later is 17:15. That survives a start at 16:15 but
    // not one at 18:15, where the first time takes over.
    step.dateForm.controls.time.setValue(step.dropdownDates[0].times[20]);
    update(ready('20250304 16:10'));
    expect(chosen()).toEqual(['Tue 16:15', 'Tue 17:15']);
    update(ready('20250304 18:10'));
    expect(chosen()).toEqual(['Tue 18:15', 'Tue 18:15']);
  });

  it('tells the guest and the dialog when the store refuses it', async () => {
    const { step } = open({ basket: { timemode: 'advance', timewanted: at('20250304 17:30') } });
    const refusal = { error: { message: 'That time is taken.' } };
    actions.setTimeWanted.mockRejectedValue(refusal);
    // The very same error has to come out, so that the caller can tell that the time wasn't taken
    // over.
    expect(await failureOf(step.updateDeliveryTimeInBasket())).toBe(refusal);
    expect(actions.openAlertModalWith.mock.lastCall![1]).toBe('That time is taken.');
    expect(clock(step.selectedTimeDropdownIndex)).toBe('Tue 17:30');
  });

  // Today is Tuesday, March 4, by the default `now`.
  it.each([
    ['20250304 18:15', '6:15PM'],
    ['20250305 10:15', 'tomorrow at 10:15AM'],
    ['20250308 11:15', 'Saturday, March 8 at 11:15AM'],
  ])('is told with its day, unless that is today: %s', (time, words) => {
    const service = TestBed.inject(SharedOrderingService);
    const { step } = open({ basket: { timemode: 'advance', timewanted: at(time) } });
    expect(service.getLaterTime(step.location, step.basket!)).toBe(words);
  });
});
