/*
 * Checks the menu searches, calorie labels and basket matching of `ProductService` on small
 * hand-made data. Only the translation service is replaced; the settings store is the shared one,
 * so a test that changes it has to put it back.
 */
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { BasketProduct } from '../models/basket/basket-product';
import { Menu } from '../models/menu/menu';
import { OptionGroup } from '../models/menu/option-group';
import { settingsStore } from '../settings/settings-store';
import { ProductService } from './product-service';

let service: ProductService;

beforeEach(() => {
  // Returns the last part of the key, so "Common.Labels.adds" reads "adds" in the expected labels.
  const translateService = { instant: (key: string) => key.split('.').pop() };
  TestBed.configureTestingModule({ providers: [{ provide: TranslateService, useValue: translateService }] });
  service = TestBed.inject(ProductService);
});

const menu = new Menu({
  categories: [
    {
      id: 1,
      name: 'Drinks',
      products: [{ id: 10, metadata: [{ key: 'display', value: 'featured' }] }],
      subCategories: [{ id: 2, name: 'Cold', products: [{ id: 11 }] }],
    },
    {
      id: 3,
      name: 'Sides',
      products: [
        {
          id: 12,
          metadata: [
            { key: 'nutritional-icon-1', value: 'vegan' },
            { key: 'nutritional-icon-2', value: 'new' },
          ],
        },
      ],
    },
  ],
});

it('searches a menu to any depth', () => {
  // Product 10 sits beside a subcategory and is expected not to be found by this search, though
  // the category search below does find its holder. The text '12' fails because the comparison is
  // strict.
  expect([10, 11, 12, '12'].map((id) => ProductService.findProductByProperty('id', id, menu)?.id)).toEqual([
    undefined,
    11,
    12,
    undefined,
  ]);
  // A category counts only for products it holds itself: 11 gives the inner category 2, not its
  // parent 1.
  expect([10, 11, 99].map((id) => service.findProductCategoryById('id', id, menu)?.id)).toEqual([1, 2, undefined]);
  expect(service.findCategoryById('slug', 'cold', menu)?.id).toBe(2);
  expect(service.getFeatured(menu).map(({ id }) => id)).toEqual([10]);
  expect(ProductService.findProductByProperty('id', 1, null)).toBeNull();
  settingsStore.nutritionalIconMapping = { vegan: 'V' };
  // An icon without a mapping keeps its place as undefined, so the result lines up with the
  // metadata entries.
  expect(service.findNutritionalIcons(menu.getProductById(12)!)).toEqual(['V', undefined]);
  delete settingsStore.nutritionalIconMapping;
});

it('finds an option below a group before one of the next group', () => {
  const groups = [
    { options: [{ id: 1, modifiers: [{ options: [{ id: 2, name: 'nested' }] }] }] },
    { options: [{ id: 2, name: 'later' }] },
  ];
  expect(
    ProductService.findOptionByProperty(
      'id',
      2,
      groups.map((group) => new OptionGroup(group)),
    )?.name,
  ).toBe('nested');
});

// Zero counts as absent when children are left out, hence no label in the last row.
it.each([
  [{ basecalories: 80 }, '+80 cal.', 'adds 80 Cal.'],
  [{ basecalories: 80, maxcalories: 200 }, '+80 - 200 cal.', 'adds 80 - 200 cal.'],
  [{ basecalories: 0, maxcalories: 0 }, null, null],
])('labels the calories of %o', (value, compact, long) => {
  expect([service.getSubLabel({ value }, false, true), service.getSubLabel({ value })]).toEqual([compact, long]);
});

// With children counted, zero still gets a label, and it takes the minus sign because only sums
// above zero get a plus.
it.each([
  [-50, '-50 cal.', 'removes -50 cal.'],
  [0, '-0 cal.', 'removes 0 cal.'],
  [120, '+120 cal.', 'adds 120 cal.'],
])('labels an option with %i calories below it', (calories, compact, long) => {
  const options = [
    { selected: true, basecalories: calories },
    { selected: false, basecalories: 999 },
  ];
  // Neither 999 may count: one option isn't selected, the other is in a group that opens as its
  // own dialog. The sum is therefore 0 plus `calories`.
  const dialog = {
    metadata: [{ key: 'layout', value: 'render-children-modal' } as any],
    options: [{ selected: true, basecalories: 999 }],
  };
  const node = { value: { basecalories: 0, modifiers: [{ options }, dialog] } };
  expect([service.getSubLabel(node, true, true), service.getSubLabel(node, true)]).toEqual([compact, long]);
});

it('finds the line that a request has made', () => {
  const line = (id: number, ...optionids: number[]) =>
    new BasketProduct({
      id,
      productId: 8,
      quantity: 1,
      choices: optionids.map((optionid) => ({ optionid, quantity: 1 })),
    });
  const lines = [line(1, 5, 6), line(2, 6, 5), line(3, 5), line(4)];
  const request = (...choices: object[]) => new BasketProduct({ productid: 8, quantity: 1, choices });
  // The first choice names no quantity and so accepts whatever the line has.
  expect(service.findProduct(request({ choiceid: 5, name: 'Bun' }, { choiceid: 6, quantity: 1 }), lines)?.id).toBe(2);
  expect(service.findProduct(request({ choiceid: 7 }), lines)).toBeNull();
});
