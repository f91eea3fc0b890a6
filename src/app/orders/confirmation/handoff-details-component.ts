import { Component, EventEmitter, Input, Output } from '@angular/core';
import { NgTemplateOutlet } from '@angular/common';
import { TranslatePipe } from '@ngx-translate/core';
import type { Order } from '../../core/models/orders/order';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { addressText } from '../../core/util/addresses/address-text';
import { PhonePipe } from '../../core/util/forms/phone-pipe';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { MODE_DINE_IN } from './order-stages';

/** Where the order is handed over, how to get there, and what to do there. */
@Component({
  selector: 'app-handoff-details',
  imports: [NgTemplateOutlet, PhonePipe, SvgIconComponent, TranslatePipe],
  templateUrl: './handoff-details-component.html',
  styleUrl: './handoff-details-component.scss',
})
export class HandoffDetailsComponent {
  @Input({ required: true }) order!: Order;
  @Input() store: Restaurant | null = null;
  /** The order is archived or canceled: nothing is left to do. */
  @Input() isOver = false;
  @Output() readonly callStore = new EventEmitter<void>();
  @Output() readonly openDirections = new EventEmitter<void>();

  protected readonly formatAddress = addressText;

  protected get isDineIn(): boolean {
    return this.order.deliverymode === MODE_DINE_IN;
  }

  protected get title(): { icon: string; text: string } {
    if (this.isDineIn) return { icon: 'dine-in-16', text: 'Dine-In Details' };
    if (this.order.isDelivery()) return { icon: 'delivery-16', text: 'Delivery Details' };
    return { icon: 'carry-out-16', text: 'Carry-out Details' };
  }

  protected showDirections(event: Event): void {
    event.preventDefault(); // the phone app opens pages in its own way
    this.openDirections.emit();
  }
}
