import type { Basket } from '../../core/models/basket/basket';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { addressText } from '../../core/util/addresses/address-text';

/** Icon and name of each way to hand an order over; pickup and curbside share one. */
const HANDOFFS: Record<string, { icon: string; label: string }> = {
  drivethru: { icon: 'drive-thru-16', label: 'Drive-Thru' },
  delivery: { icon: 'delivery-16', label: 'Delivery' },
  dispatch: { icon: 'delivery-16', label: 'Delivery' },
  dinein: { icon: 'dine-in-16', label: 'Dine-In' },
};

export function handoffOf(basket: Basket): { icon: string; label: string } {
  return HANDOFFS[basket.deliverymode ?? ''] ?? { icon: 'carry-out-16', label: 'Carry-Out' };
}

/** Where the order goes: the guest's address for deliveries, none for the drive-through, else the store's. */
export function addressOf(basket: Basket, store: Restaurant): string {
  if (basket.isDriveThru()) return '';
  const place = basket.isDelivery() ? basket.deliveryaddress : store;
  return addressText({ ...place, building: null });
}
