/*
 * Turns a catering basket into the tracking event for viewing the cart or beginning checkout:
 * products become items, basket and store fill the other parameters, and checkout alone adds the
 * discount.
 */
import type { Basket } from '../../core/models/basket/basket';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';

export function cateringBagEvent(
  event_name: 'catering_view_cart' | 'catering_begin_checkout',
  basket: Basket,
  store: Restaurant | null,
  currency: string,
): GenericTrackingEvent {
  // Without `quorva` or its products the event still goes out, with an empty list of items.
  const items = (basket.quorva?.products ?? []).map((product) => ({
    item_id: product.chainproductid,
    item_name: product.name,
    item_brand: settingsStore.vendorName,
    item_category: product.category?.name,
    price: product.totalcost,
    quantity: product.quantity,
    affiliation: basket.vendorid,
    item_list_name: `Menu - ${product.category?.name}`,
  }));
  const params = {
    order_mode: basket.deliverymode,
    store_name: store?.name,
    store_id: store?.id,
    basket_id: basket.id,
    ...(event_name === 'catering_begin_checkout' && discountOf(basket)),
    ecommerce: { currency, value: basket.subtotal, items },
  };
  return new GenericTrackingEvent({ event_name, params });
}

/**
 * A coupon goes before a reward, and just the first reward counts. With neither, the type stays
 * undefined and `coupon` is 'none'. A `discount` of 0 is kept, as `??` passes over null and
 * undefined alone.
 */
function discountOf({ coupon, appliedrewards, discount, coupondiscount }: Basket) {
  const reward = appliedrewards?.[0];
  return {
    discount_amount: discount ?? coupondiscount,
    discount_type: coupon ? 'coupon' : reward && 'rewards',
    coupon: coupon?.couponcode ?? reward?.getId() ?? 'none',
  };
}
