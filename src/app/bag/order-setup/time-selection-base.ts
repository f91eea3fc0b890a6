import {
  type AfterViewInit,
  ChangeDetectorRef,
  Directive,
  EventEmitter,
  Injector,
  Input,
  type OnDestroy,
  type OnInit,
  Output,
  inject,
} from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { Platform } from '@ionic/angular/platform';
import { Subscription } from 'rxjs';
import { NoticeService } from '../../core/flows/notice-service';
import type { Basket } from '../../core/models/basket/basket';
import type { CalendarRange } from '../../core/models/stores/calendar-range';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { GlobalService } from '../../core/services/global-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { failureMessage } from '../../core/util/failures';
import { OffsetDate } from '../../core/util/time/offset-date';
import { isReadySoon } from '../../core/util/time/ready-times';
import { dialogScript } from '../../ui/dialog/dialog-script';
import type { TimeStep } from './mode-selection-base';
import { type DropdownDate, closingOpensDay, isSameMinute, isWithin, rangesOf, slotsByDay } from './time-slots';

/** What the wheel hands back: the option chosen in its one column. */
export interface PickerResult {
  selections: { text: string; value: DropdownDate | OffsetDate };
}

/**
 * Lets the guest choose when the order is to be ready: as soon as possible, or at a quarter of an hour in the store's opening
 * hours. ASAP goes to the basket when it is chosen; a later time only when the host asks for it, once the guest goes on.
 */
@Directive()
export abstract class TimeSelectionBase implements TimeStep, OnInit, AfterViewInit, OnDestroy {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly globalService = inject(GlobalService);
  protected readonly changeDetectorRef = inject(ChangeDetectorRef);
  protected readonly noticeService = inject(NoticeService);
  protected readonly platform = inject(Platform);
  protected readonly environment = settingsStore;
  protected readonly injector = inject(Injector);

  /** Hears whether the step may be left. */
  @Input() setValidationStatus?: (valid: boolean) => void;
  @Input() errMessage?: string;
  /** The choice, or what there is to choose from, is another one. */
  @Output() readonly valueChanged = new EventEmitter<true>();

  location: Restaurant | null = null;
  basket: Basket | null = null;
  /** Hours for orders that guests pick up. */
  businessHours: CalendarRange[] = [];
  deliveryHours: CalendarRange[] = [];

  asapChecked = false;
  laterChecked = false;
  asapIsAvailable = true;
  readonly laterIsAvailable = true;
  radioMode?: 'later';
  waitTimeLabel: string | [mode: string, time: string] = '';
  ready = false;

  dropdownDates: DropdownDate[] = [];
  selectedDateDropdownIndex: DropdownDate | null = null;
  selectedTimeDropdownIndex: OffsetDate | null = null;

  readonly modeForm = new FormGroup({
    asap: new FormControl(false, { nonNullable: true }),
    later: new FormControl(false, { nonNullable: true }),
  });
  readonly dateForm = new FormGroup({
    day: new FormControl<DropdownDate | null>(null),
    time: new FormControl<OffsetDate | null>(null),
  });

  /** Whether the store has taken the latest wish for ASAP; a later time must not overtake it. */
  asapTaken: Promise<boolean> = Promise.resolve(true);
  /** Changes of the basket leave a time alone that the guest has picked. */
  private picked = false;
  private drawn = false;
  protected readonly subscriptions = new Subscription();

  ngOnInit(): void {
    const { selectedLocation, basket } = this.appStateSelectors.snapshot;
    this.location = selectedLocation ?? null;
    this.basket = this.atStore(basket);
    this.followControls();
    this.readHours();
    this.validationStatusCallback(true);
    this.determineIfASAPAvailable();
    const asap = this.basket?.inASAPMode() ?? false;
    if (asap && this.asapIsAvailable) this.modeForm.controls.asap.setValue(true);
    else if (!asap) this.modeForm.controls.later.setValue(true);
    this.ready = true;
    this.subscriptions.add(this.appStateSelectors.basket.subscribe((latest) => this.followBasket(latest)));
  }

