/*
 * Shows a strip with a button for the handoff mode and, where there is an address, a link to the
 * restaurant finder. Both texts are derived from the basket and store inputs through handoffOf and
 * addressOf on each check, so nothing is kept here. With OnPush, a basket changed in place does
 * not by itself refresh the strip; a new reference does.
 */
import { ChangeDetectionStrategy, Component, EventEmitter, Input, Output, booleanAttribute } from '@angular/core';
import { RouterLink } from '@angular/router';
import type { Basket } from '../../core/models/basket/basket';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { addressOf, handoffOf } from './order-place';

/** How and where the order is handed over. */
@Component({
  selector: 'app-order-strip',
  imports: [RouterLink, SvgIconComponent],
  template: `
    <button type="button" class="mode" aria-haspopup="dialog" (click)="changeMode.emit()">
      <svg [type]="handoff.icon"></svg>{{ wide ? 'Ordering ' : '' }}{{ handoff.label }}
      <span class="sr-only">Change order type and pickup options</span>
    </button>
    @if (address) {
      <a class="place text-on-kiosk" routerLink="/order/finder">
        <svg type="map-pin-16"></svg><span>{{ address }}</span>
        <span class="sr-only not-on-kiosk"
          >Change {{ basket.isDelivery() ? 'delivery address' : 'pickup location' }}</span
        >
      </a>
    }
  `,
  styleUrl: './order-strip-component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OrderStripComponent {
  @Input({ required: true }) basket!: Basket;
  @Input({ required: true }) store!: Restaurant;
  /**
   * The bare attribute counts as true and the string "false" as false. When set, the label reads
   * "Ordering Delivery" instead of "Delivery".
   */
  @Input({ transform: booleanAttribute }) wide = false;
  /**
   * The strip opens nothing itself: the parent has to listen and show the dialog that the button
   * announces.
   */
  @Output() readonly changeMode = new EventEmitter<void>();

  get handoff(): { icon: string; label: string } {
    return handoffOf(this.basket);
  }

  /**
   * An empty string removes the whole link, not just its text, so a drive-thru order has no way to
   * the finder from here.
   */
  get address(): string {
    return addressOf(this.basket, this.store);
  }
}
