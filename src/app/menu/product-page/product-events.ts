import type { Basket } from '../../core/models/basket/basket';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import type { Product } from '../../core/models/menu/product';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { toUSD } from '../../core/util/numbers';
import { NO_STORE, cateringItem, placeOf } from '../../product/tile/event-parts';

/** "burgers & more" gives "Burgers & More". */
export function capitalizeEachWord(text: string): string {
  return text.toLowerCase().replace(/(?<!\w)\w/g, (letter) => letter.toUpperCase());
}

/** The guest goes back to the menu, or to one of its categories. */
export function breadcrumbEvent(store: Restaurant | null, category?: { name?: string; slug?: string }) {
  const menu = store ? `/location/${store.slug}/menu` : '/menu';
  return new GenericTrackingEvent({
    event_name: 'breadcrumb_click',
    params: {
      link_click: store && category ? `${menu}?category_slug=${category.slug}` : menu,
      link_text: category ? capitalizeEachWord(category.name ?? '') : 'Menu',
      menu_location: store ? store.name : 'Global Menu',
    },
  });
}

/** Without a store: in the chain-wide menu. */
export function startOrderEvent({ name, category }: Product) {
  return new GenericTrackingEvent({
    event_name: 'menu_order_start',
    params: { item_name: name, category_name: category?.name, menu_location: 'Global Menu' },
  });
}

/** `basket` is "none" in the chain-wide menu. */
export function cateringViewEvent(product: Product, basket: Basket | null | undefined | 'none', currency: string) {
  const { affiliation, ...order } = basket === 'none' ? NO_STORE : placeOf(basket);
  const category = product.category;
  const index = (category?.products ?? []).findIndex(({ id }) => id === product.id) + 1;
  return new GenericTrackingEvent({
    event_name: 'catering_view_item',
    params: {
      ...order,
      item_list_name: `Menu - ${category?.name}`,
      ecommerce: { currency, items: [{ ...cateringItem(product, category?.name, affiliation), index }] },
    },
  });
}

interface CartChange {
  product: Product;
  /** The bag's line, when the guest has changed one. */
  line: BasketProduct | null;
  /** How many more the guest takes; fewer when negative. */
  delta: number;
  basket: Basket | null | undefined;
  store: Restaurant | null | undefined;
  currency: string;
}

/** A new item for the catering bag, or another quantity of one that is in it. */
export function cateringCartEvent({ product, line, delta, basket, store, currency }: CartChange) {
  const order = {
    order_mode: basket?.deliverymode,
    store_name: store?.name,
    store_id: store?.id,
    basket_id: basket?.id,
  };
  const isRemoval = delta < 0;
  const price = (isRemoval ? line?.costperproduct : product.cost) ?? 0;
  const quantity = Math.abs(delta);
  const item = {
    item_id: isRemoval ? product.chainproductid : String(product.chainproductid),
    item_name: product.name,
    item_brand: settingsStore.vendorName,
    item_category: product.category?.name,
    price,
    quantity,
    affiliation: isRemoval ? basket?.vendorid : store?.id,
    item_list_name: `Menu - ${product.category?.name}`,
  };
  return new GenericTrackingEvent({
    event_name: isRemoval ? 'catering_remove_from_cart' : 'catering_add_to_cart',
    params: {
      ...order,
      ...(!isRemoval && { add_method: 'pdp' }),
      ecommerce: { currency, value: toUSD(price * quantity), items: [item] },
    },
  });
}

/** The combo is in the bag, where its single item had been wanted first. */
export function comboAddedEvent({ name, category }: Product, value: number, quantity: number) {
  return new GenericTrackingEvent({
    event_name: 'combo_add_to_cart',
    params: { item_name: name, category_name: category?.name, value, quantity },
  });
}

export function comboUpgradeEvent({ name, category }: Product) {
  return new GenericTrackingEvent({
    event_name: 'combo_upgrade_pdp',
    params: { item_name: name, category_name: category?.name },
  });
}
