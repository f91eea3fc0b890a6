import type { Basket } from '../../core/models/basket';
import { BasketProduct } from '../../core/models/basket-product';
import type { Menu } from '../../core/models/menu';
import type { Product } from '../../core/models/product';
import type { AppStateActions } from '../../core/state/actions/app-state-actions';

/** The category whose items may have a combo twin, and that of the combos. */
export const SINGLES = 'sandwiches-more';
export const COMBOS = 'combo-meals';

/** "Turkey Club Combo" for the "Turkey Club". */
export function comboOf(single: Product, menu: Menu | null | undefined): Product | undefined {
  const combos = menu?.categories.find(({ slug }) => slug === COMBOS)?.products;
  return combos?.find(({ slug }) => slug === `${single.slug}-combo`);
}

/** Takes one of the single item out of the bag, which the combo there now replaces. */
export async function replaceSingle(
  combo: Product,
  basket: Basket | null | undefined,
  facade: AppStateActions,
): Promise<void> {
  const line = basket?.products.find(
    ({ categoryProduct }) => categoryProduct && `${categoryProduct.slug}-combo` === combo.slug,
  );
  if (!line) return;
  const quantity = (line.quantity ?? 1) - 1;
  if (quantity > 0) await facade.updateInBasket([new BasketProduct({ ...line, quantity })]);
  else await facade.deleteFromBasket(line);
}
