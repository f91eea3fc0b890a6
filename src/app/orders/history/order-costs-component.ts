/*
 * Draws the costs of a placed order as a list of labels and amounts. Nothing is stored: the getter
 * works the lines out from the order whenever the template is checked, and a line without a
 * translation key shows its plain name.
 */
import { ChangeDetectionStrategy, Component, Input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { CostLine } from '../../bag/bag-page/cost-lines';
import { Basket } from '../../core/models/basket/basket';
import type { Order } from '../../core/models/orders/order';
import { StoreCurrencyPipe } from '../../ui/currency/store-currency-pipe';
import { orderCosts } from '../confirmation/order-costs';

/** What a placed order has cost, as far as it is known. */
@Component({
  selector: 'app-order-costs',
  imports: [StoreCurrencyPipe, TranslatePipe],
  template: `
    <dl>
      @for (cost of costs; track $index) {
        <dt>{{ cost.key ? (cost.key | translate) : cost.name }}</dt>
        <dd>{{ cost.isDiscount ? '-' : '' }}{{ cost.amount | storeCurrency: order.restaurant }}</dd>
      }
    </dl>
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto;
      gap: 6px 12px;
      margin: 0;
      padding-top: 14px;
      border-top: 1.5px solid var(--color-gray-200);
    }

    dd {
      margin: 0;
      text-align: right;
    }

    dt:last-of-type,
    dd:last-of-type {
      font-weight: 800;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OrderCostsComponent {
  @Input({ required: true }) order!: Order;

  /**
   * Under OnPush a new order object brings a new calculation, while changing the same order in
   * place does not by itself.
   */
  protected get costs(): CostLine[] {
    // orderCosts works on a basket, so the order is wrapped in one; a missing tip counts as 0.
    return orderCosts(new Basket(this.order), this.order.tip ?? 0);
  }
}
