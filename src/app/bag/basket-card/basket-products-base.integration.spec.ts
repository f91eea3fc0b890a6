/*
 * Runs BasketProductsBase against a sandbox server and the app's real state, in one long test
 * whose steps build on each other: quick quantity changes, a failing request, a declined removal
 * and a product missing from the menu.
 */
import { Directive } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../testing/facade-providers';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { Menu } from '../../core/models/menu/menu';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { BasketProductsBase } from './basket-products-base';
import { ChangeDetectorRef } from '@angular/core';

/**
 * An empty subclass, listed as a provider below so that TestBed can create it without a template.
 */
@Directive()
class Lines extends BasketProductsBase {}

const CHILI = { productid: 1_001_027, quantity: 1, choices: [] };

let sandbox: RunningSandbox;
beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

it('sends only the last of quick steps, and shows what the bag holds when one fails', async () => {
  await sandbox.reset();
  // Angular supplies a ChangeDetectorRef to things that live in a view; there is none here, so a
  // stub takes its place.
  const view = { provide: ChangeDetectorRef, useValue: { markForCheck: () => undefined } };
  TestBed.configureTestingModule({ providers: [...facadeProviders, provideTranslateService(), view, Lines] });
  const actions = TestBed.inject(AppStateActions);
  const state = () => TestBed.inject(AppStateSelectors).snapshot;
  const line = () => state().basket!.products[0];
  const lines = TestBed.inject(Lines);
  await actions.getLocation(1001);
  await actions.addToBasket([CHILI]);

  // Started without waiting in between; the last value shows before the server has answered.
  const steps = [2, 3, 4].map((value) => lines.changeQuantity(line(), { value, min: 1 }));
  expect(lines.quantityOf(line())).toBe(4);
  await Promise.all(steps);
  expect(line().quantity).toBe(4);
  const sent = await sandbox.requests('PUT', '/api/olo/baskets/*/products/batch');
  // Leaves room for the first step to go out by itself, but not for one request per step.
  expect(sent.length).toBeLessThan(3);

  await sandbox.fault({ method: 'PUT', path: '/api/olo/baskets/*/products/batch', status: 503 });
  await lines.changeQuantity(line(), { value: 5, min: 1 });
  expect([lines.quantityOf(line()), state().alertContent?.title]).toEqual([4, 'Common.Labels.Alert']);

  // A value of 3 under a minimum of 4 means removal: the line shows 0 while the alert asks, and
  // the answer false brings back the 4.
  const removal = lines.changeQuantity(line(), { value: 3, min: 4 });
  expect(lines.quantityOf(line())).toBe(0);
  state().alertContent!.callback!(false);
  await removal;
  expect([lines.quantityOf(line()), line().quantity]).toEqual([4, 4]);

  // Only the menu of the bag's own store can tell that a product is gone.
  const menuOf = (id: number) => new Menu({ id, categories: [{ id: 1, name: 'Drinks', products: [] }] });
  Object.assign(lines, { order: state().basket, location: state().selectedLocation, menu: menuOf(1002) });
  await lines.validateProductsStillExist();
  expect(line()).toBeDefined();
  // The same empty menu under the bag's own store id now removes the line, and the alert names it.
  // This comes last, since no line is left afterwards.
  lines.menu = menuOf(1001);
  await lines.validateProductsStillExist();
  expect([line(), state().alertContent?.description]).toEqual([undefined, [expect.stringContaining('Chili')]]);
});
