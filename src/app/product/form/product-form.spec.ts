/*
 * Checks the form's rules, errors, labels and totals on small menus built in memory, without any
 * server. `group` turns a string of letters into an option group, `formOf` builds a form around
 * it, `act` plays the guest's steps and `chosen` writes the outcome as a short string to compare.
 * Most of this relies on the form being subscribed: a change to a control then runs the rules
 * synchronously, so the result can be read right after the step. Tests that need a state the rules
 * would correct build the form without subscribing.
 */
import { BasketProduct } from '../../core/models/basket/basket-product';
import { OptionGroup } from '../../core/models/menu/option-group';
import { Product } from '../../core/models/menu/product';
import { type GroupValue, type OptionControl, childrenOf } from './form-controls';
import { ProductForm } from './product-form';

/**
 * Limits how many options are picked, whatever their quantities. A maximum of 0 sets no limit,
 * except that a mandatory group then holds one.
 */
type Rule = [min: number, max: number, mandatory: boolean];
/**
 * The first two numbers bound the quantity of one option, the last two the sum over the group.
 */
type Quantities = [minOfOne: number, maxOfOne: number, minInAll: number, maxInAll: number];

/**
 * Counts on through all tests, so that no two groups or options share an id; the form looks its
 * controls up by id.
 */
let lastId = 0;

/** Options are letters, in lower case when the menu chooses them. */
function group(letters: string, [minselects, maxselects, mandatory]: Rule, more: object = {}, quantities?: Quantities) {
  // Leaving the quantities out also turns `supportschoicequantities` off.
  const [minchoicequantity, maxchoicequantity, minaggregatequantity, maxaggregatequantity] = quantities ?? [0, 0, 0, 0];
  // `more` is spread last and so wins over the values above it, as where a label test sets
  // `maxaggregatequantity` alone. Options cost 1 and have 100 calories, which lets totals be
  // checked by counting picks.
  return new OptionGroup({
    ...{ id: ++lastId, minselects, maxselects, mandatory, supportschoicequantities: !!quantities },
    ...{ minchoicequantity, maxchoicequantity, minaggregatequantity, maxaggregatequantity },
    options: [...letters].map((letter) => ({
      ...{ id: ++lastId, name: letter.toUpperCase(), isdefault: letter !== letter.toUpperCase() },
      ...{ cost: 1, basecalories: 100, maxcalories: 0 },
    })),
    ...more,
  });
}

const meta = (key: string, value: string) => ({ metadata: [{ key, value }] });

const texts: Record<string, string> = {
  Choose: 'Choose',
  choose_up_to: 'Choose Up to',
  select_side_or_half_and_half: 'Sides',
};
/**
 * Looks up the last part of the key: "Common.Labels.choose_up_to" gives "Choose Up to". A key
 * without a text comes back as it is.
 */
const translateService = { instant: (key: string) => texts[key.split('.').at(-1)!] ?? key };

/**
 * The translate service is the only service given, which suffices for rules, labels and totals but
 * not for `addToBag`. Without a line the form opens as for a new product.
 */
function formOf(groups: OptionGroup[], line?: BasketProduct, subscribe = true): ProductForm {
  const form = new ProductForm({ translateService } as any);
  form.productForm(new Product({ id: 9, cost: 5, basecalories: 300 }), groups, subscribe, line);
  return form;
}

const groupsOf = (form: ProductForm) => childrenOf(form.productFormGroup);
const option = (parent: OptionControl, name: string) => childrenOf(parent).find(({ value }) => value.name === name)!;
/** "A2 B" for two of A and one of B. */
const chosen = (parent: OptionControl): string =>
  (parent.value as GroupValue).options
    .filter(({ selected, quantity }) => selected || quantity)
    .map(({ name, selected, quantity }) => `${selected ? '' : '!'}${name}${quantity === 1 ? '' : quantity}`)
    .join(' ');

/** "+A" ticks, "-A" unticks, "A2" sets a quantity as the quantity selector does. */
function act(parent: OptionControl, step: string): void {
  // Takes the first two characters of the step, so names are one letter and quantities one digit.
  // A tick sets `selected` alone and leaves the quantity to the rules; a quantity step patches
  // both at once, and 0 unticks.
  const [sign, name] = step;
  if (sign === '+' || sign === '-')
    option(parent, name)
      .get('selected')!
      .setValue(sign === '+');
  else option(parent, sign).patchValue({ quantity: Number(name), selected: Number(name) > 0 });
}

