/*
 * Checks the two steps behind the suggestions: offeredProducts() picks from what the server sends,
 * and nextSuggestions() merges that with what is on show.
 */
import { Basket } from '../../core/models/basket/basket';
import { Product } from '../../core/models/menu/product';
import { settingsStore } from '../../core/settings/settings-store';
import { nextSuggestions, offeredProducts } from './suggested-products';

const offer = (id: number, name = `Dish ${id}`, availability: object = { always: true }) => ({
  id,
  name,
  availability,
});
const namesOf = (products: Product[] | null) => products?.map(({ name }) => name);

it('offers what can be had now, up to the last place, and each dish once', () => {
  settingsStore.crossSellMaxProducts = 4;
  // The last place 4 lets five available dishes through: 1, 3, 4, 5 and 6. The fourth shares its
  // name with the first and then drops out, so four remain and 7 doesn't move up.
  const cross_sell = [offer(1), offer(2, 'Late', {}), offer(3), offer(4, 'Dish 1'), offer(5), offer(6), offer(7)];
  expect(namesOf(offeredProducts(new Basket({ quorva: { cross_sell } })))).toEqual([
    'Dish 1',
    'Dish 3',
    'Dish 5',
    'Dish 6',
  ]);
});

it('leaves the list alone until there is something new, and puts that at its end', async () => {
  const loadOptions = vi.fn(async ({ id }: Product) => (id === 4 ? Promise.reject(new Error('down')) : []));
  const [one, two, three, four] = [1, 2, 3, 4].map((id) => new Product(offer(id)));
  const shown = await nextSuggestions([one, two], [], loadOptions);
  expect(namesOf(shown)).toEqual(['Dish 1', 'Dish 2']);

  expect(await nextSuggestions([two], shown!, loadOptions)).toBeNull();
  // Dish 2 keeps its place ahead of the new dish 3, and dish 4 is left out because its options
  // fail to load.
  expect(namesOf(await nextSuggestions([three, four, two], shown!, loadOptions))).toEqual(['Dish 2', 'Dish 3']);
  expect(loadOptions.mock.calls.map(([{ id }]) => id)).toEqual([1, 2, 3, 4]);
});
