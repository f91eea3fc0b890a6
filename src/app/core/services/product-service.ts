import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { Basket } from '../models/basket/basket';
import type { BasketProduct } from '../models/basket/basket-product';
import type { Category } from '../models/menu/category';
import type { Menu } from '../models/menu/menu';
import { findOptionByProperty, findProductByProperty } from '../models/menu/menu-search';
import type { MetadataEntry } from '../models/menu/metadata-entry';
import type { Product } from '../models/menu/product';
import { settingsStore } from '../settings/settings-store';

type MenuTree = Pick<Menu, 'categories'> | Category | null | undefined;

/** The value of an option or group in the product form, as far as calories go. */
interface CalorieValue {
  basecalories?: number;
  maxcalories?: number;
  selected?: boolean;
  metadata?: MetadataEntry[] | null;
  options?: CalorieValue[] | null;
  modifiers?: CalorieValue[] | null;
}

/** Answers questions about menus and about what of them is in the basket. Fields are compared strictly: 5 is not "5". */
@Injectable({ providedIn: 'root' })
export class ProductService {
  static readonly findOptionByProperty = findOptionByProperty;
  static readonly findProductByProperty = findProductByProperty;

  private readonly translateService = inject(TranslateService);

  /** The first category at any depth with this value. */
  findCategoryById(field: keyof Category, value: unknown, menu: MenuTree): Category | null {
    return firstCategory(menu, (category) => category[field] === value);
  }

  /** The first category at any depth that itself holds a product with this value. */
  findProductCategoryById(field: keyof Product, value: unknown, menu: MenuTree): Category | null {
    return firstCategory(menu, (category) => !!category.products?.some((product) => product[field] === value));
  }

  /** The slugs that lead to what an address names: a product, or else a category. Null when the menu has neither. */
  findBySlug(slug: string, menu: MenuTree): { category?: string | null; product?: string } | null {
    const holder = findProductByProperty('slug', slug, menu) && this.findProductCategoryById('slug', slug, menu);
    if (holder) return { category: holder.slug, product: slug };
    return this.findCategoryById('slug', slug, menu) && { category: slug };
  }

  findProductByMetadata(key: string, value: string, menu: MenuTree): Product[] {
    return (menu?.categories ?? []).flatMap((category: Category) => [
      ...(category.products ?? []).filter((product) =>
        this.findMetadataByKey(product, key, true).some((entry) => entry.value === value),
      ),
      ...this.findProductByMetadata(key, value, category),
    ]);
  }

  /** The entries whose key is, or unless `exact` holds, the given one. */
  findMetadataByKey(record: { metadata?: MetadataEntry[] | null }, key: string, exact = false): MetadataEntry[] {
    if (!Array.isArray(record.metadata)) return [];
    return record.metadata.filter((entry) => (exact ? entry.key === key : entry.key?.includes(key)));
  }

  /** The letters of the product's icons, such as "VEG"; absent for a value that has none. */
  findNutritionalIcons(product: Product): (string | undefined)[] {
    return this.findMetadataByKey(product, 'nutritional-icon-').map(
      (entry) => settingsStore.nutritionalIconMapping?.[entry.value ?? ''],
    );
  }

  getFeatured(menu: MenuTree): Product[] {
    return this.findProductByMetadata('display', 'featured', menu);
  }

  getSpecials(menu: MenuTree): Product[] {
    return this.findProductByMetadata('is-specials', 'true', menu);
  }

  /** The line that adding this request has made: the last with the same product, quantity and choices. */
  findProduct(request: BasketProduct, lines: BasketProduct[]): BasketProduct | null {
    return (
      lines.findLast(
        (line) =>
          line.productId === request.productid && line.quantity === request.quantity && sameChoices(request, line),
      ) ?? null
    );
  }

  /**
   * The calories that an option adds or removes. Option labels read the second word of the long form as a signed number.
   * `withChildren` counts what is chosen below the option, too.
   */
  getSubLabel(node: { value: CalorieValue }, withChildren: unknown = false, compact = false): string | null {
    const { basecalories, maxcalories } = node.value;
    if (withChildren) return this.calorieLabel(this.getChildCalories(node), ' cal.', compact);
    if (maxcalories) return this.calorieLabel(basecalories ?? 0, ` - ${maxcalories} cal.`, compact);
    if (basecalories) return this.calorieLabel(basecalories, compact ? ' cal.' : ' Cal.', compact);
    return null;
  }

  /** The option's calories and those of all that is chosen below it, except in groups that open as a dialog of their own. */
  getChildCalories(node: { value: CalorieValue }): number {
    return (node.value.basecalories ?? 0) + caloriesBelow(node.value);
  }

  findProductInBasket(product: Product, basket: Basket): BasketProduct | undefined {
    return basket.products.find((line) => line.productId === product.id);
  }

  findProductInstancesInBasket(product: Product, basket: Basket): BasketProduct[] {
    return basket.products.filter((line) => line.productId === product.id);
  }

  private calorieLabel(calories: number, rest: string, compact: boolean): string {
    if (compact) return `${calories > 0 ? '+' : '-'}${Math.abs(calories)}${rest}`;
    const word: string = this.translateService.instant(calories > 0 ? 'Common.Labels.adds' : 'Common.Labels.removes');
    return `${word} ${calories}${rest}`;
  }
}

function firstCategory(menu: MenuTree, test: (category: Category) => boolean): Category | null {
  for (const category of (menu?.categories ?? []) as Category[]) {
    const found = test(category) ? category : firstCategory(category, test);
    if (found) return found;
  }
  return null;
}

/** Requests of some pages leave the quantities of their choices out. */
function sameChoices(request: BasketProduct, line: BasketProduct): boolean {
  const wanted = request.choices ?? [];
  const made = line.choices ?? [];
  return (
    wanted.length === made.length &&
    wanted.every((choice) =>
      made.some(
        ({ choiceid, quantity }) =>
          String(choiceid) === String(choice.choiceid) && (choice.quantity ?? quantity) === quantity,
      ),
    )
  );
}

function caloriesBelow(value: CalorieValue): number {
  const chosen = (value.options ?? []).filter((option) => option.selected);
  const groups = (value.modifiers ?? []).filter(
    (group) =>
      !(Array.isArray(group.metadata) && group.metadata.some((entry) => entry.value === 'render-children-modal')),
  );
  return (
    chosen.reduce((sum, option) => sum + (option.basecalories ?? 0) + caloriesBelow(option), 0) +
    groups.reduce((sum, group) => sum + caloriesBelow(group), 0)
  );
}
