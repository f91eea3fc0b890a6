/*
 * Builds the model of a store's menu from an API record or another menu, and answers look-ups on
 * it. The constructor works on a copy: it settles the restaurant, drops filtered categories, marks
 * the single-use ones and then creates category models, which add themselves to this menu. Those
 * models replace the raw records before the remaining fields are taken over. The look-ups scan the
 * categories in order and return the first match.
 */
import { settingsStore } from '../../settings/settings-store';
import { BaseModel, type Source } from '../base-model';
import { Category, type CategorySource } from './category';
import { hasMetadata } from './menu-metadata';
import { copyOf } from '../model-conversion';
import type { Product } from './product';
import { Restaurant } from '../stores/restaurant';

/** What a store sells. The look-ups here read the top-level categories; deeper ones are in `menu-search`. */
export class Menu extends BaseModel {
  id?: number;
  store_id?: number;
  /** Put in front of every image file name of this menu. */
  imagepath?: string;
  /** One of each name, in the API's order; single-use categories stand last. */
  categories: Category[] = [];
  /** As the API sends them; read them from `categories`. */
  singleusecategories?: Category[];
  restaurant?: Restaurant;

  constructor(source?: Source<Menu>) {
    super();
    if (!source) return;
    const copy = copyOf<Menu>(source);
    if (copy.restaurant && !(copy.restaurant instanceof Restaurant)) copy.restaurant = new Restaurant(copy.restaurant);
    // Set before the categories are built, so that they and their products can already reach the
    // restaurant through this menu.
    this.restaurant = copy.restaurant;
    if (copy.categories) {
      const regular = copy.categories.filter((category) => !isFilteredOut(category));
      // New records with added metadata: the first entry hides the category from guests, the
      // second tells where it came from.
      const singleUse = (copy.singleusecategories ?? []).map((category) => ({
        ...category,
        metadata: [
          ...(category.metadata ?? []),
          { key: 'display', value: 'hidden' },
          { key: 'category-type', value: 'single-use' },
        ],
      }));
      const records = [...regular, ...singleUse];
      // Collected from all records up front, so that an id made up for an early category can't
      // clash with one that comes later or deeper.
      const takenIds = new Set(records.flatMap(idsWithin));
      for (const record of records) new Category({ ...record, menu: this }, takenIds); // joins this menu by itself
      // Puts the finished models in place of the raw records, which would otherwise overwrite them
      // in the last step.
      copy.categories = this.categories;
    }
    this.initialize(copy);
  }

  getProductById(id: number): Product | undefined {
    for (const category of this.categories) {
      const product = category.products?.find((entry) => entry.id === id);
      if (product) return product;
    }
    return undefined;
  }

  getCategoryById(id: number): Category | undefined {
    return this.categories.find((category) => category.id === id);
  }

  getCategoryByMeta(key: string, value: string): Category[] {
    return this.categories.filter((category) => hasMetadata(category.metadata, key, value));
  }

  getProductsInMetaCategory(key: string, value: string): Product[] {
    return this.getCategoryByMeta(key, value).flatMap((category) => category.products ?? []);
  }

  /**
   * Either the category's id or a shared chain number will do, so a product from another store's
   * menu finds its category too.
   */
  getCategoryByProduct(product: Product): Category | undefined {
    return this.categories.find(
      (category) =>
        category.id === product.category_id ||
        category.products?.some((entry) => entry.chainproductid === product.chainproductid),
    );
  }

  /**
   * The answer can be an earlier category than the one holding this id, if that one lists the same
   * dish.
   */
  getCategoryByProductId(id: number): Category | undefined {
    const product = this.getProductById(id);
    return product && this.getCategoryByProduct(product);
  }

  /**
   * Null means that no category has this slug; an empty list means that it has no products.
   */
  getProductsByCategorySlug(slug: string): Product[] | null {
    return this.categories.find((category) => category.slug === slug)?.products ?? null;
  }

  donationProducts(): Product[] {
    return this.getProductsInMetaCategory('type', 'donations');
  }
}

function isFilteredOut(category: Category): boolean {
  // Without the setting nothing is filtered.
  return !!settingsStore.filterCategory && hasMetadata(category.metadata, 'display', settingsStore.filterCategory);
}

/**
 * Goes down through all levels; the sub-categories count before the plain list when a record has
 * both.
 */
function idsWithin(category: Pick<CategorySource, 'id' | 'categories' | 'subCategories'>): unknown[] {
  return [category.id, ...(category.subCategories ?? category.categories ?? []).flatMap(idsWithin)];
}
