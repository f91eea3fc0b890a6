import { CurrencyPipe } from '@angular/common';
import { Pipe, type PipeTransform, inject } from '@angular/core';
import { StoreCurrencyService } from '../../core/services/store-currency-service';

/**
 * An amount in the money of the selected store: `{{ product.cost | storeCurrency }}`. Impure, since the store may change
 * while the amount stays.
 */
@Pipe({ name: 'storeCurrency', pure: false })
export class StoreCurrencyPipe implements PipeTransform {
  private readonly storeCurrencyService = inject(StoreCurrencyService);
  private readonly formatter = new CurrencyPipe('en-US');

  /** Null for an empty value, which shows as nothing. */
  transform(value: number | string | null | undefined, display = 'symbol', digits?: string, locale?: string) {
    return this.formatter.transform(value, this.storeCurrencyService.currencyCode, display, digits, locale);
  }
}
