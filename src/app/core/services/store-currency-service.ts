import { DestroyRef, Injectable, inject } from '@angular/core';
import { BehaviorSubject, distinctUntilChanged, map, type Observable } from 'rxjs';
import { settingsStore } from '../settings/settings-store';
import { AppStateSelectors } from '../state/app-state-selectors';

const US_DOLLAR = 'USD';

/** Whether the selected store's prices are in US or Canadian dollars. */
@Injectable({ providedIn: 'root' })
export class StoreCurrencyService {
  private readonly code = new BehaviorSubject(US_DOLLAR);
  readonly currencyCode$: Observable<string> = this.code.pipe(distinctUntilChanged());

  constructor() {
    const subscription = inject(AppStateSelectors)
      .selectedLocation.pipe(
        map((store) => (isCanadian(store?.country) ? (settingsStore.canadianCurrency ?? US_DOLLAR) : US_DOLLAR)),
      )
      .subscribe((code) => this.code.next(code));
    inject(DestroyRef).onDestroy(() => subscription.unsubscribe());
  }

  get currencyCode(): string {
    return this.code.value;
  }

  get currencyPrefix(): string {
    return this.currencyCode === settingsStore.canadianCurrency ? (settingsStore.canadianCurrencySymbol ?? 'CA$') : '$';
  }
}

function isCanadian(country: unknown): boolean {
  return !!country && country === settingsStore.canadianCode;
}
