// What the analytics events of tiles, menus and product pages have in common.
import type { Basket } from '../../core/models/basket/basket';
import type { Product } from '../../core/models/menu/product';
import { settingsStore } from '../../core/settings/settings-store';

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
