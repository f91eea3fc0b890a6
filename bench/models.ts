/**
 * How long the models of a menu take to build: products with eight option groups each, as a guest's phone does it when a
 * store's menu arrives. Run by hand: TSX_TSCONFIG_PATH=tsconfig.app.json node --import tsx bench/models.ts
 *
 * A phone is about six times slower than a desk computer, and its thread must not stand still for more than 16 ms.
 */
import { settingsStore } from '../src/app/core/settings/settings-store';
import type { Source } from '../src/app/core/models/base-model';
import { Menu } from '../src/app/core/models/menu/menu';
import { OptionGroup } from '../src/app/core/models/menu/option-group';

Object.assign(settingsStore, {
  productImageId: 'desktop-customize',
  productMobileImageId: 'desktop-menu',
  productCategoryImageId: 'desktop-menu',
  productMobileCategoryImageId: 'desktop-menu',
  categoryImageId: 'desktop-menu',
  categoryMobileImageId: 'mobile-menu',
});

const images = (slug: string) =>
  ['desktop-customize', 'desktop-menu', 'mobile-menu', 'mobile-webapp-menu'].map((groupname) => ({
    groupname,
    filename: `${slug}.webp`,
    url: `/media/${slug}.webp`,
  }));

const option = (id: number) => ({
  id,
  chainoptionid: id,
  name: `Option ${id}`,
  cost: 0.5,
  isdefault: false,
  children: false,
  basecalories: 5,
  maxcalories: 0,
  metadata: [{ key: 'modifier-image', value: '/media/opt-bacon.webp' }],
  images: [],
  availability: { always: true, now: true, isdisabled: false },
  modifiers: null,
});

const group = (id: number) => ({
  id,
  chainmodifierid: id,
  description: 'Toppings:',
  explanationtext: null,
  mandatory: false,
  minselects: 0,
  maxselects: 3,
  supportschoicequantities: false,
  minchoicequantity: 0,
  maxchoicequantity: 0,
  minaggregatequantity: 0,
  maxaggregatequantity: 0,
  choicequantityincrement: 1,
  hidechoicecost: false,
  parentchoiceid: null,
  metadata: [{ key: 'layout', value: 'pill' }],
  options: Array.from({ length: 4 }, (_, index) => option(id * 10 + index)),
});

const product = (id: number) => ({
  id,
  category_id: Math.floor(id / 10),
  chainproductid: 7000 + id,
  name: `Bacon & Cheddar Burger ${id}`,
  description: 'Two slices of cheddar and crisp bacon.',
  cost: 8.99,
  basecalories: 880,
  maxcalories: 1310,
  minimumquantity: null,
  maximumquantity: null,
  maximumbasketquantity: null,
  images: images(`burger-${id}`),
  metadata: [
    { key: 'pdp-layout', value: 'product_image_right' },
    { key: 'ordering-tag-1', value: 'beef classic lunch' },
  ],
  menuitemlabels: [],
  unavailablehandoffmodes: [],
  availability: { always: true, now: true, isdisabled: false },
});

interface Answers {
  menu: Source<Menu>;
  groups: Source<OptionGroup>[];
}

function answers(products: number): Answers {
  const categories = Array.from({ length: products / 10 }, (_, index) => ({
    id: index,
    name: `Category ${index}`,
    description: '',
    images: images(`category-${index}`),
    metadata: [],
    products: Array.from({ length: 10 }, (__, position) => product(index * 10 + position)),
  }));
  const groups = Array.from({ length: products * 8 }, (_, index) => group(index));
  // Through JSON, as answers come: objects written in code have another, faster shape.
  return JSON.parse(
    JSON.stringify({
      menu: { id: 1001, store_id: 1001, imagepath: '/media/', restaurant: { id: 1001, utcoffset: -5 }, categories },
      groups,
    }),
  );
}

function build({ menu, groups }: Answers): [number, number] {
  const start = performance.now();
  const built: unknown[] = [new Menu(menu)];
  const menuDone = performance.now();
  for (const entry of groups) built.push(new OptionGroup(entry));
  return [menuDone - start, performance.now() - menuDone];
}

for (const products of [100, 400]) {
  const source = answers(products);
  const [firstMenu, firstGroups] = build(source);
  const runs = Array.from({ length: 200 }, () => build(source));
  // The quickest tenth: other programs on the machine disturb the rest.
  const quiet = (part: 0 | 1) =>
    runs
      .map((run) => run[part])
      .sort((a, b) => a - b)[20]
      .toFixed(2);
  console.log(
    `${products} products: menu ${quiet(0)} ms, option groups ${quiet(1)} ms (the first time ${firstMenu.toFixed(1)} and ${firstGroups.toFixed(1)} ms)`,
  );
}
