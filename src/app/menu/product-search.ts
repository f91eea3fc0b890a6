import type { Category } from '../core/models/menu/category';
import type { Product } from '../core/models/menu/product';

/** What a term or one of its words finds in name, description or tags; the key says which metadata are tags. */
export function productsWith(term: string, { categories, products }: Category, tagKey: string): Product[] {
  if (categories?.length) return categories.flatMap((category) => productsWith(term, category, tagKey));
  const words = [term, ...term.split(' ')].map((word) => word.trim().toLowerCase()).filter(Boolean);
  return (products ?? []).filter(({ name, description, metadata }) => {
    const tags = Array.isArray(metadata) ? metadata.filter(({ key }) => key?.includes(tagKey)) : [];
    const texts = [name, description, ...tags.map(({ value }) => value)].map((text) => text?.toLowerCase() ?? '');
    return words.some((word) => texts.some((text) => text.includes(word)));
  });
}

/** A list for each category, the largest first. */
export function groupByCategory(products: Product[]): Product[][] {
  const groups = new Map<unknown, Product[]>();
  for (const product of products) {
    const id = product.category?.id;
    groups.set(id, [...(groups.get(id) ?? []), product]);
  }
  return [...groups.values()].sort((one, other) => other.length - one.length);
}
