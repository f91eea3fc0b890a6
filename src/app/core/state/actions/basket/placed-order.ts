import type { Basket } from '../../../models/basket/basket';
import { BasketProduct } from '../../../models/basket/basket-product';
import { Order } from '../../../models/orders/order';
import { STATUS_PREPPING, STATUS_RECEIVED, STATUS_SCHEDULED } from '../../../models/orders/order-status';
import { clockOffset } from '../../../models/stores/store-clock';
import { OffsetDate } from '../../../util/time/offset-date';

/** Milliseconds between a payment and the order that it may have placed; the device's clock may be off. */
const AROUND = 15 * 60_000;

/** Nothing leads from a bag to its order, so that one is looked for among the guest's recent ones. */
export function listedOrderOf({ vendorid, total }: Basket, recent: Order[], paidAt: number): Order | undefined {
  return recent.find(
    (order) =>
      order.vendorid === vendorid &&
      order.total === total &&
      Math.abs(paidAt - Number(order.timeplaced?.valueOf())) < AROUND,
  );
}

/** The order of a bag as the bag tells it, without id and number. `isLate`: what the bag says of its time is over. */
export function orderToldBy(basket: Basket, paidAt: number, isLate: boolean): Order {
  const held = basket.inManualFireMode();
  const soonest = isLate ? null : basket.getEarliestReadyTime();
  return new Order({
    ...basket,
    ignore: ['quorva', 'crosssell'],
    id: null,
    vendorname: basket.restaurant?.name,
    products: basket.products.map((line) => new BasketProduct({ ...line, ignore: ['categoryProduct'] })),
    status: held ? STATUS_RECEIVED : basket.timewanted ? STATUS_SCHEDULED : STATUS_PREPPING,
    timeplaced: OffsetDate.at(paidAt, clockOffset(basket.restaurant)),
    readytime: held ? null : (basket.timewanted ?? soonest),
  });
}