const several: Rule = [0, 0, false];
/**
 * Gives three columns of the table below. `most` is the limit of one side as well as the least and
 * the most in all, so the group wants exactly that many portions: with 2 the quantities are [1, 2,
 * 2, 2].
 */
const sides = (kind: string, value: string, most: number) =>
  [several, meta(kind, value), [1, most, most, most]] as [Rule, object, Quantities];

// The columns are title, letters, rule, further properties, quantities, steps and expected choice.
// For "spread over 6", `evenShares(4, 6, 6)` cuts 2, 1, 2, 1 and sorts them to 2, 2, 1, 1. For
// "halves: of four portions", A starts with 4, B takes half of it, and C takes half of A's
// remaining 2, which leaves A 1, B 2 and C 1.
it.each<[string, string, Rule, object, Quantities | undefined, string, string]>([
  ['one choice follows the other, there and back', 'aB', [1, 1, true], {}, undefined, '+B +A +B', 'B'],
  ['a mandatory group without limits holds one', 'AB', [0, 0, true], {}, undefined, '+A +B', 'B'],
  ['two of a mandatory pair can be picked', 'ABC', [2, 2, true], {}, undefined, '+A +B', 'A B'],
  ['the last choice of a required group stays', 'AB', [1, 3, false], {}, undefined, '+A +B -A -B', 'B'],
  ['an optional choice can be given up', 'AB', [0, 1, false], {}, undefined, '+A -A', ''],
  ['a choice given up and made again is one', 'AB', several, {}, undefined, '+A -A +A', 'A'],
  ['quantities: ticked is one, lowered to none unticks', 'AB', several, {}, [1, 3, 0, 3], '+A A2 +B B0', 'A2'],
  ['quantities: over the most of one', 'AB', several, {}, [1, 2, 0, 9], 'A2 A3', 'A2'],
  ['quantities: over the most in all', 'AB', several, {}, [1, 3, 0, 3], 'A3 +B', 'A3'],
  ['quantities: one option too many', 'AB', [0, 1, false], {}, [1, 3, 0, 3], 'A2 +B', 'B'],
  ['quantities: ticked is the least', 'AB', several, {}, [2, 6, 0, 6], '+A', 'A2'],
  ['quantities: below the least only on the way up', 'AB', several, {}, [2, 6, 0, 9], 'A1 B4 B3', 'A B4'],
  ['half and whole: one side is all', 'ABC', ...sides('sides', 'half-whole', 2), '+B', 'B2'],
  ['half and whole: two halves', 'ABC', ...sides('sides', 'half-whole', 2), '+B +A', 'A B'],
  ['half and whole: no third', 'ABC', ...sides('sides', 'half-whole', 2), '+B +A +C', 'A B'],
  ['half and whole: back to one', 'ABC', ...sides('sides', 'half-whole', 2), '+B +A -B', 'A2'],
  ['spread over 4', 'ABC', ...sides('distribute', 'auto', 4), '+C +B +A', 'A B2 C'],
  ['spread over 5', 'AB', ...sides('distribute', 'auto', 5), '+A +B', 'A3 B2'],
  ['spread over 6', 'ABCD', ...sides('distribute', 'auto', 6), '+A +B +C +D', 'A2 B2 C D'],
  [
    'spread: steps that were accepted are what a refused one goes back to',
    'AB',
    ...sides('distribute', 'auto', 3),
    '+A +B A1 B2 A2',
    'A B2',
  ],
  ['spread: a limit of 0 is none', 'AB', ...sides('distribute', 'auto', 0), '+A +B B3', 'A B3'],
  ['halves: the first is whole', 'ABC', ...sides('sides', 'half-side', 2), '+A A1', 'A2'],
  ['halves: the second shares', 'ABC', ...sides('sides', 'half-side', 2), '+A +B', 'A B'],
  ['halves: the third is refused', 'ABC', ...sides('sides', 'half-side', 2), '+A +B +C', 'A B'],
  ['halves: made whole, the other goes', 'ABC', ...sides('sides', 'half-side', 2), '+A +B B2', 'B2'],
  ['halves: of four portions', 'ABC', ...sides('sides', 'half-side', 4), '+A +B +C', 'A B2 C'],
])('%s', (_, letters, rule, more, quantities, steps, expected) => {
  const form = formOf([group(letters, rule, more, quantities)]);
  const [parent] = groupsOf(form);
  // Played one after the other, since a step starts from what the rules made of the one before.
  steps.split(' ').forEach((step) => act(parent, step));
  expect(chosen(parent)).toBe(expected);
  // What the rules write must also reach the value of the whole product, because price and bag
  // line are taken from there.
  expect(form.productFormGroup.value.modifiers[0]).toEqual(parent.value);
});

