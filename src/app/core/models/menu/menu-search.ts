import type { Category } from './category';
import type { Menu } from './menu';
import type { OptionGroup } from './option-group';
import type { Product } from './product';
import type { ProductOption } from './product-option';

/** The first option of a modifier tree with this value; the options below a group come before the next group's. */
export function findOptionByProperty(
  field: keyof ProductOption,
  value: unknown,
  groups: OptionGroup[] | null | undefined,
): ProductOption | null {
  for (const group of groups ?? []) {
    const options = group.options ?? [];
    const found = options.find((option) => option[field] === value);
    if (found) return found;
    for (const option of options) {
      const nested = findOptionByProperty(field, value, option.modifiers);
      if (nested) return nested;
    }
  }
  return null;
}

/** The first product of a menu with this value. A category that has sub-categories is searched through them only. */
export function findProductByProperty(
  field: keyof Product,
  value: unknown,
  menu: Pick<Menu, 'categories'> | Category | null | undefined,
): Product | null {
  for (const category of (menu?.categories ?? []) as Category[]) {
    const found = category.categories?.length
      ? findProductByProperty(field, value, category)
      : category.products?.find((product) => product[field] === value);
    if (found) return found;
  }
  return null;
}
