/*
 * Prepares what the receipt's template needs: whether there are products to list, and the lines of
 * the bill. Both are derived from the inputs whenever Angular reports a changed binding, so they
 * are never set from outside. The order alone can supply products, but the bill needs a basket.
 */
import { Component, EventEmitter, Input, type OnChanges, Output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { CostLine } from '../../bag/bag-page/cost-lines';
import { CustomBasketCardComponent } from '../../bag/basket-card/custom-basket-card-component';
import { BillComponent } from '../../bag/receipt/bill-component';
import { ReceiptComponent } from '../../bag/receipt/receipt-component';
import type { Basket } from '../../core/models/basket/basket';
import type { Menu } from '../../core/models/menu/menu';
import type { Order } from '../../core/models/orders/order';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { orderCosts } from './order-costs';

/** What was ordered, and what it cost. */
@Component({
  selector: 'app-order-receipt',
  imports: [BillComponent, CustomBasketCardComponent, ReceiptComponent, SvgIconComponent, TranslatePipe],
  templateUrl: './order-receipt-component.html',
  styleUrl: './order-receipt-component.scss',
})
export class OrderReceiptComponent implements OnChanges {
  @Input({ required: true }) order!: Order;
  /**
   * While this is null, the bill stays empty and the products can only come from the order.
   */
  @Input() basket: Basket | null = null;
  @Input() tip = 0;
  @Input() menu: Menu | null = null;
  @Input() store: Restaurant | null = null;
  /** Set for an order that the address names. */
  @Input() selectedOrderID?: string;
  /** The order can become a favourite. */
  @Input() hasFavorite = false;
  @Input() saved = false;
  @Output() readonly favorite = new EventEmitter<void>();

  protected costs: CostLine[] = [];
  protected hasProducts = false;

  /**
   * Angular calls this before the first rendering and again after an input gets a new value. A
   * basket or order changed in place keeps its reference and does not trigger it, so the parent
   * has to bind a new object to refresh the bill.
   */
  ngOnChanges(): void {
    const { basket, order, tip } = this;
    this.hasProducts = !!order.products?.length || !!basket?.products.length;
    // A basket without products gives no lines at all, rather than a bill with a total of 0.
    this.costs = basket?.products.length ? orderCosts(basket, tip) : [];
  }
}