it('names what is chosen, and stops following when it is released', () => {
  const form = formOf([group('aB', [0, 1, true]), group('AB', several, {}, [1, 3, 0, 3])]);
  const [one, many] = groupsOf(form);
  act(one, '+B');
  act(many, 'A2');
  act(many, '+B');
  expect([one.value.subText, many.value.subText]).toEqual([['B'], ['2 x A', 'B']]);
  // From here a tick is just a tick: A gets no quantity and B is not released, hence "A0 B".
  form.killSubs();
  act(one, '+A');
  expect(chosen(one)).toBe('A0 B');
});

/**
 * Each choice is a group, the index of its option and a quantity. Called without any, it still
 * gives a line, which means something else to the form than no line at all.
 */
const ordered = (...choices: [OptionGroup, number, number][]) =>
  new BasketProduct({
    ...{ id: 77, productId: 9, quantity: 1 },
    choices: choices.map(([{ options }, index, quantity]) => ({ optionid: options[index].id, quantity })),
  });

it('opens with the defaults, the choices of a caller or those of the edited line', () => {
  // Not subscribed, so the result shows what building the form selects, before any rule has
  // reacted to a change.
  const open = (parent: OptionGroup, line?: BasketProduct) => chosen(groupsOf(formOf([parent], line, false))[0]);
  const optional = group('abC', several);
  const required = group('aB', [1, 1, true]);
  const kitchen = group('aB', several, meta('visibility', 'super-hidden'));
  const preset = group('aB', several);
  // A selection already present on the options takes the place of the default: B2, not A.
  Object.assign(preset.options[1], { selected: true, quantity: 2 });
  expect([optional, required, kitchen, preset].map((each) => open(each))).toEqual(['A B', 'A', 'A', 'B2']);
  // An edited line replaces the defaults, and a quantity of 0 counts as not chosen. Two groups
  // differ: the required one falls back to its default A when the line has no choice for it, and
  // the hidden one keeps its default beside the ordered B.
  expect([
    open(optional, ordered([optional, 2, 3])),
    open(optional, ordered([optional, 0, 0])),
    open(optional, ordered()), // the guest wanted none of them
    open(required, ordered()),
    open(kitchen, ordered([kitchen, 1, 1])),
  ]).toEqual(['C3', '', '', 'A', 'A B']);
});

it('lets guests change their mind where the rules want one choice, and blocks the rest of a full group', () => {
  const blocked = (rule: Rule, letters = 'aBC', quantities?: Quantities) => {
    const form = formOf([group(letters, rule, {}, quantities)]);
    const [parent] = groupsOf(form);
    const disabled = () => childrenOf(parent).map(({ value }) => value.disabled);
    const first = disabled();
    // Needs no await, as the validation runs before the promise is returned. Validating again must
    // leave the blocked options as they were on opening.
    void form.validateProduct(form.productFormGroup);
    expect(disabled()).toEqual(first);
    return first;
  };
  // The default A fills the group, so B and C are blocked while A stays free to be given up.
  expect(blocked([0, 1, false])).toEqual([null, true, true]);
  expect(blocked([0, 2, false], 'abC')).toEqual([null, null, true]);
  expect(blocked(several, 'abC', [1, 2, 2, 2])).toEqual([null, null, true]); // two sides share two portions
  // Nothing is blocked here. The first four rules hold one choice, which another pick may replace,
  // and the last has just one of its two.
  for (const rule of [
    [1, 1, true],
    [1, 1, false],
    [0, 1, true],
    [0, 0, true],
    [2, 2, true],
  ] as Rule[]) {
    expect(blocked(rule)).toEqual([null, null, null]);
  }
});

