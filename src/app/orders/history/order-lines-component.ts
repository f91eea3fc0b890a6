/*
 * Lists the food of an order by name, with price, choices and quantity where the inputs allow
 * them. `namesOnly` hides everything but the names and so outranks `showPrices`. The choices are
 * picked by the function that the bag's cards use.
 */
import { ChangeDetectionStrategy, Component, Input } from '@angular/core';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import { shownChoices } from '../../bag/basket-card/basket-row';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { StoreCurrencyPipe } from '../../ui/currency/store-currency-pipe';

/** The food on the card of a past or a favourite order. */
@Component({
  selector: 'app-order-lines',
  imports: [StoreCurrencyPipe],
  template: `
    <ul class="lines">
      @for (line of lines; track $index) {
        <li>
          <p class="name">{{ line.name }}</p>
          @if (!namesOnly) {
            @if (showPrices && line.totalcost !== null) {
              <p class="price">{{ line.totalcost | storeCurrency: store }}</p>
            }
            @let choices = shownChoices(line);
            @if (choices.length) {
              <p class="choices">
                @for (choice of choices; track $index) {
                  <span> {{ choice.name }}{{ $last ? '' : ',' }}</span>
                }
              </p>
            }
            <p class="choices">Qty: {{ line.quantity }}</p>
          }
        </li>
      }
    </ul>
  `,
  styles: `
    .lines {
      display: grid;
      gap: 10px;
      padding-top: 14px;
      border-top: 1.5px solid var(--color-gray-200);
    }

    li {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto;
      gap: 1px 12px;
    }

    .name,
    .price {
      font-weight: 750;
    }

    .choices {
      grid-column: 1 / -1;
      overflow-wrap: anywhere;
      color: var(--color-gray-600);
      font-size: var(--text-p3);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OrderLinesComponent {
  /**
   * A template can reach only members of its component, so the imported function is held in a
   * field.
   */
  protected readonly shownChoices = shownChoices;

  /**
   * Lines are tracked by position, so the same product may occur twice. Under OnPush, pass a new
   * array to show a change.
   */
  @Input({ required: true }) lines: BasketProduct[] = [];
  @Input() namesOnly = false;
  /**
   * A line that costs 0 still shows its price, since only null hides it.
   */
  @Input() showPrices = false;
  /** Whose money the prices are in. */
  @Input() store?: Restaurant | null;
}
