/*
 * Turns the menu seeds into the records of one store, at the prices of one kind of handoff.
 * Categories and products are built at once, while the option groups of a product wait until
 * somebody asks for them. Products, groups and options pass through the caller's patch function on
 * the way, categories do not. Ids are reckoned from the store, the product number and running
 * counts, so the same seeds give the same ids on each build.
 */
import type { Category, Fields, Group, Meta, Option, Picture, Product } from '../records.ts';
import { cents } from '../rules/money.ts';
import type { CategorySeed, ProductSeed } from './menu.ts';
import { CATERING_MENU, RESTAURANT_MENU } from './menu.ts';
import type { GroupSeed } from './option-groups.ts';
import { GROUPS, comboItem, includedDish } from './option-groups.ts';
import type { StoreSeed } from './stores.ts';

export interface MenuProduct {
  /**
   * The seed's number without the store: 8 where the product id is 1001008.
   */
  number: number;
  record: Product;
  category: Category;
  /** Built on first use: a menu answer does not hold them. */
  groups: () => Group[];
}

/**
 * The map covers the products of both lists, keyed by the id they had before patching.
 */
export interface BuiltMenu {
  categories: Category[];
  singleUse: Category[];
  products: Map<number, MenuProduct>;
}

/**
 * A product comes with two ids, its chain number and its number in this store, so a patch can be
 * meant for either. Groups and options come with their chain number alone.
 */
export type LayPatch = <T extends object>(kind: 'product' | 'group' | 'option', ids: number[], record: T) => T;

/**
 * Media paths are made from this, so renaming a dish changes its picture's path. "Pickles &
 * Onions!" becomes "pickles-onions".
 */
export const slugOf = (name: string): string =>
  name
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');

/** The content system sends these three with a backslash before every quote. */
const ESCAPED = ['nutritional-data', 'allergen-data', 'availability-1'];
const IMAGE_GROUPS = ['desktop-customize', 'desktop-menu', 'mobile-menu', 'mobile-webapp-menu'];

/**
 * Strings pass unchanged, even under an escaped key; other values become JSON text. Under an
 * escaped key, {"a":1} is sent as {\"a\":1}.
 */
function metadata(values: Fields): Meta[] {
  return Object.entries(values).map(([key, value]) => {
    if (typeof value === 'string') return { key, value };
    const json = JSON.stringify(value);
    return { key, value: ESCAPED.includes(key) ? json.replaceAll('"', '\\"') : json };
  });
}

const pictures = (name: string): Picture[] =>
  IMAGE_GROUPS.map((groupname) => ({ groupname, filename: `${name}.webp`, url: `/media/${name}.webp` }));

const optionPicture = (name: string, text: string): Fields => ({
  'modifier-image': `/media/opt-${slugOf(name)}.webp`,
  'modifier-alt-text': text,
});

/**
 * Reads codes with an optional argument in brackets, whatever separates them. ITM(8) stands for
 * dish 8 of the restaurant menu along with that dish's own groups, and throws when no dish has the
 * number.
 */
function groupSeeds(codes: string): GroupSeed[] {
  return [...codes.matchAll(/(\w+)(?:\(([^)]+)\))?/g)].map(([, code, argument]) => {
    if (code === 'ENT') return includedDish(argument);
    if (code !== 'ITM') return GROUPS[code];
    const item = RESTAURANT_MENU.flatMap(({ products }) => products).find(({ number }) => number === Number(argument))!;
    return comboItem(item.name, item.groups);
  });
}

