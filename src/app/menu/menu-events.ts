/*
 * Builds the analytics events of the menu and returns them; sending is left to the caller. The
 * category event puts its name under `event`, the two catering ones under `event_name`.
 */
import type { Category } from '../core/models/menu/category';
import { GenericTrackingEvent } from '../core/models/events/generic-tracking-event';
import { type OrderPlace, cateringItem } from '../product/tile/event-parts';

/** The guest sees a category, or has chosen it in the category bar. */
export function categoryEvent(
  event: 'menu_category_view' | 'menu_category_click',
  category: string | undefined,
  place: string | null | undefined,
): GenericTrackingEvent {
  // An undefined or empty category name is reported as CATERING; a missing place is passed on as
  // it is.
  return new GenericTrackingEvent({ event, params: { category_name: category || 'CATERING', menu_location: place } });
}

export function cateringEntryEvent(place: 'Menu - View Catering Menu' | 'Menu - Catering Menu'): GenericTrackingEvent {
  return new GenericTrackingEvent({ event_name: 'catering_order_entry', params: { entry_location: place } });
}

/** The guest sees a category of the catering menu. */
export function cateringListEvent(category: Category, place: OrderPlace, currency: string): GenericTrackingEvent {
  // The affiliation goes to each item below, the rest of the place to the event itself.
  const { affiliation, ...order } = place;
  // Positions count from 1: the third product gets index 3.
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
