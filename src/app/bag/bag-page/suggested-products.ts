import type { Basket } from '../../core/models/basket/basket';
import { hasMetadata } from '../../core/models/menu/menu-metadata';
import { Product } from '../../core/models/menu/product';
import { settingsStore } from '../../core/settings/settings-store';

/**
 * What is offered with the bag: of the products that the server suggests, those to be had now, down to the last place that the
 * settings allow (counted from 0), and each dish once.
 */
export function offeredProducts(basket: Basket): Product[] {
  const lastPlace = settingsStore.crossSellMaxProducts;
  const slugs = new Set<unknown>();
  return basket.crosssell
    .filter(({ availability }) => availability?.always || availability?.now)
    .slice(0, lastPlace ? lastPlace + 1 : undefined)
    .filter(({ slug }) => !slugs.has(slug) && !!slugs.add(slug));
}

/**
 * The list that takes the place of the shown one, or null while there is nothing new: a guest who has just added a suggestion
 * finds the others where they were. Products on show keep their place before new ones, which get their options first: the
 * tile needs them to tell whether it can add the product by itself.
 */
export async function nextSuggestions(
  offered: Product[],
  shown: Product[],
  loadOptions: (product: Product) => Promise<Product['modifiers']>,
): Promise<Product[] | null> {
  const find = ({ id }: Product) => shown.find((product) => product.id === id);
  if (offered.every(find)) return null;
  const ready = offered.filter((product) => find(product) || !needsOptions(product));
  const waiting = offered.filter((product) => !ready.includes(product));
  const loaded = await Promise.all(
    waiting.map((product) =>
      loadOptions(product).then(
        (modifiers) => new Product({ ...product, modifiers }),
        () => null, // a tile that can't tell is not shown
      ),
    ),
  );
  return [...ready.map((product) => find(product) ?? new Product(product)), ...loaded.filter((product) => !!product)];
}

function needsOptions(product: Product): boolean {
  return !product.modifiers && !product.canAutoApply() && !hasMetadata(product.metadata, 'auto-add', 'false');
}