/** Numbers groups and options depth first, so that a choice keeps its id from one build to the next. */
function buildGroups(productId: number, codes: string, factor: number, lay: LayPatch): Group[] {
  // Both counts run through the whole product, nested levels included. Product 1001008 numbers its
  // first group 100100801 and its first option 1001008001; beyond 99 groups or 999 options the ids
  // would leave the product's own range.
  let groupCount = 0;
  let optionCount = 0;

  const group = (seed: GroupSeed, number: number, firstPosition: number, parent: number | null): Group => {
    const [minselects, maxselects, mandatory] = seed.rule;
    const [minchoice, maxchoice, minall, maxall, step] = seed.quantities ?? [0, 0, 0, 0, 1];
    // A string names the group's own picture. Any other truthy value gives pictures to the options
    // alone.
    const picture = typeof seed.pictures === 'string' ? optionPicture(seed.pictures, seed.description) : {};
    return lay('group', [number], {
      id: productId * 100 + ++groupCount,
      chainmodifierid: number,
      description: seed.description,
      explanationtext: seed.explanation ?? null,
      mandatory,
      minselects,
      maxselects,
      supportschoicequantities: Boolean(seed.quantities),
      minchoicequantity: minchoice,
      maxchoicequantity: maxchoice,
      minaggregatequantity: minall,
      maxaggregatequantity: maxall,
      choicequantityincrement: step,
      hidechoicecost: false,
      parentchoiceid: parent,
      metadata: metadata({ ...seed.meta, ...picture }),
      options: seed.options.map((_, index) => option(seed, index, number * 10 + firstPosition + index)),
    });
  };

  const option = (parent: GroupSeed, index: number, chainoptionid: number): Option => {
    const seed = parent.options[index];
    // Taken before the nested groups are built, so an option has a lower number than the options
    // beneath it. Moving this line would renumber them.
    const id = productId * 1000 + ++optionCount;
    let position = 1;
    // A nested group without a number borrows its option's chain number, and such siblings share
    // one run of positions. Under option 121, groups of 3 and 2 options get 1211 to 1213 and 1214
    // to 1215; restarting at 1 would give two options the same number.
    const nested = groupSeeds(seed.groups ?? '').map((child) => {
      if (child.number) return group(child, child.number, 1, id);
      const built = group(child, chainoptionid, position, id);
      position += child.options.length;
      return built;
    });
    const calories = seed.calories ?? 0;
    return lay('option', [chainoptionid], {
      id,
      chainoptionid,
      name: seed.name,
      cost: cents((seed.cost ?? 0) * factor),
      isdefault: seed.chosen ?? false,
      children: nested.length > 0,
      basecalories: calories,
      maxcalories: 0, // no range
      metadata: metadata({ ...(parent.pictures ? optionPicture(seed.name, seed.name) : {}), ...seed.meta }),
      images: [],
      availability: { always: true, now: true, isdisabled: false },
      modifiers: nested.length ? nested : null,
    });
  };

  return groupSeeds(codes).map((seed) => group(seed, seed.number!, 1, null));
}

/**
 * The seed's set comes last and can replace any field above it.
 */
function buildProduct(store: StoreSeed, category: number, seed: ProductSeed, factor: number): Product {
  return {
    id: store.id * 1000 + seed.number,
    category_id: category,
    chainproductid: 7000 + seed.number,
    name: seed.name,
    description: seed.description,
    cost: cents(seed.price * factor),
    basecalories: seed.calories[0],
    maxcalories: seed.calories[1],
    minimumquantity: 1,
    maximumquantity: 100,
    maximumbasketquantity: null,
    images: seed.picture ? pictures(slugOf(seed.name)) : [],
    metadata: metadata(seed.meta),
    menuitemlabels: [],
    unavailablehandoffmodes: [],
    availability: { always: true, now: true, isdisabled: store.soldOut.includes(seed.number) },
    ...seed.set,
  };
}

/** The menu of one store at the prices of one kind of handoff. */
export function buildMenu(store: StoreSeed, catering: boolean, delivered: boolean, lay: LayPatch): BuiltMenu {
  // Both factors multiply: at 1.1 and 1.2 for delivery, a dish of 5.00 costs 6.60. Option prices
  // use the same factor.
  const factor = store.priceFactor * (delivered ? store.deliveryFactor : 1);
  const menu: BuiltMenu = { categories: [], singleUse: [], products: new Map() };
  (catering ? CATERING_MENU : RESTAURANT_MENU).forEach((seed: CategorySeed, index) => {
    const id = store.id * 100 + index + 1;
    const category: Category = {
      id,
      name: seed.name,
      description: seed.description,
      images: pictures(`${slugOf(seed.name)}-on`),
      metadata: metadata(seed.meta),
      products: [],
    };
    // Dishes that a store lacks vanish from its menu, while sold-out ones stay and are marked as
    // disabled.
    for (const item of seed.products.filter(({ number }) => !store.lacks.includes(number))) {
      const plain = buildProduct(store, id, item, factor);
      const record = lay('product', [plain.chainproductid, plain.id], plain);
      let groups: Group[] | undefined;
      category.products.push(record);
      menu.products.set(plain.id, {
        number: item.number,
        record,
        category,
        // Uses the id from before patching, so a patched product id leaves the ids of groups and
        // options as they were.
        groups: () => (groups ??= buildGroups(plain.id, item.groups, factor, lay)),
      });
    }
    (seed.single ? menu.singleUse : menu.categories).push(category);
  });
  return menu;
}