it('tells which rules are broken, down to the groups of chosen options only', () => {
  const errors = (rule: Rule, letters: string, quantities?: Quantities, counts: number[] = []) => {
    const parent = group(letters, rule, {}, quantities);
    counts.forEach((quantity, index) => Object.assign(parent.options[index], { selected: true, quantity }));
    // Left unsubscribed so that the rules cannot correct the broken quantities before they are
    // judged.
    const form = formOf([parent], undefined, false);
    // Has to come before the keys are read, because `isAddable` is what renews `customErrors`.
    expect(form.isAddable()).toBe(!groupsOf(form)[0].customErrors);
    return Object.keys(groupsOf(form)[0].customErrors ?? {}).join(' ');
  };
  expect(errors([1, 0, false], 'AB')).toBe('noSelection');
  expect(errors([2, 2, false], 'aB')).toBe('minSelects');
  expect(errors([0, 1, false], 'ab')).toBe('maxSelects');
  // One A is below the least of 2, four B are above the most of 3, and the 5 together exceed 4.
  expect(errors(several, 'AB', [2, 3, 0, 4], [1, 4])).toBe('maxChoiceQuantity minChoiceQuantity maxAggregateQuantity');
  expect(errors(several, 'AB', [1, 3, 3, 3], [1])).toBe('minAggregateQuantity');

  const salad = group('AB', several);
  salad.options[0].modifiers = [group('AB', [1, 1, true])];
  const form = formOf([salad]);
  // The group below A lacks its mandatory choice, but that does not count while A is not chosen.
  expect(form.isAddable()).toBe(true);
  const [parent] = groupsOf(form);
  act(parent, '+A');
  expect([form.isAddable(), form.hasNestedCustomErrors(option(parent, 'A'))]).toEqual([false, true]);
  act(parent, '-A');
  // `isAddable` is evaluated first and clears the errors below the option that was given up; the
  // second value depends on that.
  expect([form.isAddable(), form.hasNestedCustomErrors(parent)]).toEqual([true, false]);
});

it('copies a group to edit: the original learns of the choices when they are written back', async () => {
  const parent = group('AB', several, {}, [1, 3, 0, 3]);
  const nested = group('ab', several);
  parent.options[0].modifiers = [nested];
  const form = formOf([parent]);
  const [original] = groupsOf(form);
  act(original, 'A1');
  act(original, 'B2');
  act(childrenOf(option(original, 'A'))[0], '-A');
  const copy = form.copyFormControl(original);
  expect([chosen(copy), chosen(childrenOf(option(copy, 'A'))[0])]).toEqual(['A B2', 'B']);
  // B goes first: with B still at 2, raising A to 3 would exceed the 3 allowed in all.
  act(copy, 'B0');
  act(copy, 'A3');
  expect([chosen(copy), chosen(original)]).toEqual(['A3', 'A B2']);
  // Cloned, so that original and copy share no objects. The whole value arrives in one patch, and
  // the rules must accept A3 although the original held two B until then.
  original.patchValue(structuredClone(copy.value));
  expect([chosen(original), original.value.subText]).toEqual(['A3', ['3 x A']]);
  act(original, '+B');
  expect(chosen(original)).toBe('A3'); // the rules hold on the page as before
});

// An explanation text wins, then the half-and-whole metadata, then the number. A required group
// says "Choose" when its most is below 2 or equals its minimum: [2, 2, true] gives "Choose 2",
// whereas [1, 3, false] gives "Choose Up to 3". Without limits the number of options is the most.
it.each<[string, OptionGroup]>([
  ['Choose 1', group('AB', [0, 0, true])],
  ['Choose Up to 6', group('AB', several, { maxaggregatequantity: 6 })],
  ['Choose Up to 4', group('ABCD', several)],
  ['Choose 2', group('ABC', [2, 2, true])],
  ['Choose Up to 3', group('ABC', [1, 3, false])],
  ['Choose 1', group('ABC', [0, 1, true])],
  ['Choose Up to 3', group('ABCD', [1, 0, true], {}, [1, 3, 3, 3])],
  ['Any two', group('AB', several, { explanationtext: 'Any two' })],
  ['Sides', group('AB', several, meta('sides', 'half-whole'))],
])('labels a group "%s"', (label, parent) => {
  const form = formOf([parent]);
  expect(form.howManyCanBeSelectedLabel(groupsOf(form)[0])).toBe(label);
});

it('counts price and calories of one product, half sides for half', async () => {
  const form = formOf([group('AB', ...sides('sides', 'half-whole', 2)), group('AB', several)]);
  const [halves, extras] = groupsOf(form);
  const totals = async () => {
    const { cost, baseCalories, maxCalories } = await form.calculateCostAndCalories();
    return [cost, baseCalories, maxCalories];
  };
  act(halves, '+A');
  // Must leave the totals alone, as they are for one product.
  form.productFormGroup.patchValue({ quantity: 3 });
  // A as a whole side is two portions. The price counts both, 5 + 2 = 7, while the calories count
  // each as half, 300 + 50 + 50 = 400.
  expect(await totals()).toEqual([7, 400, 400]);
  act(halves, '+B');
  act(extras, '+A');
  // Halves of A and B come to the same as the whole A did, so the extra alone raises the totals,
  // by 1 and by 100 calories.
  expect(await totals()).toEqual([8, 500, 500]);
});
