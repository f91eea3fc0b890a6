/*
 * Turns a store and its menu into one plain object that can be serialized as structured data. The
 * entry function fills in the store's facts and walks the category tree, each category describing
 * its products and then the categories below it. Opening hours are worked out separately from the
 * store's business calendar. Nothing is kept between calls, but the result depends on the settings
 * store and the current page address.
 */
import type { Category } from '../core/models/menu/category';
import type { Menu } from '../core/models/menu/menu';
import type { Product } from '../core/models/menu/product';
import type { Restaurant } from '../core/models/stores/restaurant';
import { WEEKDAYS } from '../core/models/menu/weekly-windows';
import { settingsStore } from '../core/settings/settings-store';

/** The store and its menu in the words of schema.org, for search engines; null unless the setting `menuSchema` asks for it. */
export function getDefaultMenuSeoSchema(store: Restaurant, menu: Menu): object | null {
  const settings = settingsStore.menuSchema;
  if (!settings) return null;
  return {
    '@context': 'https://schema.org',
    '@type': settings.type || 'Restaurant',
    address: {
      '@type': 'PostalAddress',
      addressLocality: store.city,
      addressRegion: store.state,
      postalCode: store.zip,
      streetAddress: store.streetaddress,
    },
    name: settingsStore.vendorName,
    openingHours: getDefaultSchemaLocationHours(store),
    telephone: store.telephone,
    url: location.href,
    hasMenu: {
      '@type': 'Menu',
      hasMenuSection: menu.categories.map((category) => getDefaultMenuSeoSchemaCategory(category, menu)),
    },
    ...(settings.priceRange && { priceRange: settings.priceRange }),
    ...(settings.servesCuisine && { servesCuisine: settings.servesCuisine }),
  };
}

/**
 * Calls itself for nested categories, to whatever depth the menu has. Empty or missing lists add
 * no key at all, because spreading 0 or undefined contributes nothing.
 */
export function getDefaultMenuSeoSchemaCategory(category: Category, menu: Menu): object {
  const { name, description, products, categories } = category;
  return {
    '@type': 'MenuSection',
    name,
    description,
    image: imageAddress(category, menu),
    ...(products?.length && {
      hasMenuItem: products.map((product) => getDefaultMenuSeoSchemaProduct(product, menu)),
    }),
    ...(categories?.length && {
      hasMenuSection: categories.map((below) => getDefaultMenuSeoSchemaCategory(below, menu)),
    }),
  };
}

/**
 * Calories of 0 are treated like missing ones and become an empty string.
 */
export function getDefaultMenuSeoSchemaProduct(product: Product, menu: Menu): object {
  const { name, description, basecalories } = product;
  return {
    '@type': 'MenuItem',
    name,
    description,
    image: imageAddress(product, menu),
    nutrition: { '@type': 'NutritionInformation', calories: basecalories || '' },
  };
}

/** "Mo,Tu,We 11:00-21:00": the days with the same hours together. Days without hours or open all day have only their names. */
export function getDefaultSchemaLocationHours(store: Restaurant): string[] {
  const ranges = store.getHours('business')?.ranges ?? [];
  const days = new Map<string, string[]>([['', []]]); // the days without times stand first
  for (const name of WEEKDAYS) {
    // Calendars name days by three letters, so "Monday" is looked up as "Mon"; the output below
    // shortens it to "Mo".
    const range = ranges.find(({ weekday }) => weekday === name.slice(0, 3));
    if (!range) continue;
    const [start, end] = [range.start?.format('HH:mm'), range.end?.format('HH:mm')];
    // Equal times mean no hours are written: 00:00 to 00:00 gives an empty key, and so does a
    // range with neither time, where both are undefined.
    const hours = start === end ? '' : ` ${start}-${end}`;
    // Setting a key again keeps its place in the map, so groups stay in the order of their first
    // day.
    days.set(hours, [...(days.get(hours) ?? []), name.slice(0, 2)]);
  }
  // Drops the group without times when no day fell into it; it is there from the start only to
  // hold first place.
  return [...days].filter(([, names]) => names.length).map(([hours, names]) => names.join(',') + hours);
}

/**
 * Prefers the first image that has a full address, then the file name behind the menu's image
 * path, and otherwise gives an empty string.
 */
function imageAddress({ images, imagefilename }: Category | Product, menu: Menu): string {
  const address = Array.isArray(images) && images.find((image) => image.url)?.url;
  return address || (imagefilename ? `${menu.imagepath ?? ''}${imagefilename}` : '');
}
