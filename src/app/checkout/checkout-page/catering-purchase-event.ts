/*
 * Builds the tracking event for a placed catering order by extending the parameters of the
 * begin-checkout event with payment, discount and order figures.
 */
import { cateringBagEvent } from '../../bag/bag-page/catering-bag-event';
import type { Basket } from '../../core/models/basket/basket';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import type { Order } from '../../core/models/orders/order';
import type { Restaurant } from '../../core/models/stores/restaurant';

export function cateringPurchaseEvent(
  basket: Basket,
  store: Restaurant | null,
  currency: string,
  order: Order | null | undefined,
  paymentType: string,
): GenericTrackingEvent {
  // Taken out of the rest so that its fields can be merged with the order's below instead of being
  // replaced.
  const { ecommerce, ...params } = cateringBagEvent('catering_begin_checkout', basket, store, currency).params!;
  // A basket discount of 0 gives way to the coupon's: 0 and 5 report 5, but 3 and 5 report 3.
  return new GenericTrackingEvent({
    event_name: 'catering_purchase',
    params: {
      ...params,
      discount_amount: basket.discount || basket.coupondiscount,
      fees: basket.totalfees,
      ecommerce: {
        ...(ecommerce as object),
        payment_type: paymentType,
        transaction_id: `T${order?.oloid}`,
        tax: order?.salestax,
        shipping: order?.customerhandoffcharge,
      },
    },
  });
}
