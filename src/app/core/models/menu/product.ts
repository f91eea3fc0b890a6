/*
 * Turns a raw product record into a model with safe defaults and decides when and how it can be
 * ordered. The constructor takes the source over first, then repairs numbers, derives the slug and
 * image names, and reads rules, time windows and exclusiveness from the metadata. Windows from the
 * metadata fall back to those of the category, so the category has to be in the source. The later
 * checks build on this: being on offer includes being available, which compares the basket's
 * wanted time with the prepared windows.
 */
import { settingsStore } from '../../settings/settings-store';
import { LoggerService } from '../../util/logger-service';
import { toSlug } from '../../util/addresses/slugs';
import type { AvailabilityRange } from './availability-range';
import { BaseModel, type Source } from '../base-model';
import type { Basket } from '../basket/basket';
import type { Category } from './category';
import { ExclusiveInfo } from './exclusive-info';
import type { Menu } from './menu';
import type { MenuAvailability, MenuImage } from './menu-details';
import { hasMetadata, imageOfGroup, metadataAvailability, metadataEntries, metadataValue } from './menu-metadata';
import { findProductByProperty } from './menu-search';
import type { MetadataEntry } from './metadata-entry';
import type { OptionGroup } from './option-group';
import { ProductAddRule } from './product-add-rule';
import type { Restaurant } from '../stores/restaurant';
import { type TimeWindow, inDailyWindow, inTimeWindow, readableWindows } from './weekly-windows';

const loggerService = new LoggerService('Product');

/** A dish on a store's menu. */
export class Product extends BaseModel {
  id?: number;
  category_id?: number;
  /** The same dish has the same number at every store. */
  chainproductid?: number;
  name?: string;
  description?: string;
  displayid?: string;
  slug?: string;
  category_slug?: string;
  store_id?: number;
  restaurant_extref?: string;
  created_at?: string;
  updated_at?: string;
  starthour?: string;
  endhour?: string;
  cost?: number;
  basecalories = 0;
  maxcalories = 0;
  nocaloriesprovided = false;
  minimumquantity = 1;
  maximumquantity = 100;
  /** 0: no limit of its own. */
  maximumbasketquantity = 0;
  images?: MenuImage[];
  imagefilename?: string;
  mobileimagefilename?: string;
  categoryimagefilename?: string;
  categorymobileimagefilename?: string;
  metadata?: MetadataEntry[];
  menuitemlabels: { code?: string; name?: string }[] = [];
  /**
   * Leads up to the menu and its restaurant, and supplies metadata and windows that the product
   * itself lacks.
   */
  category?: Category;
  availability?: MenuAvailability;
  times?: TimeWindow[];
  /** Handoff modes in which the menu leaves it out. */
  unavailablehandoffmodes?: string[];
  productAddRules?: ProductAddRule[];
  metaAvailability?: AvailabilityRange[];
  /** Must be ordered alone. */
  isExclusive = false;
  exclusiveInfo?: ExclusiveInfo;
  /** The option groups, once the product's page has loaded them. */
  modifiers?: OptionGroup[];

  constructor(source?: Source<Product>) {
    super();
    if (!source) return;
    this.initialize(source);
    // Only an explicit null counts as "not provided"; a missing value or 0 doesn't. It is read
    // from the source, as the field itself becomes 0 below.
    if (source.basecalories === null) this.nocaloriesprovided = true;
    if (this.maximumbasketquantity) this.maximumbasketquantity = parseInt(String(this.maximumbasketquantity), 10);
    this.basecalories = Number(this.basecalories) || 0;
    this.maxcalories = Number(this.maxcalories) || 0;
    // Null, 0 and unreadable text all end up as 100, and as 1 for the minimum.
    this.maximumquantity = Number(this.maximumquantity) || 100;
    this.minimumquantity = Number(this.minimumquantity) || 1;
    // Always follows the name; a slug in the source stays only when there is no name.
    if (this.name) this.slug = toSlug(this.name);
    if (this.availability?.times) this.times = readableWindows(this.availability.times, loggerService);
    this.metadata = metadataEntries(this.metadata, 'Product', source);
    // The API may send something other than a list, which is kept but not read.
    if (Array.isArray(this.metadata)) this.readMetadata(this.metadata);
    // Comes after the metadata, so that the product's own windows go before its category's.
    if (!this.metaAvailability?.length) this.metaAvailability = this.category?.metaAvailability;
    if (Array.isArray(this.images)) {
      // When no image is in the wanted group, the file name taken from the source stays; the three
      // below work alike.
      this.imagefilename = imageOfGroup(this.images, settingsStore.productImageId) ?? this.imagefilename;
      this.mobileimagefilename =
        imageOfGroup(this.images, settingsStore.productMobileImageId) ?? this.mobileimagefilename;
      this.categoryimagefilename =
        imageOfGroup(this.images, settingsStore.productCategoryImageId) ?? this.categoryimagefilename;
      this.categorymobileimagefilename =
        imageOfGroup(this.images, settingsStore.productMobileCategoryImageId) ?? this.categorymobileimagefilename;
    }
  }

  /**
   * With a basket limit of 12 and a maximum of 100 this gives 12; with a limit of 0 it gives 100.
   */
  getMaximumQuantity(): number {
    return this.maximumbasketquantity || this.maximumquantity;
  }

