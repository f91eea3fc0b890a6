/*
 * Turns a bag made from an earlier order into the analytics event for food added. cateringReorder
 * takes the lines of the basket through cateringItems and puts the result, with the subtotal, into
 * the event's parameters. The event is only built here; the caller has to send it.
 */
import type { Basket } from '../../core/models/basket/basket';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import type { AddMethod } from '../../core/models/enumerations';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';

/** What analytics hears of each line; what isn't known of it is left out. */
export function cateringItems(lines: BasketProduct[], vendorid: number | null | undefined): Record<string, unknown>[] {
  return lines.map(({ categoryProduct: product, quantity }) => {
    const category = product?.category?.name;
    const item = {
      item_id: textOf(product?.chainproductid),
      item_name: product?.name,
      item_brand: settingsStore.vendorName,
      item_category: category,
      price: product?.cost,
      quantity,
      affiliation: textOf(vendorid),
      item_list_name: category && `Menu - ${category}`,
    };
    // Goes by truthiness, so undefined values never become keys of the item; 0 and empty text are
    // dropped in the same way.
    return Object.fromEntries(Object.entries(item).filter(([, value]) => value));
  });
}

/** On the catering site, an order placed again counts as food added to the bag. */
export function cateringReorder(
  basket: Basket,
  store: Restaurant | null | undefined,
  currency: string,
  add_method: AddMethod,
): GenericTrackingEvent {
  // The value is the basket's own subtotal, not a sum over the items.
  const ecommerce = { currency, value: basket.subtotal, items: cateringItems(basket.products, basket.vendorid) };
  const params = {
    order_mode: basket.getDeliveryMode(),
    store_name: store?.name ?? basket.restaurant?.name,
    store_id: textOf(store?.id ?? basket.vendorid),
    basket_id: basket.id,
    add_method,
    ecommerce,
  };
  return new GenericTrackingEvent({ event_name: 'catering_add_to_cart', params });
}

/**
 * Only null and undefined give undefined. An id of 0 becomes '0', which is truthy and so gets past
 * the filter in cateringItems.
 */
const textOf = (id: number | string | null | undefined) => (id == null ? undefined : String(id));
