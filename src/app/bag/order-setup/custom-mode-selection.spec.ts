/*
 * Drives the order setup dialog through its rendered buttons and checks which actions it asks for,
 * and in what order. Stubs for the order actions and for closing the dialog write into one shared
 * list, `steps`, while `answers` lets a test make a noted action fail. The state store is the real
 * one: `setBasket` dispatches a store and a bag into it, and the mode stub calls it again, so the
 * dialog sees its own changes come back. `open` goes to an address, fills the bag and renders, in
 * that order. The last group calls the dine-in permission service directly, or through the dialog.
 */
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { Platform } from '@ionic/angular/platform';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { NativeShellService } from '../../core/flows/native-shell-service';
import type { AlertContent } from '../../core/models/screens/alert-content';
import { Basket } from '../../core/models/basket/basket';
import { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { OffsetDate } from '../../core/util/time/offset-date';
import { CustomModeSelectionComponent } from './custom-mode-selection-component';
import { DineInPermissionService } from './dine-in-permission-service';
import type { OrderSetupStep } from './mode-selection-base';

/**
 * The offset matches the `utcoffset` of the store in `setBasket`, and noon lies within its hours
 * of 10:00 to 22:00, so there are times left today.
 */
const NOON = OffsetDate.parse('20250304 12:00', -5);
/** What the dialog does, in order. */
let steps: unknown[];
/**
 * Keyed by the name given to `note`, such as 'mode'. An action without an entry simply succeeds.
 */
let answers: Record<string, () => Promise<void>>;
const resume = new Subject<void>();
/**
 * Kept from before the first test, because `settingsStore` is shared by all tests and the last one
 * switches the flag on.
 */
const isMobileApp = settingsStore.isMobileApp;

beforeEach(() => {
  // The handoff choices are kept here, and one left by an earlier test would change what the
  // dialog begins with.
  localStorage.clear();
  steps = [];
  answers = {};
  // Only `Date` is replaced. `setTimeout` stays real, which the delayed permission check in the
  // last test relies on.
  vi.useFakeTimers({ toFake: ['Date'], now: NOON.valueOf() });
  const note =
    (name: string) =>
    async (...values: unknown[]) => {
      // Noted before the answer is awaited, so a refused call still shows up in `steps`.
      steps.push([name, ...values]);
      await answers[name]?.();
    };
  // The bag changes only once the answer has come. When 'mode' rejects, `setBasket` isn't reached
  // and the bag keeps its old way.
  const setDeliveryMode = async (mode: string) => {
    await note('mode')(mode);
    setBasket({ deliverymode: mode });
  };
  TestBed.configureTestingModule({
    providers: [
      provideAppStore(),
      provideRouter([{ path: '**', children: [] }]),
      provideTranslateService(),
      {
        provide: AppStateActions,
        useValue: {
          setDeliveryMode,
          // Leaves no entry in `steps`. The bag it brings is ready at 12:10 at the earliest, which
          // tells it apart from one that a test has put in with 12:00.
          getBasket: async () => setBasket({ timemode: 'advance', earliestreadytime: NOON.add(10, 'minute') }),
          makeCurbside: () => setDeliveryMode('curbside'),
          setAsap: note('asap'),
          // Dine-in's tomorrow at one becomes '05 01:00' followed by 'held'; an ordinary time has
          // no third entry.
          setTimeWanted: (time: OffsetDate, manualFire = false) =>
            note('time')(time.format('DD HH:mm'), ...(manualFire ? ['held'] : [])),
          openAlertModal: note('alert'),
        },
      },
      { provide: ModalController, useValue: { dismiss: async (result: unknown) => !!steps.push(['close', result]) } },
      { provide: Platform, useValue: { is: () => false, width: () => 390, resume } },
      { provide: OloOrderingService, useValue: {} },
      { provide: QuorvaLocationService, useValue: {} },
      { provide: NativeShellService, useValue: {} },
    ],
  });
});

afterEach(() => {
  vi.useRealTimers();
  settingsStore.isMobileApp = isMobileApp;
});

/**
 * Builds a new store and a new bag each time. Nothing carries over from an earlier call, so a test
 * has to pass every field it needs again; `changes` come last and win over the defaults.
 */
function setBasket(changes: object): void {
  const store = {
    ...{ id: 1, utcoffset: -5, isavailable: true, canpickup: true, supportscurbside: true, supportsdinein: true },
    ...{ supportsdrivethru: true, supportsonlineordering: true, supportedtimemodes: ['asap', 'advance'] },
    calendars: [{ type: 'business', ranges: [{ start: '20250304 10:00', end: '20250304 22:00' }] }],
  };
  const restaurant = new Restaurant(store);
  const dispatcher = TestBed.inject(StateDispatcher);
  dispatcher.dispatch('SET_LOCATION', restaurant);
  dispatcher.dispatch('SET_BASKET', new Basket({ id: 'a', timemode: 'asap', restaurant, ...changes }));
}

async function open(
  currentMode: OrderSetupStep,
  inputs: object = {},
  address = '/location/linden-grove/menu',
  basket: object = {},
) {
  await TestBed.inject(Router).navigateByUrl(address);
  setBasket({ deliverymode: 'pickup', ...basket });
  const fixture = TestBed.createComponent(CustomModeSelectionComponent);
  // Inputs are set before the first change detection, so they are in place when `ngOnInit` runs.
  Object.entries({ currentMode, ...inputs }).forEach(([name, value]) => fixture.componentRef.setInput(name, value));
  fixture.autoDetectChanges();
  await fixture.whenStable();
  const page: HTMLElement = fixture.nativeElement;
  const press = async (text: string) => {
    const buttons = Array.from(page.querySelectorAll<HTMLElement>('button, label'));
    // Takes the first match by the start of its text. No translations are loaded, so translated
    // labels show their keys. If nothing matches, the click throws and the test fails there.
    buttons.find(({ textContent }) => textContent!.trim().startsWith(text))!.click();
    await fixture.whenStable();
  };
  return { dialog: fixture.componentInstance, page, press };
}

// The bag starts as a pickup, so choosing pickup at the beginning of an order needs no 'mode'
// call, and choosing drive-thru does. For dine-in the mode has to come before the time: 4 March
// 12:00 plus a day, cut to its start, plus an hour gives '05 01:00'.
it.each<[string, string, object, unknown[]]>([
  ['an order that begins', 'pickup', { beginOrderFlow: true }, [['close', true]]],
  [
    'another way at that moment',
    'drivethru',
    { beginOrderFlow: true },
    [
      ['mode', 'drivethru'],
      ['close', true],
    ],
  ],
  [
    'dine-in, which the store holds',
    'dinein',
    {},
    [
      ['mode', 'dinein'],
      ['time', '05 01:00', 'held'],
      ['close', true],
    ],
  ],
])('ends with the way of handing over for %s', async (_name, mode, inputs, expected) => {
  const { press } = await open('handoff', inputs);
  await press(`Order.handoff_options.${mode}`);
  await press('Continue');
  expect(steps).toEqual(expected);
});

// The store in `setBasket` supports both curbside and drive-thru, so the saved way isn't dropped
// for want of support by the store.
it.each([
  ['a way that the list doesn’t offer', 'curbside', 'handoff', {}],
  ['a way that the step doesn’t show', 'drivethru', 'confirmDetails', { changeLocation: true }],
] as const)('begins with the bag’s way, not with %s', async (_, stale, step, inputs) => {
  localStorage.setItem('selectedHandoffMode', stale);
  const { dialog } = await open(step, inputs);
  expect(dialog.handoffSelectionComponent?.selectedHandoff).toBe('pickup');
  localStorage.clear();
});

it('asks for the time and, at the curb, for the car', async () => {
  const { dialog, page, press } = await open('handoff');
  // The bag turns curbside only after the dialog has opened, so no 'mode' call is expected. The
  // custom field is what the car step has to ask for.
  setBasket({ deliverymode: 'curbside', customfields: [{ id: 21, scope: 'curbsidepickupordersonly' }] });
  await press('Continue');
  expect(dialog.currentMode).toBe('time');
  await press('Common.Labels.Later_Today');
  await press('Continue');
  expect(steps).toEqual([['asap'], ['time', '04 12:00']]);
  expect(page.querySelector('h3')!.textContent).toBe('Describe Your Car');
});

it('reads a bag that was left open anew before it offers times', async () => {
  // This bag says 12:00 while `getBasket` answers with 12:10, and 12:15 PM is expected as the
  // first time on offer.
  const left = { timemode: 'advance', earliestreadytime: NOON, leadtimeestimateminutes: 10 };
  const { page } = await open('time', {}, '/order/my-bag', left);
  await vi.waitFor(() => expect(page.querySelector('option:enabled')?.textContent).toBe('12:15 PM'));
});

it('stays and says why when the store refuses', async () => {
  // A plain object with a `message` is enough; its text has to reach the guest.
  answers = { mode: () => Promise.reject({ message: 'No drive-thru today.' }) };
  const { dialog, page, press } = await open('handoff');
  await press('Order.handoff_options.drivethru');
  await press('Continue');
  expect(dialog.currentMode).toBe('handoff');
  expect(page.querySelector('[role=alert]')!.textContent).toContain('No drive-thru today.');
});

it('leaves the open bag alone when a placed order is changed to dine-in', async () => {
  localStorage.setItem('confirmationHandOff', 'dinein');
  const { press } = await open('handoff', {}, '/order/confirmation');
  await press('Continue');
  // No 'mode' and no 'time': the choice leaves only as the result of closing the dialog, for the
  // opener to act on.
  expect(steps).toEqual([['close', { mode: 'dinein', confirmed: true }]]);
});

describe('Dine-in on a phone', () => {
  // The service is a single instance for the whole injector, so setting the flags here also sets
  // them for the dialog.
  const service = (isLocEnabled: boolean, isPreciseLocEnabled: boolean, isNotificationEnabled: boolean) =>
    Object.assign(TestBed.inject(DineInPermissionService), {
      ...{ isLocEnabled, isPreciseLocEnabled, isNotificationEnabled },
    });
  const alert = () => (steps as [string, AlertContent][]).find(([name]) => name === 'alert')?.[1];

  // All eight combinations of the three flags. With messages allowed, any gap in the position
  // gives the same button; without them, the button names both settings unless the position is
  // complete.
  it.each([
    [false, false, false, 'Update Location & Notification Settings'],
    [false, true, false, 'Update Location & Notification Settings'],
    [true, false, false, 'Update Location & Notification Settings'],
    [true, true, false, 'Turn on Notifications'],
    [true, false, true, 'Share Precise Location'],
    [false, false, true, 'Share Precise Location'],
    [false, true, true, 'Share Precise Location'],
    [true, true, true, undefined],
  ])('with position %s, exact %s, messages %s asks to "%4$s"', async (always, exact, messages, button) => {
    setBasket({ deliverymode: 'pickup' });
    await service(always, exact, messages).requiredDineInConditionalChecks();
    expect(alert()?.button).toBe(button);
    // Either an alert opens or the order becomes dine-in, never both.
    expect(steps.some((step) => (step as string[])[0] === 'mode')).toBe(!button);
  });

  it('becomes a carry-out without a wait when the guest prefers that', async () => {
    setBasket({ deliverymode: 'pickup' });
    localStorage.setItem('selectedHandoffMode', 'dinein');
    await service(true, true, false).requiredDineInConditionalChecks();
    // `false` is the answer of the carry-out button. The callback returns nothing to await, hence
    // the `waitFor`; `slice(1)` passes over the alert itself.
    alert()!.callback!(false);
    await vi.waitFor(() => expect(steps.slice(1)).toEqual([['mode', 'pickup'], ['asap'], ['close', true]]));
    expect(localStorage.getItem('selectedHandoffMode')).toBeNull();
  });

  it('goes by what the phone says now, not by an earlier check', async () => {
    settingsStore.isMobileApp = true;
    const permissions = service(false, false, false);
    // The flags turn true only after 20 ms. A dialog that didn't wait for the check would still
    // see three times false and open an alert.
    vi.spyOn(permissions, 'performLocAndNotificationCheck').mockImplementation(async () => {
      await new Promise((resolve) => setTimeout(resolve, 20));
      service(true, true, true);
    });
    const { press } = await open('handoff', {}, '/order/finder');
    await press('Order.handoff_options.dinein');
    await press('Continue');
    await vi.waitFor(() => expect(steps.at(-1)).toEqual(['close', true]));
    expect(alert()).toBeUndefined();
  });
});