  /** The law wants a warning beside it. */
  isHighInSodium(): boolean {
    return Array.isArray(this.menuitemlabels) && this.menuitemlabels.some(({ code }) => code === 'NYCHighSodium');
  }

  /** The route of the product's page; for the chain-wide menu its category comes from the given menu. */
  getProductUrl(chainMenu = false, menu?: Menu | null): (string | undefined)[] {
    if (!chainMenu) return ['/order', this.slug];
    // The product's own category slug comes first; the menu is searched only without one.
    const category = this.category_slug ?? menu?.getCategoryByProduct(this)?.slug;
    if (category) return ['/menu', category, this.slug];
    loggerService.warn('WARNING: Could not create product URL for:', this);
    return [];
  }

  /**
   * Tries the product's image for this screen, then the first image of its category, and last the
   * picture from the settings.
   */
  getProductImage(menu: Menu): string | undefined {
    const file =
      imageOfGroup(this.images, 'mobile-webapp-menu') ?? menu.getCategoryByProduct(this)?.images?.[0]?.filename;
    return file ? `${menu.imagepath ?? ''}${file}` : settingsStore.emptyProductImage;
  }

  /**
   * Whether the product can be ordered for the basket's wanted time. For another store than the basket's, the answer is that
   * store's, and only for products that are in the basket.
   */
  isAvailable(basket: Basket, store?: Restaurant | null): boolean {
    if (store && store.id !== basket.vendorid) {
      const inBasket = basket.products.some((line) => line.categoryProduct?.chainproductid === this.chainproductid);
      // The dish is looked up by its chain number, as its id differs between stores.
      const there = inBasket ? findProductByProperty('chainproductid', this.chainproductid, store.menu) : null;
      // Asked without a store, so the other store's product goes on to the window checks below
      // instead of coming back here. A dish that isn't found there counts as unavailable.
      return !!there && !there.availability?.isdisabled && there.isAvailable(basket.atStore(store));
    }
    // No windows at all means no limit. Once there are some of either kind, a single match in
    // either is enough.
    if (!this.metaAvailability?.length && !this.times?.length) return true;
    const wanted = basket.getTimeWanted();
    // Undefined without a category or restaurant; a range limited to certain stores then doesn't
    // match.
    const extref = this.category?.menu?.restaurant?.extref;
    return (
      !!this.metaAvailability?.some(
        (range) =>
          (!range.storeIds?.length || range.storeIds.includes(extref!)) &&
          inDailyWindow(wanted, range.day, range.startTime, range.endTime),
      ) || !!this.times?.some((window) => inTimeWindow(wanted, window, true))
    );
  }

  /** Whether menu and product page sell it: it isn't sold out, and can be had in the bag's way and at its time. */
  isOnOffer(basket: Basket | null | undefined): boolean {
    // Sold out goes before everything else, even without a basket.
    if (this.availability?.isdisabled) return false;
    // With no basket there is neither a time nor a handoff mode to check against.
    if (!basket) return true;
    const mode = basket.getDeliveryMode();
    // The mode can be ruled out in two places: this list, or a metadata entry in the check that
    // follows.
    const isLeftOut = mode && this.unavailablehandoffmodes?.includes(mode);
    return (
      !isLeftOut && !(mode && hasMetadata(this.metadata, 'unavailablehandoffmode', mode)) && this.isAvailable(basket)
    );
  }

  openProductInModal(): boolean {
    return (
      hasMetadata(this.metadata, 'product-display', 'modal') ||
      hasMetadata(this.category?.metadata, 'product-display', 'modal')
    );
  }

  /** Whether a tap on the suggested product adds it at once; the product's own word goes before its category's. */
  canAutoApply(): boolean {
    // Looks for the entry itself and not just for "true", so that an own "false" can overrule the
    // category.
    const own = Array.isArray(this.metadata) ? this.metadata.find((entry) => entry.key === 'auto-add') : undefined;
    return own ? own.value === 'true' : hasMetadata(this.category?.metadata, 'auto-add', 'true');
  }

  slugify(text: string): string {
    return toSlug(text);
  }

  /**
   * Leaves alone what the metadata doesn't mention, so values copied from another product survive.
   */
  private readMetadata(metadata: MetadataEntry[]): void {
    const rules = metadataValue(metadata, 'product-add');
    if (rules) {
      // Text that isn't a JSON list is logged and leaves the rules as they were; the product is
      // still built.
      try {
        const listed: Source<ProductAddRule>[] = JSON.parse(rules);
        this.productAddRules = listed.map((rule) => new ProductAddRule(rule));
      } catch (failure) {
        loggerService.error('error - ', failure);
      }
    }
    const ranges = metadataAvailability(metadata, this.name, this.category?.menu, loggerService);
    // Set only when a readable window was found, which keeps the way open for the category's
    // windows in the constructor.
    if (ranges.length) this.metaAvailability = ranges;
    if (hasMetadata(metadata, 'product-type', 'exclusive')) {
      this.isExclusive = true;
      this.exclusiveInfo = new ExclusiveInfo({
        description: metadataValue(metadata, 'exclusive-description'),
        timeInfo: metadataValue(metadata, 'exclusive-order-time-info'),
      });
    }
  }
}
