import { Pipe, type PipeTransform, inject } from '@angular/core';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { StoreCurrencyService } from '../../core/services/store-currency-service';

const formats: Record<string, Intl.NumberFormat> = {};

/**
 * An amount in the money of the selected store: `{{ product.cost | storeCurrency }}`. Impure, since the store may change
 * while the amount stays. The browser formats it: the framework's formatter would come with the first download.
 */
@Pipe({ name: 'storeCurrency', pure: false })
export class StoreCurrencyPipe implements PipeTransform {
  private readonly storeCurrencyService = inject(StoreCurrencyService);

  /** Null for an empty value, which shows as nothing. A placed order names its own store. */
  transform(value: number | string | null | undefined, store?: Restaurant | null): string | null {
    if (value == null || value === '') return null;
    const currency = this.storeCurrencyService.codeAt(store);
    formats[currency] ??= new Intl.NumberFormat('en-US', { style: 'currency', currency });
    return formats[currency].format(Number(value));
  }
}
