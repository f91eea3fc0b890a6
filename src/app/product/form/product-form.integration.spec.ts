/*
 * Orders products through the form service, the state actions and the selectors that TestBed
 * provides, with a running sandbox answering the requests. A test gets a form from `open`, changes
 * its controls, calls `addToBag` and then reads the bag from the state's snapshot. `sandbox` is
 * shared by the whole run and reset before each test, while `actions` and `selectors` are injected
 * anew. Nothing works before the location is loaded, since products and their modifiers are looked
 * up by it.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../testing/facade-providers';
import { RunningSandbox } from '../../../testing/running-sandbox';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import { AddMethod } from '../../core/models/enumerations';
import { findProductByProperty } from '../../core/models/menu/menu-search';
import type { Product } from '../../core/models/menu/product';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { type OptionControl, childrenOf } from './form-controls';
import type { ProductForm } from './product-form';
import { ProductFormService } from './product-form-service';

const LINDEN_GROVE = 1001;

let sandbox: RunningSandbox;
let actions: AppStateActions;
let selectors: AppStateSelectors;

/**
 * A function, because `selectors` is set only in `beforeEach` and the bag has to be read afresh
 * after an add.
 */
const state = () => selectors.snapshot;
const productNamed = (name: string): Product => findProductByProperty('name', name, state().selectedMenu)!;

async function open(product: Product, line?: BasketProduct): Promise<ProductForm> {
  const groups = await actions.getModifiers(state().selectedLocation!, product, false);
  const { selectedMenu } = state();
  return TestBed.inject(ProductFormService).productForm(product, groups, true, line ?? null, selectedMenu);
}

/** Picks like a guest who takes what comes first, until nothing is missing. */
function complete(form: ProductForm, node: OptionControl = form.productFormGroup): void {
  // A group that is valid from the start gets no picks, but the options it has by default are
  // still descended into.
  for (const group of childrenOf(node)) {
    for (const option of childrenOf(group)) {
      if (form.isValid(group)) break;
      if (!option.value.selected) option.patchValue({ selected: true });
    }
    // Filtered after the picking, because a pick can untick another option of the group.
    childrenOf(group)
      .filter(({ value }) => value.selected)
      .forEach((option) => complete(form, option));
  }
}

/**
 * Sorted, so that two lines compare equal whatever order their choices come in.
 */
const choicesOf = (line: BasketProduct) =>
  line.choices.map(({ choiceid, quantity }) => `${choiceid} ${quantity}`).sort();

beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

beforeEach(async () => {
  await sandbox.reset();
  TestBed.configureTestingModule({ providers: [...facadeProviders, provideTranslateService()] });
  actions = TestBed.inject(AppStateActions);
  selectors = TestBed.inject(AppStateSelectors);
  await actions.getLocation(LINDEN_GROVE);
});

it('puts every product of the menu into the bag at the price it shows, and opens it again as it was ordered', async () => {
  const products = state().selectedMenu!.categories.flatMap((category) => category.products ?? []);
  // Collected rather than asserted in the loop, so that one run names all products that differ.
  const wrong: unknown[] = [];
  for (const product of products.filter(({ availability }) => !availability?.isdisabled)) {
    const form = await open(product);
    complete(form);
    const { cost } = await form.calculateCostAndCalories();
    // A failed add becomes a value here and ends up in the report when no line is found.
    const answer = form.isAddable() ? await form.addToBag().catch((failure: unknown) => failure) : 'not addable';
    // The bag grows through the loop, so the last line of this product is the one just added.
    const line = state().basket?.products.findLast(({ productId }) => productId === product.id);
    if (!line) {
      wrong.push([product.name, answer]);
      continue;
    }
    const edited = await open(product, line);
    await edited.addToBag();
    const after = state().basket!.products.find(({ id }) => id === line.id)!;
    const facts = [line.totalcost, after.totalcost, choicesOf(after)];
    // The form's cost is for one product, hence the multiplication. Rounding removes
    // floating-point noise: 2.1 * 3 is 6.300000000000001 and becomes 6.3.
    const expected = [Number((cost * line.quantity!).toFixed(2)), line.totalcost, choicesOf(line)];
    if (JSON.stringify(facts) !== JSON.stringify(expected)) wrong.push([product.name, facts, expected]);
  }
  // With an empty menu the loop would find nothing wrong and the test would pass.
  expect(products.length).toBeGreaterThan(40);
  expect(wrong).toEqual([]);
}, 30_000);

it('leaves out of an edited line what the guest had left out', async () => {
  const burger = productNamed('Classic Burger');
  const form = await open(burger);
  const toppings = childrenOf(form.productFormGroup).find(({ value }) => value.description === 'Toppings')!;
  childrenOf(toppings).forEach((topping) => topping.patchValue({ selected: false }));
  form.productFormGroup.patchValue({ quantity: 2, recipient: 'Ida', specialinstructions: 'Well done' });
  await form.addToBag();
  const line = state().basket!.products[0];
  expect(line).toMatchObject({ quantity: 2, recipient: 'Ida', specialinstructions: 'Well done' });

  // Opened with the line, the form must show the toppings as unticked instead of returning to the
  // menu's defaults.
  const edited = await open(burger, line);
  expect(edited.productFormGroup.value).toMatchObject({
    quantity: 2,
    recipient: 'Ida',
    specialinstructions: 'Well done',
  });
  await edited.addToBag();
  expect(choicesOf(state().basket!.products[0])).toEqual(choicesOf(line));
});

it('adds what comes along with a product only as far as the bag lacks it', async () => {
  const crackers = () =>
    state()
      .basket!.products.filter(({ name }) => name === 'Oyster Crackers')
      .map(({ quantity, choices }) => [quantity, choices[0].name]);
  const add = async () => (await open(productNamed('Chili Bowl'))).addToBag();
  await add();
  expect(crackers()).toEqual([[2, 'Saltine']]);
  // The second bowl finds two crackers in the bag, so their quantity stays 2 instead of becoming
  // 4.
  await add();
  expect(crackers()).toEqual([[2, 'Saltine']]);
});

it('says that the product is in the bag when only what comes along has failed', async () => {
  // `skip: 1` spares the request that `open` makes for the bowl; the one for the crackers fails.
  await sandbox.fault({ path: '/api/olo/products/*/modifiers', status: 500, skip: 1 });
  const form = await open(productNamed('Chili Bowl'));
  // Must not reject: the form catches this failure and opens an alert instead.
  await form.addToBag();
  expect(state().basket!.products.map(({ name }) => name)).toEqual(['Chili Bowl']);
  expect(state().alertContent?.title).toContain('Error');
});

it('adds a suggestion without its options once more, with its defaults', async () => {
  const crackers = productNamed('Oyster Crackers');
  // Without groups the first request carries no choices. Once it is refused, the form fetches the
  // groups, rebuilds itself with their defaults and adds again, which makes the two requests
  // counted below.
  const form = TestBed.inject(ProductFormService).productForm(crackers, []);
  await form.addToBag(false, AddMethod.CROSS_SELL);
  expect(state().basket!.products.map(({ choices }) => choices[0].name)).toEqual(['Oyster']);
  expect(await sandbox.requests('POST', '/api/olo/baskets/*/products/batch')).toHaveLength(2);
});
