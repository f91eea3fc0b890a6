import { Category } from '../../core/models/category';
import { Menu } from '../../core/models/menu';

const STAGES = ['apricot', 'butter', 'pickle', 'rose', 'ice', 'lilac'];

/** The categories that hold products, in menu order: one that only groups others stands for those. */
export function categoriesWithProducts(categories: Category[] | null | undefined): Category[] {
  return (categories ?? []).flatMap((category) =>
    category.categories?.length && !category.products?.length ? categoriesWithProducts(category.categories) : category,
  );
}

/**
 * A menu beside the given one without the products that the handoff mode rules out, and without the categories that this
 * leaves empty. The given menu stays whole.
 */
export function orderableMenu(menu: Menu, handoffMode: string | undefined): Menu {
  const categories = categoriesWithProducts(menu.categories).map((category) => {
    const products = category.products?.filter(
      (product) => !handoffMode || !product['unavailablehandoffmodes']?.includes(handoffMode),
    );
    return Object.assign(new Category(), category, { products });
  });
  return Object.assign(new Menu(), menu, { categories: categories.filter(({ products }) => products?.length) });
}

/** The colour behind the food of each category by its place in the whole menu, so that it stays when others disappear. */
export function stageOf(category: Category, menu: Menu | null | undefined): string {
  const place = categoriesWithProducts(menu?.categories).findIndex(({ slug }) => slug === category.slug);
  return `var(--stage-${STAGES[Math.max(place, 0) % STAGES.length]})`;
}
