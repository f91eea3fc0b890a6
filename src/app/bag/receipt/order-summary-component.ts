/*
 * Shows an order's handoff mode, place and time as a short list of sentences, all derived from the
 * basket and the store on each rendering. It keeps no state and changes nothing itself: a click on
 * a link only emits an event, and the parent does the rest and passes in a new basket.
 * `atCheckout` decides which parts are links and how mode and time are worded.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Basket } from '../../core/models/basket/basket';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { isReadySoon } from '../../core/util/time/ready-times';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { orderAddress } from '../order-setup/order-address';

/**
 * Keyed by the basket's `deliverymode`. `option` is the end of a translation key, and `dispatch`
 * shares that of `delivery`, so both read the same to the guest.
 */
const HANDOFFS: Record<string, { icon: string; option: string }> = {
  pickup: { icon: 'carry-out-16', option: 'pickup' },
  curbside: { icon: 'carry-out-16', option: 'curbside' },
  drivethru: { icon: 'carry-out-16', option: 'drivethru' },
  dinein: { icon: 'dine-in-16', option: 'dinein' },
  delivery: { icon: 'delivery-16', option: 'delivery' },
  dispatch: { icon: 'delivery-16', option: 'delivery' },
};

/** How, where and when the guest gets the order. In the bag each can be changed, at the checkout only how. */
@Component({
  selector: 'app-order-summary',
  imports: [SvgIconComponent, TranslatePipe],
  template: `
    <ul>
      @if (basket.reopenedOrder) {
        <li><svg type="info-24"></svg>{{ 'Order.reopened_order' | translate }}</li>
      }
      @if (handoff; as handoff) {
        <li>
          <svg [type]="handoff.icon"></svg>
          <span>
            {{ (isCateringMenu ? 'Order.you_are_ordering_catering_for' : 'Order.you_are_ordering_for') | translate }}
            <a class="link" href="/order/my-bag" (click)="ask(changeMode, $event)">
              {{ 'Order.handoff_options.' + handoff.option | translate }}
            </a>
          </span>
        </li>
      }
      <li>
        <svg type="map-pin-24"></svg>
        <span>
          {{ (basket.isDelivery() ? 'Common.Labels.To' : 'Common.Labels.From') | translate }}
          @if (atCheckout) {
            <b>{{ address }}</b>
          } @else {
            <a class="link text-on-kiosk" href="/order/my-bag" (click)="ask(changePlace, $event)">{{ address }}</a>
          }
        </span>
      </li>
      @if (basket.deliverymode !== 'dinein') {
        <li>
          <svg type="time-16"></svg>
          <span>
            {{ 'Order.order_time_is' | translate }}
            @if (atCheckout) {
              <b>{{ time }}</b>
            } @else {
              <a class="link" href="/order/my-bag" (click)="ask(changeTime, $event)">{{ time }}</a>
            }
          </span>
        </li>
      } @else if (atCheckout) {
        <li>
          <svg type="time-16"></svg>
          <span>{{ 'Order.handoff_instructions.dinein_time_message' | translate }}</span>
        </li>
      }
    </ul>
  `,
  styles: `
    ul {
      display: grid;
      gap: 2px;
    }

    li {
      display: flex;
      align-items: center;
      gap: 12px;
      min-height: 44px;
    }

    .icon {
      flex: none;
      color: var(--color-primary);
      font-size: 22px;
    }
  `,
})
export class OrderSummaryComponent {
  @Input({ required: true }) basket!: Basket;
  @Input({ required: true }) store!: Restaurant;
  /**
   * Ready wording from the parent, shown whenever the time isn't ASAP. Left empty, the sentence
   * ends without a time.
   */
  @Input() laterTime = '';
  @Input() isCateringMenu = false;
  @Input() atCheckout = false;
  /**
   * The three events carry no value; they only say which part the guest wants to change.
   */
  @Output() readonly changeMode = new EventEmitter<void>();
  @Output() readonly changePlace = new EventEmitter<void>();
  @Output() readonly changeTime = new EventEmitter<void>();

  /** A link in the middle of a sentence breaks with it, which a button can't; it leads nowhere. */
  protected ask(change: EventEmitter<void>, event: Event): void {
    // Without this the browser would follow the link's `href` and leave the page.
    event.preventDefault();
    change.emit();
  }

  /** The checkout doesn't name drive-through. */
  protected get handoff(): { icon: string; option: string } | undefined {
    // A missing mode or one that the table lacks gives undefined too, and the template then leaves
    // out the whole line.
    return this.atCheckout && this.basket.isDriveThru() ? undefined : HANDOFFS[this.basket.deliverymode ?? ''];
  }

  protected get address(): string {
    return orderAddress(this.basket, this.store);
  }

  /** At the checkout, a delivery says when the driver comes: within five minutes around the estimate. */
  protected get time(): string {
    // ASAP mode alone isn't enough: when the order can't be ready soon, the guest is told the
    // later time instead.
    if (!this.basket.inASAPMode() || !isReadySoon(this.basket)) return this.laterTime;
    // An estimate of 30 reads "28-33 minutes". A missing one or 0 falls back to "ASAP", which also
    // keeps a range like -2-3 from showing.
    const minutes = this.basket.leadtimeestimateminutes;
    return this.atCheckout && this.basket.isDelivery() && minutes ? `${minutes - 2}-${minutes + 3} minutes` : 'ASAP';
  }
}
