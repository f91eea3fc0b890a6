/*
 * Serves the menu of a store, the option groups of a product and the notices of a store. The menu
 * handler picks a catering or an ordinary menu from the world, then builds copies of its
 * categories and products with icons, serving state and filtering for this request. Spreading
 * instead of assigning keeps the values of one request out of the records it was given.
 */
import type { FastifyInstance } from 'fastify';
import type { Category, Group, Mode, Product } from '../records.ts';
import { refusal } from '../refusal.ts';
import { isCatering, origin, params, query } from '../request.ts';
import { isServedAt } from '../rules/lines.ts';
import { isMode } from '../rules/modes.ts';
import { wallTime } from '../rules/time.ts';
import { slugOf } from '../seed/build-menu.ts';
import { CHAIN_MENU_STORE } from '../seed/stores.ts';
import type { World } from '../world.ts';

/**
 * A missing or unknown mode counts as pickup instead of being refused.
 */
const modeOf = (text: string | undefined): Mode => (isMode(text) ? text : 'pickup');
/**
 * Goes down through the modifiers of each remaining option, so a disabled option disappears with
 * everything nested beneath it. Groups stay even when left without options.
 */
const withoutDisabled = (groups: Group[]): Group[] =>
  groups.map((group) => ({
    ...group,
    options: group.options
      .filter(({ availability }) => !availability.isdisabled)
      .map((option) => ({ ...option, modifiers: option.modifiers && withoutDisabled(option.modifiers) })),
  }));

/** Stores that leave their notices to the chain-wide ones. */
const WITHOUT_NOTICES = [1003, 1010];
const notice = (code: string, name: string, disclaimer: string, filename: string) => ({
  code,
  name,
  disclaimer,
  images: [
    { groupname: 'desktop-disclaimer', description: name, isdefault: true, filename, url: `/media/${filename}` },
  ],
});
const NOTICES = [
  notice('SODIUM_ICON', 'High sodium', 'SODIUM_ICON marks items high in sodium.', 'note-sodium.webp'),
  notice('**', 'Cooked to order', '** Cooked to order. See our <a href="/menu">menu</a>.', 'note-cooked.webp'),
];

export function menuRoutes(api: FastifyInstance, world: World): void {
  api.get('/api/olo/restaurants/:store/menu', (request) => {
    const seed = world.seed(params(request)['store']);
    const { includedisabled, deliverymode } = query(request);
    // A store that is catering by its seed gets that menu regardless of the request; for others
    // the request counts only at `CHAIN_MENU_STORE`.
    const catering = seed.catering || (seed.id === CHAIN_MENU_STORE && isCatering(request));
    const menu = world.menu(seed, modeOf(deliverymode), catering);
    const wall = wallTime(world.now, seed.zone);

    const current = (record: Product): Product => {
      const { availability } = record;
      // Only products with serving times get a `now` flag, worked out against the store's own wall
      // time; the rest pass through unchanged.
      if (!availability.times) return record;
      return { ...record, availability: { ...availability, now: isServedAt(record, wall) } };
    };
    const shown = (category: Category): Category => {
      const icon = `${origin(request)}/media/${slugOf(category.name)}`;
      return {
        ...category,
        metadata: [
          ...category.metadata,
          { key: 'icon-active', value: `${icon}-on.webp` },
          { key: 'icon-inactive', value: `${icon}-off.webp` },
        ],
        products: category.products
          .filter(({ availability }) => includedisabled === 'true' || !availability.isdisabled)
          .map(current),
      };
    };
    return {
      id: seed.id,
      store_id: seed.id,
      imagepath: '/media/',
      restaurant: world.store(seed, origin(request)),
      categories: menu.categories.map(shown),
      singleusecategories: menu.singleUse.map(shown),
    };
  });

  api.get('/api/olo/products/:product/modifiers', (request) => {
    const { includedisabled, deliverymode } = query(request);
    const product = world.product(Number(params(request)['product']), modeOf(deliverymode));
    if (!product) throw refusal(900);
    const groups = product.groups();
    // The query value is text, so anything but exactly `true` hides disabled options.
    return { optiongroups: includedisabled === 'true' ? groups : withoutDisabled(groups) };
  });

  api.get('/api/olo/restaurants/:store/disclaimers', (request) => {
    const { id } = world.seed(params(request)['store']);
    return { imagepath: '/media/', disclaimers: WITHOUT_NOTICES.includes(id) ? [] : NOTICES };
  });
}
