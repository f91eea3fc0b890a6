/*
 * Shows a dine-in guest the message for the stage that the order has reached and, while that stage
 * is 'received', the buttons with which the guest reports back. It keeps no state of its own: a
 * click only emits through `tell`, and the view moves on when the parent binds new inputs.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { ArrivalAction } from './dine-in-arrival';
import type { OrderStage } from './order-stages';

/** What guests on their way to their table tell the restaurant, and what it tells them. */
@Component({
  selector: 'app-dine-in-status',
  imports: [TranslatePipe],
  template: `
    @switch (stage) {
      @case ('ready') {
        <h2>{{ 'Order.dinein_status.ready_message_' + (isSignedIn ? 'auth' : 'guest') | translate }}</h2>
        @if (isSignedIn) {
          <p>Head to the counter to get your order.<br />Come back soon!</p>
        } @else {
          <p>Head to the counter to pick it up<br />and dig in!</p>
        }
      }
      @case ('prepping') {
        <h2>Ready in <em>5-8 Minutes</em></h2>
        <p>{{ 'Order.dinein_status.prep_message' | translate }}</p>
      }
      @case ('received') {
        @if (isOnTheWay) {
          <h2>{{ 'Order.dinein_status.arrived_message' | translate }}</h2>
          <button type="button" class="btn--primary" aria-label="I'm here" (click)="tell.emit('IamHere')">
            {{ 'Order.dinein_status.i_am_here_cta' | translate }}
          </button>
        } @else {
          <h2>{{ 'Order.dinein_status.on_the_way_message_' + (isSignedIn ? 'auth' : 'guest') | translate }}</h2>
          <button type="button" class="btn--primary" aria-label="I'm On The Way" (click)="tell.emit('OnTheWay')">
            {{ 'Order.dinein_status.on_the_way_cta' | translate }}
          </button>
          <button
            type="button"
            class="btn--text-link"
            aria-label="I've Already Arrived"
            (click)="tell.emit('AlreadyArrived')"
          >
            {{ 'Order.dinein_status.already_arrived_link' | translate }}
          </button>
        }
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 10px;
      justify-items: center;
      text-align: center;
    }

    h2 {
      font-size: var(--text-h3);
    }

    em {
      color: var(--color-primary);
      font-style: normal;
    }

    .btn--primary {
      width: 100%;
      max-width: 460px;
      margin-top: 4px;
    }
  `,
})
export class DineInStatusComponent {
  /**
   * Must be bound, but may be null: no case matches then and nothing is drawn, as for a canceled
   * order.
   */
  @Input({ required: true }) stage!: OrderStage | null;
  /**
   * Only picks the wording, and only in 'ready' and before the guest has set out.
   */
  @Input() isSignedIn = false;
  /**
   * Read only in 'received', which `orderStage` gives both for a waiting order and for one whose
   * guest has set out. False offers 'OnTheWay' and 'AlreadyArrived', true leaves 'IamHere' alone.
   */
  @Input() isOnTheWay = false;
  /**
   * Until the parent answers by changing `isOnTheWay` or `stage`, the same buttons stay on screen.
   */
  @Output() readonly tell = new EventEmitter<ArrivalAction>();
}
