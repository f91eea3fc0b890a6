import type { Category } from '../core/models/category';
import type { Menu } from '../core/models/menu';
import type { Product } from '../core/models/product';

/** Metadata whose values a search finds, too: words that guests use for the product. */
const TAG_KEY = 'ordering-tag';

/**
 * The products that a term or one of its words finds in name, description or tags, in all top-level categories or in one;
 * null without a term. Grouped, they come as a list for each category, the largest first.
 */
export function searchProducts(menu: Menu, term: string, category?: Category | null): Product[] | null;
export function searchProducts(menu: Menu, term: string, category: null | undefined, grouped: true): Product[][] | null;
export function searchProducts(
  menu: Menu,
  term: string,
  category?: Category | null,
  grouped = false,
): Product[] | Product[][] | null {
  const words = [term, ...term.split(' ')].map((word) => word.trim().toLowerCase()).filter(Boolean);
  if (!words.length) return null;
  const searched = menu.categories.filter(({ name }) => !category || name === category.name);
  const found = searched.flatMap((entry) => productsWith(words, entry));
  if (!grouped || !found.length) return found;
  const groups = new Map<unknown, Product[]>();
  for (const product of found) {
    const id = product.category?.id;
    groups.set(id, [...(groups.get(id) ?? []), product]);
  }
  return [...groups.values()].sort((one, other) => other.length - one.length);
}

function productsWith(words: string[], { categories, products }: Category): Product[] {
  if (categories?.length) return categories.flatMap((category) => productsWith(words, category));
  return (products ?? []).filter(({ name, description, metadata }) => {
    const tags = Array.isArray(metadata) ? metadata.filter(({ key }) => key?.includes(TAG_KEY)) : [];
    const texts = [name, description, ...tags.map(({ value }) => value)].map((text) => text?.toLowerCase() ?? '');
    return words.some((word) => texts.some((text) => text.includes(word)));
  });
}
