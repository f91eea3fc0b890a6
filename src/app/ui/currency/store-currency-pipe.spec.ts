/*
 * Checks that amounts are formatted in the selected store's currency, and that one pipe follows a
 * change of store.
 */
import { TestBed } from '@angular/core/testing';
import { settingsStore } from '../../core/settings/settings-store';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { StoreCurrencyPipe } from './store-currency-pipe';

it('shows amounts in the money of the selected store', () => {
  Object.assign(settingsStore, { canadianCode: 'CA', canadianCurrency: 'CAD' });
  // Comes before the store is set up, so that no location kept by an earlier test can decide the
  // currency.
  localStorage.clear();
  TestBed.configureTestingModule({ providers: [provideAppStore(), StoreCurrencyPipe] });
  const pipe = TestBed.inject(StoreCurrencyPipe);
  // Zero is an amount and gets formatted; null and the empty string give null.
  expect([0, '12.5', 1234.5, null, ''].map((value) => pipe.transform(value))).toEqual([
    '$0.00',
    '$12.50',
    '$1,234.50',
    null,
    null,
  ]);
  TestBed.inject(StateDispatcher).dispatch('SET_LOCATION', { country: 'CA' });
  expect(pipe.transform(5)).toBe('CA$5.00');
});
