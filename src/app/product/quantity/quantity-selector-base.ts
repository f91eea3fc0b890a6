import {
  ChangeDetectorRef,
  Directive,
  EventEmitter,
  Input,
  type OnDestroy,
  type OnInit,
  Output,
  inject,
} from '@angular/core';
import type { FormGroup } from '@angular/forms';
import type { Subscription } from 'rxjs';

const MOST = 99;

/**
 * A quantity in steps of one. With a form control it steps that control's quantity; without one it holds the number itself and
 * reports each change, where a step below the minimum asks the host to remove the line.
 */
@Directive()
export abstract class QuantitySelectorBase implements OnInit, OnDestroy {
  private readonly cd = inject(ChangeDetectorRef);
  private controlChanges?: Subscription;

  @Input() value = 1;
  @Input() disabled = false;
  @Input() delete = true;
  @Input() control: FormGroup | null = null;
  /** The host's line. */
  @Input() productId: unknown;
  @Input() productName = '';
  /** Utensils are not removed by stepping down. */
  @Input() isUtensilSelector = false;
  @Output() readonly valueChanged = new EventEmitter<{ value: number; min: number; max: number }>();

  _min = 1;
  _max = MOST;

  @Input() set min(min: number | null | undefined) {
    this._min = min || 1;
  }

  @Input() set max(max: number | null | undefined) {
    this._max = Math.min(max || MOST, MOST);
  }

  ngOnInit(): void {
    this.controlChanges = this.control?.valueChanges.subscribe(() => {
      this.onChange();
      this.cd.markForCheck();
    });
  }

  ngOnDestroy(): void {
    this.controlChanges?.unsubscribe();
  }

  onChange(): void {
    if (this.control) this.value = this.control.value.quantity;
    this.valueChanged.emit({ value: this.value, min: this._min, max: this._max });
  }

  updateValue(event: Event, step: number): void {
    event.preventDefault();
    const next = (this.control ? this.control.value.quantity : this.value) + step;
    if (next > this._max || (next < this._min && (this.control || !this.delete))) return;
    if (this.control) {
      this.control.patchValue({ quantity: next, selected: next > 0 }); // reported by the control's own change
      if (this.control.value.quantity !== next) return; // refused by the rules of its group
    } else {
      this.value = next;
      this.onChange();
    }
    this.setQuantityAnnouncement(step, next);
  }

  /** For screen readers. */
  abstract setQuantityAnnouncement(step: number, quantity: number): void;
}
