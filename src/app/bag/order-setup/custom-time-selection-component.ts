/*
 * Lets the guest choose when an order is to be ready, on top of the form, the day list and the
 * selection state of `TimeSelectionBase`. `isCateringMenuTimeMode` decides in each override
 * whether the base's answer or the catering one counts. For catering, two form controls stand for
 * the day card and the time card, and their changes run through `showCateringCards`, which reports
 * them. A day picked in the popover goes to `onDateChange`, which fills the day, opens the time
 * card and sets a first time. The labels read `storeStartTime`, so the day list has to be built
 * before they can name a time.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, Input, type OnInit } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import type { CalendarRange } from '../../core/models/stores/calendar-range';
import type { OffsetDate } from '../../core/util/time/offset-date';
import { CustomCheckboxCardBoxComponent } from '../../product/options/custom-checkbox-card-box-component';
import { dialogScript } from '../../ui/dialog/dialog-script';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { prepHours } from '../bag-page/checkout-checks';
import { TimeSelectionBase } from './time-selection-base';
import { type DropdownDate, slotsByDay } from './time-slots';

/**
 * Ten characters that sort as text in the order of the days, which the bounds and the cut in
 * `openPopover` both use.
 */
const DATE = 'YYYY-MM-DD';

/** When the order is to be ready: now or later today; for catering, a date and a time. */
@Component({
  selector: 'app-custom-time-selection',
  imports: [CustomCheckboxCardBoxComponent, NgTemplateOutlet, ReactiveFormsModule, SvgIconComponent, TranslatePipe],
  templateUrl: './custom-time-selection-component.html',
  styleUrl: './custom-time-selection-component.scss',
})
export class CustomTimeSelectionComponent extends TimeSelectionBase implements OnInit {
  @Input() isCateringMenuTimeMode = false;
  /** Hours that the kitchen needs for this order. */
  @Input() neededPrepTimerHrs?: number | null;

  laterDayChecked = true;
  laterTimeChecked = false;
  /**
   * Stays undefined outside catering, hence the optional calls on it.
   */
  cateringModeForm?: FormGroup<Record<'later_day' | 'later_time', FormControl<boolean>>>;
  storeStartTime?: OffsetDate;
  minDate?: string;
  maxDate?: string;

  override ngOnInit(): void {
    super.ngOnInit();
    // After the base, whose `resetTimeSelection` and `subscriptions` it uses.
    if (this.isCateringMenuTimeMode) this.prepareCatering();
  }

  override inASAPMode(): boolean {
    return !this.isCateringMenuTimeMode && super.inASAPMode();
  }

  override inLaterMode(): boolean {
    return this.isCateringMenuTimeMode ? this.laterDayChecked || this.laterTimeChecked : super.inLaterMode();
  }

  override getAcceptableOrderDates(): DropdownDate[] {
    const dates = this.isCateringMenuTimeMode
      ? this.getAcceptableOrderDatesCatering()
      : super.getAcceptableOrderDates();
    // Set as a side effect of building the list; undefined when no day is left.
    this.storeStartTime = dates[0]?.times[0];
    return dates;
  }

  getAcceptableOrderDatesCatering(): DropdownDate[] {
    const { basket } = this;
    if (!basket) return [];
    // Null, undefined and 0 are all replaced by hours worked out from the subtotal. The result
    // stays in the input, so a later call reuses it unless it is 0.
    this.neededPrepTimerHrs ||= prepHours(basket.subtotal ?? 0);
    const ranges = this.hoursOfBasket();
    const now = basket.getCurrentTime();
    const dates = slotsByDay(ranges, {}, (slot, range) => this.allowNewDayCreation(slot, range, ranges), now);
    return this.preparePickupTime(dates, now.add(this.neededPrepTimerHrs, 'hour'));
  }

  /** Leaves out what is too soon for the kitchen. */
  preparePickupTime(dates: DropdownDate[], cutOff: OffsetDate): DropdownDate[] {
    // With a cut-off of 16:00, 15:45 goes and 16:00 stays. Days left without times go too, so each
    // remaining day has a first time. The dates are copied, not changed in place.
    return dates
      .map((date) => ({ ...date, times: date.times.filter((time) => time.isSameOrAfter(cutOff)) }))
      .filter(({ times }) => times.length);
  }

  /** Few minutes of haste, a few of patience. */
  getLeadTimeEstimate(): string {
    const lead = this.basket?.leadtimeestimateminutes ?? 0;
    // A lead of 10 gives "8-13". `Math.abs` keeps the minus sign out: a lead of 0, or none, gives
    // "2-3".
    return `Est. ${Math.abs(lead - 2)}-${Math.abs(lead + 3)} min`;
  }

  /** The first hours that had begun when the order could be ready. */
  getNextDayOpenTime(): CalendarRange | undefined {
    const { basket, location } = this;
    if (!basket || !location) return undefined;
    // A delivery first looks for hours of its own mode. Failing that, the bag's calendar key
    // counts, and then the business hours.
    const ofMode = basket.isDelivery() ? location.getHoursFrom(basket.deliverymode!) : null;
    const calendar = ofMode ?? location.getHoursFrom(basket.getCalendarKey()) ?? location.getBusinessHours();
    const ready = basket.getEarliestReadyTime();
    return calendar?.ranges?.find(({ start }) => start?.isSameOrBefore(ready));
  }

