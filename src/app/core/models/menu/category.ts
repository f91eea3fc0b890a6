/*
 * Builds a menu's tree of categories and products from the API's nested data. A category prepares
 * a copy of its source, then creates the categories and products below it, handing itself down as
 * their parent. Only after that does it join its own container and pass the copy to `initialize`.
 * Menu, parent and availability are set on the instance early because the levels below are built
 * while this constructor is still running. One set of taken ids is shared by the whole tree.
 */
import { settingsStore } from '../../settings/settings-store';
import { LoggerService } from '../../util/logger-service';
import { toSlug } from '../../util/addresses/slugs';
import type { AvailabilityRange } from './availability-range';
import { BaseModel, type Source } from '../base-model';
import type { Menu } from './menu';
import type { MenuImage } from './menu-details';
import { hasMetadata, imageOfGroup, metadataAvailability, metadataEntries, metadataValue } from './menu-metadata';
import type { MetadataEntry } from './metadata-entry';
import { copyOf } from '../model-conversion';
import { Product } from './product';

const loggerService = new LoggerService('Category');

/** The API's name for the categories below is `subCategories`. */
export type CategorySource = Category & { subCategories?: CategorySource[] };

/** A chapter of a menu. Built with a menu or a parent category, it joins that one's categories unless its name is taken. */
export class Category extends BaseModel {
  id!: number;
  menu_id?: number;
  name?: string;
  description?: string;
  /** Always made from the name. */
  slug?: string;
  created_at?: string;
  updated_at?: string;
  restaurant_extref?: string;
  svgLink?: string;
  menu?: Menu;
  parent_category?: Category;
  products: Product[] = [];
  categories: Category[] = [];
  images: MenuImage[] = [];
  category_images: MenuImage[] = [];
  pivot: unknown = [];
  imagefilename?: string;
  mobileimagefilename?: string;
  metadata?: MetadataEntry[];
  metaAvailability?: AvailabilityRange[];

  /** `takenIds`: what a category that comes without an id must not be given. */
  constructor(source?: Source<CategorySource>, takenIds = new Set<unknown>()) {
    super();
    if (!source) return;
    const copy = copyOf<CategorySource>(source);
    this.menu = copy.menu;
    this.parent_category = copy.parent_category;
    if (copy.name) copy.slug = toSlug(copy.name);
    copy.metadata = metadataEntries(copy.metadata, 'Category', source);
    const ranges = metadataAvailability(copy.metadata, copy.name, this.menu, loggerService);
    if (ranges.length) this.metaAvailability = copy.metaAvailability = ranges; // read by the products below
    // Without an image list, file names already in the source stay. A missing mobile image falls
    // back to the ordinary one.
    if (Array.isArray(copy.images)) {
      copy.imagefilename = imageOfGroup(copy.images, settingsStore.categoryImageId);
      copy.mobileimagefilename = imageOfGroup(copy.images, settingsStore.categoryMobileImageId) ?? copy.imagefilename;
    }
    // `subCategories` wins even when it is an empty list. It is then deleted from the copy, so
    // that the API's name does not reach the model.
    const below = copy.subCategories ?? copy.categories;
    delete copy.subCategories;
    if (below)
      copy.categories = below.map(
        (category) => new Category({ ...category, parent_category: this, menu: this.menu }, takenIds),
      );
    if (copy.products) {
      copy.products = copy.products.map(
        (product) => new Product({ ...product, category: this, category_slug: copy.slug }),
      );
    }
    // The parent comes before the menu, so a subcategory is not also added to the menu's top
    // level. A category without a name joins neither.
    if (copy.name) this.join(this.parent_category ?? this.menu, copy.name);
    // An id of 0 is replaced too.
    copy.id ||= freeId(takenIds);
    this.initialize(copy);
  }

  /** The route of the category's page, in a store's menu or in the chain-wide one. */
  getCategoryUrl(inStore = false, storeSlug?: string): (string | undefined)[] {
    if (!inStore) return ['/order', this.slug];
    if (this.slug) return ['location', storeSlug, 'menu', this.slug];
    loggerService.warn('WARNING: Could not create category URL for:', this);
    return [];
  }

  /**
   * Looks one level up only: a hidden grandparent does not hide this category. The utensil slug is
   * tested for being set first, as otherwise an unset one would match a category without a slug.
   */
  hiddenCategory(): boolean {
    return (
      hasMetadata(this.metadata, 'display', 'hidden') ||
      hasMetadata(this.parent_category?.metadata, 'display', 'hidden') ||
      (!!settingsStore.utensilCategorySlug && settingsStore.utensilCategorySlug === this.slug)
    );
  }

  showProductsLayout(): boolean {
    return metadataValue(this.metadata, 'layout') === 'show-products';
  }

  /**
   * Names must match exactly, including case; a missing list finds nothing.
   */
  findExistingCategory(list: Category[] | null | undefined, name: string): Category | undefined {
    return list?.find((category) => category.name === name);
  }

  slugify(text: string): string {
    return toSlug(text);
  }

  private join(container: Menu | Category | undefined, name: string): void {
    if (container && !this.findExistingCategory(container.categories, name)) (container.categories ??= []).push(this);
  }
}

/**
 * Draws from 100,000 to 189,999 until a number is free, then records it so that the next category
 * sharing the set can't get it. The loop would not end if the whole range were taken.
 */
function freeId(taken: Set<unknown>): number {
  let id: number;
  do id = 100_000 + Math.floor(Math.random() * 90_000);
  while (taken.has(id));
  taken.add(id);
  return id;
}
