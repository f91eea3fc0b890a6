/*
 * Switches the selected store through real state dispatches and checks that the symbol and the
 * stream of codes follow its country.
 */
import { TestBed } from '@angular/core/testing';
import { settingsStore } from '../settings/settings-store';
import { StateDispatcher } from '../state/state-dispatcher';
import { provideAppStore } from '../state/store/provide-app-store';
import { StoreCurrencyService } from './store-currency-service';

it('prices follow the country of the selected store', () => {
  Object.assign(settingsStore, { canadianCode: 'CA', canadianCurrency: 'CAD' });
  localStorage.clear();
  TestBed.configureTestingModule({ providers: [provideAppStore()] });
  const service = TestBed.inject(StoreCurrencyService);
  const select = (country?: string) =>
    TestBed.inject(StateDispatcher).dispatch('SET_LOCATION', country ? { country } : null);
  const codes: string[] = [];
  service.currencyCode$.subscribe((code) => codes.push(code));
  expect(service.currencyPrefix).toBe('$');
  select('CA');
  select('CA');
  expect(service.currencyPrefix).toBe('CA$');
  select();
  // The first USD is the subject's start value, the second CA adds nothing because equal codes in
  // a row are dropped, and clearing the selection brings USD back.
  expect(codes).toEqual(['USD', 'CAD', 'USD']);
});
