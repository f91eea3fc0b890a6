/*
 * Checks the functions that turn a basket line into what the bag shows: which choices are named
 * and how, where the row's links lead, and which lines stay out of the list. The models are built
 * by hand, so neither Angular's injector nor a server is needed. In the tables the case's name
 * comes first, then the input and what is expected of it.
 */
import { BasketProduct } from '../../core/models/basket/basket-product';
import { Category } from '../../core/models/menu/category';
import { Menu } from '../../core/models/menu/menu';
import { OptionGroup } from '../../core/models/menu/option-group';
import { Restaurant } from '../../core/models/stores/restaurant';
import { isHiddenInBag, rowView, shownChoices, unseenOptions } from './basket-row';

/**
 * The slug decides whether the line counts as a combo, whose first choice is cut off. Without it
 * the list is taken whole.
 */
const lineOf = (names: (string | undefined)[], category_slug?: string) =>
  new BasketProduct({ choices: names.map((name) => ({ name })), categoryProduct: { category_slug } });

it.each([
  ['the amount joins its choice', ['Bacon', 'Extra', 'Lettuce', 'Regular'], ['Bacon Extra', 'Lettuce']],
  ['extra chili is known as chili', ['Chili', 'Extra', 'Onions'], ['Chili', 'Onions']],
  ['chili added twice', ['Add Chili', 'Add Chili', 'Bun'], ['Add Chili (Extra)', 'Bun']],
  ['what was left out', ['Onions', 'None', 'Pickles'], ['Pickles']],
  ['one without a name', ['Bacon', undefined, 'Extra'], ['Bacon']],
  ['one choice alone', ['Regular'], ['Regular']],
  ['the sides of a combo without the combo itself', ['Burger', 'Regular'], ['Regular'], 'combo-meals'],
])('%s', (_, names, shown, category?: string) => {
  expect(shownChoices(lineOf(names, category)).map(({ name }) => name)).toEqual(shown);
});

it('names nothing that only the kitchen reads', () => {
  const hidden = { metadata: [{ key: 'display', value: 'hidden' }] };
  const bun = { id: 1, modifiers: [{ ...hidden, options: [{ id: 2 }] }] };
  // Comes to ['2', '3']: option 2 is found inside the bun's own modifiers, while the bun itself
  // stays visible because its group isn't hidden.
  const unseen = unseenOptions([
    new OptionGroup({ options: [bun] }),
    new OptionGroup({ ...hidden, options: [{ id: 3 }] }),
  ]);
  const choices = [
    { optionid: 1, name: 'Gluten Free Bun' },
    { optionid: 2, name: 'Upcharge' },
    { optionid: 3, name: 'Grill Line' },
  ];
  expect(shownChoices(new BasketProduct({ choices }), unseen).map(({ name }) => name)).toEqual(['Gluten Free Bun']);
});

it('leads to the product page, and offers the sandwich as a combo', () => {
  const menu = new Menu({
    id: 1,
    categories: [
      { id: 1, name: 'Sandwiches More', products: [{ id: 11, name: 'Double Burger' }] },
      { id: 2, name: 'Combo Meals', products: [{ id: 21, name: 'Double Burger Combo' }] },
    ],
  });
  const [sandwiches] = menu.categories;
  const view = (store: Restaurant) =>
    rowView(new BasketProduct({ id: 7, productId: 11 }), sandwiches.products[0], sandwiches, menu, store);
  expect(view(new Restaurant({ id: 1, slug: 'linden-grove' }))).toMatchObject({
    editLink: ['/location', 'linden-grove', 'menu', 'sandwiches-more', 'double-burger', '7'],
    comboLink: ['/location', 'linden-grove', 'menu', 'combo-meals', 'double-burger-combo'],
    showCombo: true,
  });
  // A store without a slug has no menu address, so both links are null and no combo is offered
  // either.
  expect(view(new Restaurant({ id: 1 }))).toMatchObject({ editLink: null, comboLink: null, showCombo: false });
});

it.each([
  ['Add cutlery', 0, 'shown', true],
  ['Napkins', 0, 'hidden', true],
  ['Green Chile Sauce', 0, 'shown', false],
  ['Iced green tea', 2.5, 'shown', false],
  ['Round-Up Gift', 1, 'hidden', false],
])('hides free utensils only: %s', (name, totalcost, display, isHidden) => {
  // The cost is looked at first, so the tea at 2.5 and the gift at 1 stay listed whatever their
  // name or category. The sauce stays because the name is matched with its case: "Green" isn't
  // "green".
  const category = new Category({ metadata: [{ key: 'display', value: display }] });
  expect(isHiddenInBag(new BasketProduct({ name, totalcost }), category)).toBe(isHidden);
});
