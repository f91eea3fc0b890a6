import { Component, Input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { StoreCurrencyPipe } from '../../ui/currency/store-currency-pipe';
import type { CostLine } from '../bag-page/cost-lines';

/** What an order costs, line by line. */
@Component({
  selector: 'app-bill',
  imports: [StoreCurrencyPipe, TranslatePipe],
  template: `
    <dl>
      @for (cost of costs; track $index) {
        <div [class.saving]="cost.isDiscount" [class.total]="cost.isTotal">
          <dt>{{ cost.key ? (cost.key | translate) : cost.name }}</dt>
          <dd>{{ cost.isDiscount ? minus : '' }}{{ cost.amount | storeCurrency: store }}</dd>
        </div>
      }
    </dl>
  `,
  styleUrl: './bill-component.scss',
})
export class BillComponent {
  @Input({ required: true }) costs: CostLine[] = [];
  /** Whose money it is, where that may not be the selected store. */
  @Input() store?: Restaurant | null;
  /** What stands before a discount. */
  @Input() minus = '-';
}
