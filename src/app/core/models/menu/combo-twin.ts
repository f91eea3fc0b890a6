import type { Category } from './category';
import type { Menu } from './menu';
import type { Product } from './product';

/** The category whose items may have a combo twin, and that of the combos. */
const SINGLES = 'sandwiches-more';
export const COMBOS = 'combo-meals';

/** "Turkey Club Combo" for the "Turkey Club", told by its address. */
export function comboOf(
  single: Product | null,
  category: Category | null | undefined,
  menu: Menu | null | undefined,
): Product | undefined {
  if (category?.slug !== SINGLES || !single?.slug) return undefined;
  const combos = menu?.categories?.find(({ slug }) => slug === COMBOS)?.products;
  return combos?.find(({ slug }) => slug === `${single.slug}-combo`);
}
