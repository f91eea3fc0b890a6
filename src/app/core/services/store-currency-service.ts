/*
 * Turns the country of the selected store into a currency code and keeps the latest in a subject.
 * The stream and the synchronous getters both read that subject, while a store passed in by the
 * caller is judged directly by the same rule. The symbol is then chosen by comparing the code with
 * the configured Canadian currency.
 */
import { DestroyRef, Injectable, inject } from '@angular/core';
import { BehaviorSubject, distinctUntilChanged, map, type Observable } from 'rxjs';
import type { Restaurant } from '../models/stores/restaurant';
import { settingsStore } from '../settings/settings-store';
import { AppStateSelectors } from '../state/app-state-selectors';

const US_DOLLAR = 'USD';

/** Whether the selected store's prices are in US or Canadian dollars. */
@Injectable({ providedIn: 'root' })
export class StoreCurrencyService {
  /**
   * Holds US dollars from the start, so the getters have an answer before any store is selected.
   */
  private readonly code = new BehaviorSubject(US_DOLLAR);
  readonly currencyCode$: Observable<string> = this.code.pipe(distinctUntilChanged());

  constructor() {
    const subscription = inject(AppStateSelectors)
      .selectedLocation.pipe(map(currencyOf))
      .subscribe((code) => this.code.next(code));
    inject(DestroyRef).onDestroy(() => subscription.unsubscribe());
  }

  get currencyCode(): string {
    return this.code.value;
  }

  get currencyPrefix(): string {
    return this.prefixAt(null);
  }

  /** Of the given store, such as that of an earlier order; without one, of the selected store. */
  codeAt(store: Restaurant | null | undefined): string {
    return store ? currencyOf(store) : this.currencyCode;
  }

  prefixAt(store: Restaurant | null | undefined): string {
    return this.codeAt(store) === settingsStore.canadianCurrency
      ? (settingsStore.canadianCurrencySymbol ?? 'CA$')
      : '$';
  }
}

function currencyOf(store: Restaurant | null | undefined): string {
  // The country is tested first because canadianCode may be unset: otherwise undefined would equal
  // undefined and a store without a country would count as Canadian.
  const isCanadian = !!store?.country && store.country === settingsStore.canadianCode;
  return isCanadian ? (settingsStore.canadianCurrency ?? US_DOLLAR) : US_DOLLAR;
}
