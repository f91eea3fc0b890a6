/*
 * Adds to the stepping of its base class when the two buttons are blocked, what they are called
 * and what a screen reader hears after a step. A press goes through `press`, which drops it at a
 * limit and otherwise hands it to `updateValue`; that calls back into `setQuantityAnnouncement`
 * once the quantity has changed. The number announced is remembered, so that `ngOnChanges` can
 * tell when the host sets another one.
 */
import { Component, Input, type OnChanges, type SimpleChanges, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { groupOf } from '../form/form-controls';
import { isUsedUp } from '../form/group-rules';
import { QuantitySelectorBase } from './quantity-selector-base';

@Component({
  selector: 'app-custom-quantity-selector',
  imports: [SvgIconComponent],
  templateUrl: './custom-quantity-selector-component.html',
  styleUrl: './custom-quantity-selector-component.scss',
})
export class CustomQuantitySelectorComponent extends QuantitySelectorBase implements OnChanges {
  private readonly translateService = inject(TranslateService);

  @Input() condensed = false;

  quantityAnnouncement = '';
  private announced?: number;

  /** The host has taken a step back: the guest kept the line, or the store refused. */
  ngOnChanges({ value }: SimpleChanges): void {
    // Says something only if a step was announced and the host now gives a different number. After
    // a step from 1 to 0, a host value of 0 stays silent and a return to 1 is announced.
    if (!value || !this.value || this.announced === undefined || this.announced === this.value) return;
    // Forgotten, so that later values from the host stay silent until the next step.
    this.announced = undefined;
    const words = { name: this.quantityContextName, quantity: this.value };
    this.quantityAnnouncement = this.translateService.instant('Common.Labels.quantity_stands', words);
  }

  get quantityContextName(): string {
    return this.productName || this.control?.value.name || '';
  }

  get decreaseQuantityAriaLabel(): string {
    return this.quantityContextName ? `Decrease quantity for ${this.quantityContextName}` : 'Decrease Quantity';
  }

  get increaseQuantityAriaLabel(): string {
    return this.quantityContextName ? `Increase quantity for ${this.quantityContextName}` : 'Increase Quantity';
  }

  /**
   * With a control the choice's own minimum counts and an unselected choice can't be stepped.
   * Without one, the minimum blocks only where the line can't be removed by stepping down.
   */
  get cannotDecrease(): boolean {
    const choice = this.control?.value;
    if (choice) return !choice.selected || choice.quantity === choice.minchoicequantity;
    return this.disabled || (this.value === this._min && (!this.delete || this.isUtensilSelector));
  }

  /**
   * A used-up group blocks the step even if the choice is below its own maximum. A
   * `maxchoicequantity` of 0 or none sets no limit here; `updateValue` still stops at `_max`.
   */
  get cannotIncrease(): boolean {
    const choice = this.control?.value;
    const group = this.control && groupOf(this.control);
    if (group && isUsedUp(group.value)) return true;
    if (choice) return !choice.selected || (!!choice.maxchoicequantity && choice.quantity === choice.maxchoicequantity);
    return this.disabled || this.value === this._max;
  }

  /** At its limit a button is only marked as disabled: one that is so would drop the focus. */
  protected press(event: Event, step: number): void {
    if (step < 0 ? this.cannotDecrease : this.cannotIncrease) event.preventDefault();
    else this.updateValue(event, step);
  }

  override setQuantityAnnouncement(step: number, quantity: number): void {
    this.announced = quantity;
    // Without a name this is an empty string, and the sentence reads "Increased quantity. Right
    // now it's 3."
    const product = this.quantityContextName && ` for ${this.quantityContextName}`;
    this.quantityAnnouncement = `${step < 0 ? 'Decreased' : 'Increased'} quantity${product}. Right now it's ${quantity}.`;
  }
}
