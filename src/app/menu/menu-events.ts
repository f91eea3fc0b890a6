import type { Basket } from '../core/models/basket';
import type { Category } from '../core/models/category';
import { GenericTrackingEvent } from '../core/models/generic-tracking-event';
import type { Product } from '../core/models/product';
import { settingsStore } from '../core/settings/settings-store';

/** Where a menu event happened: in the chain-wide menu, or with a basket at a store. */
export interface OrderPlace {
  order_mode?: string;
  store_name?: string | null;
  store_id?: string;
  basket_id?: string;
  affiliation?: string;
}

export const NO_STORE: Required<OrderPlace> = {
  order_mode: 'None',
  store_name: 'None',
  store_id: 'None',
  basket_id: 'None',
  affiliation: 'None',
};

/** Without a basket its facts are absent. */
export function placeOf(basket: Basket | null | undefined): OrderPlace {
  if (!basket) return {};
  const vendor = String(basket.vendorid);
  return {
    order_mode: basket.deliverymode,
    store_name: basket.restaurant?.name,
    store_id: vendor,
    basket_id: basket.id,
    affiliation: vendor,
  };
}

/** The guest sees a category, or has chosen it in the category bar. */
export function categoryEvent(
  event: 'menu_category_view' | 'menu_category_click',
  category: string | undefined,
  place: string | null | undefined,
): GenericTrackingEvent {
  return new GenericTrackingEvent({ event, params: { category_name: category || 'CATERING', menu_location: place } });
}

export function cateringEntryEvent(place: 'Menu - View Catering Menu' | 'Menu - Catering Menu'): GenericTrackingEvent {
  return new GenericTrackingEvent({ event_name: 'catering_order_entry', params: { entry_location: place } });
}

/** The guest sees a category of the catering menu. */
export function cateringListEvent(category: Category, place: OrderPlace, currency: string): GenericTrackingEvent {
  const { affiliation, ...order } = place;
  return new GenericTrackingEvent({
    event_name: 'catering_view_item_list',
    params: {
      ...order,
      item_list_name: `Menu - ${category.name}`,
      ecommerce: {
        currency,
        items: category.products.map((product, index) => ({
          ...cateringItem(product, category.name, affiliation),
          index: index + 1,
        })),
      },
    },
  });
}

export function cateringItem(product: Product, category: string | undefined, affiliation: string | undefined): object {
  return {
    item_id: product.id,
    item_name: product.name,
    item_brand: settingsStore.vendorName,
    item_category: category,
    price: product.cost ?? 0,
    quantity: '1',
    affiliation,
  };
}