  ngAfterViewInit(): void {
    this.drawn = true;
    this.reportChange();
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  inASAPMode(): boolean {
    return this.asapChecked;
  }

  inLaterMode(): boolean {
    return this.laterChecked;
  }

  /** The guest pressed one of the two cards. */
  changed({ value, checked }: { value: string; checked: boolean }): void {
    this.modeForm.get(value)?.setValue(checked);
  }

  /** At the time wanted, unless another is given. */
  checkStoreIsOpen(store: Restaurant | null, time?: OffsetDate | string): boolean {
    if (!this.basket || !store?.calendars) return false;
    const instant = OffsetDate.from(time, store.utcoffset) ?? this.basket.getTimeWanted();
    return isWithin(rangesOf(store, this.basket.getCalendarKey()), instant);
  }

  /** "As soon as possible" is about now, whatever time the guest had wanted so far. */
  isOpenNow(): boolean {
    return this.checkStoreIsOpen(this.location, this.basket?.getCurrentTime());
  }

  determineIfASAPAvailable(): void {
    const { basket } = this;
    const mustBeAdvance = this.environment.deliveryMustBeAdvance && basket?.isInHouseDelivery();
    this.asapIsAvailable = this.isOpenNow() && isReadySoon(basket!) && !this.isTooBusy() && !mustBeAdvance;
    if (!this.asapIsAvailable) this.transitionToUnselectedTime();
  }

  getAcceptableOrderDates(): DropdownDate[] {
    const { basket, location, environment } = this;
    if (!basket || !location) return [];
    const now = basket.getCurrentTime();
    const ranges = this.hoursOfBasket();
    const advance = environment.deliveryMustBeAdvance && basket.isInHouseDelivery();
    const rules = {
      earliest: basket.getEarliestReadyTime(),
      afterOpening: location.acceptsordersbeforeopening ? 0 : environment.dosNotSupportOrdersAtOpeningOffset,
      beforeClosing: location.acceptsordersuntilclosing ? 0 : environment.dosNotSupportOrders2CloseOffset,
    };
    return slotsByDay(
      advance ? ranges.filter(({ start }) => !now.isSameDay(start)) : ranges,
      rules,
      (slot, range) => this.allowNewDayCreation(slot, range, ranges),
      now,
    );
  }

  /** Whether a time may stand for a day of its own in the list. */
  allowNewDayCreation(slot: OffsetDate, range: CalendarRange, ranges: CalendarRange[]): boolean {
    return closingOpensDay(slot, range, ranges, !!this.location?.acceptsordersbeforeopening);
  }

  preselectExistingDateTime(): void {
    const { basket } = this;
    // An order that waits for the guest's arrival carries a time that nobody has chosen.
    const wanted = basket?.inManualFireMode() ? null : basket?.timewanted;
    const date = wanted && this.dropdownDates.find(({ day }) => day.isSameDay(wanted));
    if (!date) return this.resetTimeSelection();
    this.select(date, date.times.find((time) => isSameMinute(time, wanted)) ?? null);
  }

  resetTimeSelection(): void {
    const [first] = this.dropdownDates;
    if (first) this.select(first, first.times[0]);
  }

  /** Has the basket wait for the chosen time. The guest reads why that failed, and the host hears it too. */
  async updateDeliveryTimeInBasket(): Promise<void> {
    const time = this.selectedTimeDropdownIndex;
    if (!this.selectedDateDropdownIndex || !time) return;
    await this.asapTaken;
    try {
      await this.appStateActions.setTimeWanted(time);
      this.validationStatusCallback(true);
    } catch (failure) {
      this.transitionToUnselectedTime();
      this.showError(failureMessage(failure, ''));
      throw failure;
    }
  }

  async changeBasketToASAP(): Promise<void> {
    this.asapTaken = this.appStateActions.setAsap().then(
      () => true,
      () => false, // the facade has recorded it
    );
    const taken = await this.asapTaken;
    if (!taken) this.changeBasketToASAPFail();
    else if (this.asapChecked) this.validationStatusCallback(true);
    this.reportChange();
  }

  changeBasketToASAPFail(): void {
    this.asapIsAvailable = false;
    this.transitionToUnselectedTime();
  }

  /** Later, at a time that the guest has yet to choose. */
  transitionToUnselectedTime(): void {
    this.radioMode = 'later';
    this.waitTimeLabel = 'Select a time';
    this.validationStatusCallback(false);
    this.setMode('later');
  }

  validationStatusCallback(valid: boolean): void {
    this.setValidationStatus?.(valid);
  }

  showError(message: string): void {
    this.noticeService.alert(message);
  }

  /** On phones days and times turn on a wheel. */
  useWheelPicker(): boolean {
    return this.environment.isMobileApp === true;
  }

  async openPicker(event: Event, kind: 'day' | 'time'): Promise<void> {
    event.preventDefault();
    const onPhone = this.platform.is('mobileweb') || this.platform.is('hybrid');
    if (!this.inLaterMode() || !onPhone) return;
    await this.showPicker(kind).catch(() => undefined); // the times stay as they are
  }

  async showPicker(kind: 'day' | 'time'): Promise<void> {
    const options =
      kind === 'day'
        ? this.offeredDates().map((date) => ({ text: date.label, value: date }))
        : (this.selectedDateDropdownIndex?.times ?? []).map((time) => ({ text: time.format('h:mm A'), value: time }));
    if (!options.length) return;
    const script = await dialogScript(import('./wheel-picker'));
    if (!script) return;
    const { day, time } = this.dateForm.value;
    const result = await this.injector.get(script.WheelPicker).choose(options, kind === 'day' ? day : time);
    if (result) this.handlePickerSelection(result, kind);
  }

  handlePickerSelection({ selections }: PickerResult, kind: 'day' | 'time'): void {
    this.dateForm.get(kind)!.setValue(selections.value);
  }

  /** As many days as the store plans ahead, and today. */
  offeredDates(): DropdownDate[] {
    return this.dropdownDates.slice(0, (this.location?.advanceorderdays ?? 0) + 1);
  }

  protected hoursOfBasket(): CalendarRange[] {
    return this.basket?.isDelivery() ? this.deliveryHours : this.businessHours;
  }

  /** Tells the host; not while this part is being drawn, when the host is too. */
  protected reportChange(): void {
    if (this.drawn) this.valueChanged.emit(true);
  }

  private readHours(): void {
    const { location, basket } = this;
    if (!location || !basket) return;
    this.businessHours = rangesOf(location, basket.getCalendarKey());
    if (location.canDeliver()) this.deliveryHours = rangesOf(location, location.getDeliveryMode());
  }

  private followControls(): void {
    const { asap, later } = this.modeForm.controls;
    const { day, time } = this.dateForm.controls;
    this.subscriptions.add(asap.valueChanges.subscribe((on) => this.chooseMode(on ? 'asap' : 'later')));
    this.subscriptions.add(
      later.valueChanges.subscribe((on) => this.chooseMode(on || !this.asapIsAvailable ? 'later' : 'asap')),
    );
    this.subscriptions.add(
      day.valueChanges.subscribe((date) => {
        this.selectedDateDropdownIndex = date;
        time.setValue(null); // it belonged to another day
      }),
    );
    this.subscriptions.add(
      time.valueChanges.subscribe((slot) => {
        this.selectedTimeDropdownIndex = slot;
        this.picked = true;
        this.reportChange();
      }),
    );
  }

  private chooseMode(mode: 'asap' | 'later'): void {
    this.setMode(mode);
    if (mode === 'asap') {
      this.waitTimeLabel = 'Checking....';
      void this.changeBasketToASAP();
    } else {
      this.transitionToUnselectedTime();
    }
    this.reportChange();
  }

  private setMode(mode: 'asap' | 'later'): void {
    this.asapChecked = mode === 'asap';
    this.laterChecked = mode === 'later';
    this.modeForm.setValue({ asap: this.asapChecked, later: this.laterChecked }, { emitEvent: false });
  }

  private followBasket(latest: Basket | null | undefined): void {
    this.basket = this.atStore(latest);
    this.determineIfASAPAvailable();
    const { basket } = this;
    if (basket && ((basket.inASAPMode() && this.asapIsAvailable) || basket.inLaterMode())) {
      this.waitTimeLabel = this.globalService.getWaitTimeLabel(this.location, basket, true);
      if (basket.inLaterMode()) this.validationStatusCallback(true);
    }
    this.offerTimes();
    this.reportChange();
  }

  /** A bag that was read later is ready later. What the guest has picked stays as long as it is on offer. */
  private offerTimes(): void {
    const { picked, selectedDateDropdownIndex: day, selectedTimeDropdownIndex: slot } = this;
    this.dropdownDates = this.getAcceptableOrderDates();
    const date = picked && day && this.dropdownDates.find((other) => other.day.isSameDay(day.day));
    const time = slot && date ? date.times.find((other) => isSameMinute(other, slot)) : null;
    if (!date || time === undefined) return this.preselectExistingDateTime();
    this.select(date, time);
    this.picked = true;
  }

  private select(date: DropdownDate, time: OffsetDate | null): void {
    this.dateForm.controls.day.setValue(date);
    this.dateForm.controls.time.setValue(time);
    this.picked = false;
  }

  /** Until when the store refuses ASAP; after a reload it is a text. */
  private isTooBusy(): boolean {
    const { orderVolumeErrorMoment, orderVolumeErrorStore } = this.appStateSelectors.snapshot;
    const stored: unknown = orderVolumeErrorMoment;
    if (!stored || orderVolumeErrorStore !== this.location?.id) return false;
    const moment = OffsetDate.from(stored, this.location?.utcoffset)!;
    if (!(stored instanceof OffsetDate)) this.appStateActions.setOrderVolumeErrorMoment(moment);
    return moment.isSameOrAfter(Date.now());
  }

  /** A basket without its store would read the times by the clock of the guest's device. */
  private atStore(basket: Basket | null | undefined): Basket | null {
    if (!basket) return null;
    return basket.restaurant || !this.location ? basket : basket.atStore(this.location);
  }
}
