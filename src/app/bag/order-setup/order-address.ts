import type { Basket } from '../../core/models/basket/basket';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { addressText } from '../../core/util/addresses/address-text';

/** Where the order goes to, or where it comes from. */
export function orderAddress(basket: Basket, store: Restaurant | null): string {
  const place = basket.isDelivery() ? basket.deliveryaddress : store;
  return addressText({ ...place, building: null });
}
