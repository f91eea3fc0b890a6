import { Category } from './category';
import type { Menu } from './menu';
import type { Product } from './product';

const STAGES = ['apricot', 'butter', 'pickle', 'rose', 'ice', 'lilac'];

/** The categories that hold products, in menu order: one that only groups others stands for those. */
export function categoriesWithProducts(categories: Category[] | null | undefined): Category[] {
  return (categories ?? []).flatMap((category) =>
    category.categories?.length && !category.products?.length ? categoriesWithProducts(category.categories) : category,
  );
}

/** The categories with the products that the filter leaves, without those that are empty then. The given ones stay whole. */
export function orderableCategories(
  categories: Category[],
  filterProducts: (products: Product[]) => Product[],
): Category[] {
  return categoriesWithProducts(categories)
    .map((category) => Object.assign(new Category(), category, { products: filterProducts(category.products ?? []) }))
    .filter(({ products }) => products.length);
}

/** Those that the handoff mode doesn't rule out. */
export function orderableProducts(products: Product[], handoffMode: string | undefined): Product[] {
  return products.filter((product) => !handoffMode || !product.unavailablehandoffmodes?.includes(handoffMode));
}

/** The colour behind the food of each category by its place in the whole menu, so that it stays when others disappear. */
export function stageColor(category: Category, menu: Menu | null | undefined): string {
  const place = categoriesWithProducts(menu?.categories).findIndex(({ slug }) => slug === category.slug);
  return `var(--stage-${STAGES[Math.max(place, 0) % STAGES.length]})`;
}
