/*
 * Draws a two-button radio group and reports each press through `changed`, even of the button
 * already active. It never sets `current` itself, so highlight and slider move once the parent
 * passes the new value in.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import type { OrderType } from './order-begin-base';

/** How guests want to get their food, above a search for restaurants. Its label stands on the page around it. */
@Component({
  selector: 'app-order-type-choice',
  template: `
    <span class="slider" aria-hidden="true" [class]="current === 'delivery' ? 'slideRight' : 'slideLeft'"></span>
    @for (type of types; track type) {
      <button
        type="button"
        role="radio"
        [class.active]="type === current"
        [attr.aria-checked]="type === current"
        (click)="changed.emit(type)"
      >
        {{ type === 'delivery' ? 'Delivery' : isCateringMenu ? 'Carry-Out' : 'Order Ahead' }}
      </button>
    }
  `,
  styleUrl: './order-type-choice-component.scss',
  host: { class: 'segment', role: 'radiogroup' },
})
export class OrderTypeChoiceComponent {
  @Input({ required: true }) current!: OrderType;
  /**
   * Changes only the wording of the first button; what it emits stays 'carryout'.
   */
  @Input() isCateringMenu = false;
  @Output() readonly changed = new EventEmitter<OrderType>();

  /**
   * With 'waitlist' as `current` neither button is checked, and the slider rests left.
   */
  protected readonly types: OrderType[] = ['carryout', 'delivery'];
}
