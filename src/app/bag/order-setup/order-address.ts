import type { Basket } from '../../core/models/basket/basket';
import type { Restaurant } from '../../core/models/stores/restaurant';

/** Where the order goes to, or where it comes from. */
export function orderAddress(basket: Basket, store: Restaurant | null): string {
  const to = basket.deliveryaddress;
  const place = basket.isDelivery() ? { ...to, zip: to?.zipcode } : store;
  const region = [place?.state, place?.zip].filter(Boolean).join(' ');
  return [place?.streetaddress, place?.city, region].filter(Boolean).join(', ');
}
