/*
 * Tests how the choices of a single item are read and carried over to its combo. The first test
 * covers buildChoicesDisplay alone. The second builds the same option groups twice with different
 * ids, passes the single item's choices through chosenOptions and lets takeOver apply them to a
 * real form of the combo.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../testing/facade-providers';
import { OptionGroup } from '../../core/models/menu/option-group';
import { Product } from '../../core/models/menu/product';
import { childrenOf } from '../../product/form/form-controls';
import { ProductFormService } from '../../product/form/product-form-service';
import { buildChoicesDisplay, chosenOptions, takeOver } from './combo-choices';

/**
 * The position of a name serves as its option id, so the test can turn an id back into the name.
 */
const line = (names: string) => ({
  choices: names.split(' ').map((name, index) => ({ optionid: index, name })),
});

// In the first row "Extra" becomes the level of Cheese, Onion goes because "None" follows it, and
// Pickle, with no level behind it, keeps its own name. The last row is a line with a single
// choice, which is kept even though its name is a level.
it.each([
  ['Cheese Extra Onion None Pickle', 'Cheese:Extra Pickle:Pickle'],
  ['Pickle Onion', 'Pickle:Pickle Onion:Onion'],
  ['Extra', 'Extra:Extra'],
])('names what a line holds: %s', (names, expected) => {
  const all = names.split(' ');
  const shown = buildChoicesDisplay(line(names) as any).map(({ optionid, name }) => `${all[Number(optionid)]}:${name}`);
  expect(shown.join(' ')).toBe(expected);
});

/** The chain's id is the second number; the first differs between the single item and its combo. */
const option = (id: number, chainoptionid: number, name: string, isdefault = false, modifiers: any[] = []) => ({
  id,
  chainoptionid,
  optiongroup_id: Math.floor(id / 100),
  name,
  isdefault,
  modifiers,
});
const group = (id: number, rules: object, options: object[]) => ({
  id,
  minselects: 0,
  maxselects: 0,
  supportschoicequantities: 0,
  ...rules,
  options,
});
/**
 * Exactly one amount has to be chosen, and "Extra" has the chain id after that of "Regular": 30
 * and 31 for Lettuce.
 */
const amount = (id: number, chain: number) =>
  group(id, { minselects: 1, maxselects: 1 }, [
    option(id * 100, chain, 'Regular', true),
    option(id * 100 + 1, chain + 1, 'Extra'),
  ]);
/**
 * The number given shifts the ids but not the chain ids: Wheat is 1001 in groupsOf(10) and 2001 in
 * groupsOf(20), with chain id 2 in both.
 */
const groupsOf = (first: number) =>
  [
    group(first, { maxselects: 1, mandatory: true }, [
      option(first * 100, 1, 'Brioche', true),
      option(first * 100 + 1, 2, 'Wheat'),
    ]),
    group(first + 1, {}, [
      option(first * 100 + 100, 3, 'Lettuce', true, [amount(first + 5, 30)]),
      option(first * 100 + 101, 4, 'Tomato', true, [amount(first + 6, 40)]),
      option(first * 100 + 102, 5, 'Onion', true, [amount(first + 7, 50)]),
    ]),
  ].map((source) => new OptionGroup(source));

it('makes the combo as the single item was made: each topping in its own amount', () => {
  TestBed.configureTestingModule({ providers: [...facadeProviders, provideTranslateService()] });
  // Wheat, Lettuce with "Extra" and Tomato with "Regular", which chosenOptions turns into the
  // chain ids 2, 3, 31, 4 and 40. Onion is missing on purpose.
  const choices = [
    { optionid: 1001, name: 'Wheat' },
    { optionid: 1100, name: 'Extra' },
    { optionid: 1101, name: 'Regular' },
  ];
  const form = TestBed.inject(ProductFormService).productForm(new Product({ id: 1 }), groupsOf(20), true);
  takeOver(form, childrenOf(form.productFormGroup), chosenOptions(groupsOf(10), choices));

  const chosen = (groups: any[]): string[] =>
    groups.flatMap(({ options }) =>
      options.filter((entry: any) => entry.selected).flatMap((entry: any) => [entry.name, ...chosen(entry.modifiers)]),
    );
  // The defaults would give Brioche, a regular Lettuce and an Onion, so a form that was left as it
  // was fails here.
  expect(chosen(form.productFormGroup.value.modifiers).join(' ')).toBe('Wheat Lettuce Extra Tomato Regular');
  form.killSubs();
});
