/*
 * Checks the order-setup dialog and the service that opens it, with a store of app state but fake
 * actions and a fake modal controller. A small time step and a dialog drawn around it stand in for
 * a brand's own. The time step reports through its output, the dialog base turns that into an
 * enabled or disabled button, and baskets dispatched to the state decide which store is shown. The
 * last test goes through the service to the fake modal.
 */
import { Component, EventEmitter, type AfterViewInit, Output } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { Basket } from '../../core/models/basket/basket';
import { ModalOptions } from '../../core/models/screens/modal-options';
import { Restaurant } from '../../core/models/stores/restaurant';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { failureOf } from '../../../testing/failure-of';
import { CarouselComponent } from '../../ui/carousel/carousel-component';
import { ModeSelectionBase, type TimeStep } from './mode-selection-base';
import { SharedComponentService } from './shared-component-service';

@Component({ selector: 'time-step', template: '' })
class TimeStepComponent implements TimeStep, AfterViewInit {
  @Output() readonly valueChanged = new EventEmitter<true>();
  asapChecked = true;
  laterChecked = false;
  selectedTimeDropdownIndex: unknown = null;
  asapTaken = Promise.resolve(true);
  inASAPMode = () => this.asapChecked;
  inLaterMode = () => this.laterChecked;
  updateDeliveryTimeInBasket = async () => undefined;

  /**
   * Reports while the dialog is still being drawn. The dialog starts with `timeIsValid` false, so
   * without this report the button would stay disabled although ASAP is already chosen.
   */
  ngAfterViewInit(): void {
    this.valueChanged.emit(true);
  }
}

/**
 * The reference has to be called `#timeStep`, since the base queries it by that name. The content
 * waits for `loaded`, which the base sets only after the carousel has updated.
 */
@Component({
  template: `
    <app-carousel [options]="slideOpts">
      @if (loaded && currentMode === 'time') {
        <div>
          <h2>{{ selectedLocation?.name }}</h2>
          <button [disabled]="!timeIsValid">Continue</button>
          <time-step #timeStep (valueChanged)="onTimeValueChanged()" />
        </div>
      }
    </app-carousel>
  `,
  imports: [CarouselComponent, TimeStepComponent],
})
class DialogComponent extends ModeSelectionBase {}

const getLocation = vi.fn();
const modal = {
  present: async () => true,
  onWillDismiss: vi.fn(),
  onDidDismiss: async () => true,
  addEventListener: vi.fn(),
  removeEventListener: vi.fn(),
  remove: vi.fn(),
};
const create = vi.fn(async (_options: object) => modal);
const dismiss = vi.fn(async () => true);

beforeEach(() => {
  localStorage.clear();
  vi.clearAllMocks();
  TestBed.configureTestingModule({
    providers: [
      provideAppStore(),
      { provide: AppStateActions, useValue: { getLocation } },
      { provide: ModalController, useValue: { create, dismiss } },
    ],
  });
});

it('lets the guest go on with a time only', async () => {
  const fixture = TestBed.createComponent(DialogComponent);
  fixture.autoDetectChanges();
  await fixture.whenStable();
  const canContinue = () => !fixture.nativeElement.querySelector('button').disabled;
  const step = fixture.componentInstance.timeSelectionComponent as TimeStepComponent;
  expect(canContinue()).toBe(true);
  // The emitter calls the dialog synchronously, and `onTimeValueChanged` ends by drawing again, so
  // the button can be read at once. A time of 12:15 counts for nothing while neither mode is
  // chosen, and later mode without a time isn't enough either.
  const choose = (asapChecked: boolean, laterChecked: boolean, selectedTimeDropdownIndex: unknown) => {
    Object.assign(step, { asapChecked, laterChecked, selectedTimeDropdownIndex }).valueChanged.emit(true);
    return canContinue();
  };
  expect([choose(false, false, '12:15'), choose(false, true, null), choose(false, true, '12:15')]).toEqual([
    false,
    false,
    true,
  ]);
});

it('knows the store of the latest basket, whatever arrives last', async () => {
  let arrive!: (store: Restaurant) => void;
  const late = new Promise<Restaurant>((resolve) => (arrive = resolve));
  // The answers are used up in order: basket a waits for the late store, basket b brings its own
  // and asks for none, so the failure falls to basket c.
  getLocation.mockReturnValueOnce(late).mockRejectedValueOnce(new Error('offline'));
  const fixture = TestBed.createComponent(DialogComponent);
  fixture.autoDetectChanges();
  const setBasket = (basket: object) => TestBed.inject(StateDispatcher).dispatch('SET_BASKET', new Basket(basket));
  const expectStore = (name?: string) =>
    vi.waitFor(() => expect(fixture.componentInstance.selectedLocation?.name).toBe(name));
  setBasket({ id: 'a', vendorid: 1 });
  setBasket({ id: 'b', vendorid: 2, restaurant: new Restaurant({ id: 2, name: 'Harbor Street' }) });
  // Store 1 arrives after basket b has replaced a; `switchMap` has dropped that request by then,
  // so Harbor Street must stay.
  arrive(new Restaurant({ id: 1, name: 'Linden Grove' }));
  await late;
  await expectStore('Harbor Street');
  // The failed lookup becomes null in `storeOf`, which clears the previous store's name and keeps
  // the subscription alive.
  setBasket({ id: 'c', vendorid: 3 });
  await expectStore(undefined);
});

it('opens on the time step, and rejects with null when the guest closes the dialog', async () => {
  const service = TestBed.inject(SharedComponentService);
  const options = new ModalOptions({ default: { cssClass: 'wide' }, mobile: { cssClass: 'sheet' } });
  const open = (width: number) => {
    vi.stubGlobal('innerWidth', width);
    return service.showTimeModeSelection(null, true, undefined, DialogComponent, options);
  };
  // Data of false makes the service reject with null, as when the guest closes the dialog.
  modal.onWillDismiss.mockResolvedValueOnce({ data: { confirmed: true } }).mockResolvedValueOnce({ data: false });
  expect(await open(1024)).toEqual({ confirmed: true });
  expect(await failureOf(open(800))).toBeNull();
  vi.unstubAllGlobals();
  // The mode was passed as null, so 'time' is the service's default. The classes show that the
  // given options win over its own 'time-modal', by width: 1024 takes the default ones, 800 the
  // mobile ones.
  const props = { currentMode: 'time', beginOrderFlow: true };
  expect(create.mock.calls).toMatchObject([
    [{ cssClass: 'wide', componentProps: props }],
    [{ cssClass: 'sheet', componentProps: props }],
  ]);
});