  /** Empty when the store has no time to offer. */
  getFormattedReadyTime(): string {
    const { basket, storeStartTime: first } = this;
    if (!basket || !first) return '';
    const now = basket.getCurrentTime();
    if (now.isSameDay(first)) return first.format('[Today] hh:mm a');
    // On a Tuesday, a first time on Wednesday reads "Tomorrow", and one on Friday has the name of
    // the weekday.
    return first.format(now.add(1, 'day').isSameDay(first) ? '[Tomorrow] hh:mm a' : 'dddd hh:mm a');
  }

  protected get closedUntil(): string {
    return this.getNextDayOpenTime() && !this.isOpenNow() ? this.getFormattedReadyTime() : '';
  }

  protected get asapDescription(): string | undefined {
    // Compares with the label's literal text, four dots included; if that wording changes, this
    // has to change with it.
    const isChecking = this.waitTimeLabel.includes('Checking....');
    const shows = this.asapChecked && this.asapIsAvailable && !this.basket?.isEmpty() && !isChecking;
    return shows ? this.getLeadTimeEstimate() : undefined;
  }

  /** The store takes no orders for later. */
  protected get laterIsDisabled(): boolean {
    const { location } = this;
    // Both are needed: the 'advance' time mode and online ordering. Without a location, later is
    // disabled.
    const takesLater = location?.supportedtimemodes?.includes('advance') && location.supportsonlineordering;
    return !this.laterIsAvailable || !takesLater;
  }

  protected get laterLabel(): string {
    const date = this.selectedDateDropdownIndex ?? this.dropdownDates[0];
    const isToday = !date || this.basket?.getCurrentTime().isSameDay(date.day);
    return `Common.Labels.${isToday ? 'Later_Today' : 'Later'}`;
  }

  /** The day of the times below, when that isn't today and there is no field that shows it. */
  protected get laterDay(): string | undefined {
    const date = this.selectedDateDropdownIndex;
    const isShown = !this.laterChecked || this.environment.canSelectFutureDay;
    return isShown || !date || this.basket?.getCurrentTime().isSameDay(date.day) ? undefined : date.label;
  }

  protected get handoffWord(): string {
    return this.basket?.isDelivery() ? 'Delivery' : 'Pickup';
  }

  cateringTimeModeChanged({ value, checked }: { value: string; checked: boolean }): void {
    // `value` is the name of the control. Setting it fires `valueChanges`, which brings the cards
    // up to date; an unknown name does nothing.
    this.cateringModeForm?.get(value)?.setValue(checked);
  }

  /** The date stays chosen when its card is pressed; the card has taken its tick away by itself. */
  protected keepTick(card: CustomCheckboxCardBoxComponent): void {
    this.changeDetectorRef.detectChanges();
    // Written directly, because the bound value was true before and after, and Angular doesn't
    // write an unchanged binding again.
    card.checked = this.laterDayChecked;
  }

  async openPopover(event: Event): Promise<void> {
    event.preventDefault(); // the field lies in the label of its card
    this.setMinAndMaxDates();
    const value = this.selectedDateDropdownIndex?.day.format(DATE);
    const script = await dialogScript(import('./date-picker'));
    if (!script) return;
    const picked = await this.injector
      .get(script.DatePicker)
      .choose(event, { value, min: this.minDate, max: this.maxDate });
    // Cuts off a time of day, should the calendar add one: "2025-03-08T00:00:00" becomes
    // "2025-03-08". Closing without a pick leaves the form alone.
    if (picked) this.onDateChange(picked.slice(0, DATE.length));
  }

  onDateChange(picked: string): void {
    // The calendar is bounded only by its first and last day. With the 4th and the 6th on offer,
    // the 5th can be picked too; it matches nothing and clears the day.
    const date = this.dropdownDates.find(({ day }) => day.format(DATE) === picked) ?? null;
    this.dateForm.controls.day.setValue(date);
    if (!date) return;
    this.cateringTimeModeChanged({ value: 'later_time', checked: true });
    this.dateForm.controls.time.setValue(date.times[0]);
  }

  setMinAndMaxDates(): void {
    const days = this.dropdownDates.map(({ day }) => day.format(DATE)).sort();
    this.minDate = days[0];
    this.maxDate = days.at(-1);
  }

  private prepareCatering(): void {
    const later_day = new FormControl(false, { nonNullable: true });
    const later_time = new FormControl(false, { nonNullable: true });
    this.cateringModeForm = new FormGroup({ later_day, later_time });
    // Any change of the day control closes the time card, whichever value it takes.
    this.subscriptions.add(later_day.valueChanges.subscribe(() => this.showCateringCards(false)));
    this.subscriptions.add(later_time.valueChanges.subscribe((on) => this.showCateringCards(on)));
    this.resetTimeSelection();
  }

  private showCateringCards(time: boolean): void {
    this.laterDayChecked = true;
    this.laterTimeChecked = time;
    this.reportChange();
  }
}
