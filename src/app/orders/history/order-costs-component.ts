import { ChangeDetectionStrategy, Component, Input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Order } from '../../core/models/order';
import { StoreCurrencyPipe } from '../../ui/currency/store-currency-pipe';

/** What a placed order has cost, as far as it is known. */
@Component({
  selector: 'app-order-costs',
  imports: [StoreCurrencyPipe, TranslatePipe],
  template: `
    <dl>
      @for (cost of costs; track $index) {
        <dt>{{ cost[0] | translate }}</dt>
        <dd>{{ cost[1] | storeCurrency }}</dd>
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

  protected get costs(): [label: string, amount: number][] {
    const { subtotal, tip, fees, salestax, total } = this.order;
    const costs: [string | null | undefined, number | null | undefined][] = [
      ['Common.Labels.Subtotal', subtotal],
      ['Common.Labels.Tip', tip],
      ...(fees ?? []).map(({ description, amount }): [typeof description, typeof amount] => [description, amount]),
      ['Common.Labels.Tax', salestax],
      ['Common.Labels.order_total', total],
    ];
    return costs.filter((cost): cost is [string, number] => !!cost[0] && cost[1] != null);
  }
}
