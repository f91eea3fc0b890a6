import type { Basket } from '../../../models/basket/basket';
import { BasketProduct } from '../../../models/basket/basket-product';
import { Order } from '../../../models/orders/order';
import { STATUS_PREPPING, STATUS_RECEIVED, STATUS_SCHEDULED } from '../../../models/orders/order-status';

/** Milliseconds for which one of the guest's orders may be the one just placed; the device's clock may be off. */
const JUST_NOW = 15 * 60_000;

/**
 * The order of a bag that was placed without an answer. Nothing leads from a bag to its order, so it is looked for among the
 * guest's recent ones; failing that it is told from the bag, and has neither id nor number.
 */
export function placedOrderOf(basket: Basket, recent: Order[]): Order {
  const now = basket.getCurrentTime();
  const listed = recent.find(
    ({ vendorid, total, timeplaced }) =>
      vendorid === basket.vendorid &&
      total === basket.total &&
      now.valueOf() - Number(timeplaced?.valueOf()) < JUST_NOW,
  );
  if (listed) return listed;
  const held = basket.inManualFireMode();
  return new Order({
    ...basket,
    ignore: ['quorva', 'crosssell'],
    id: null,
    vendorname: basket.restaurant?.name,
    products: basket.products.map((line) => new BasketProduct({ ...line, ignore: ['categoryProduct'] })),
    status: held ? STATUS_RECEIVED : basket.timewanted ? STATUS_SCHEDULED : STATUS_PREPPING,
    timeplaced: now,
    readytime: held ? null : (basket.timewanted ?? basket.getEarliestReadyTime()),
  });
}
