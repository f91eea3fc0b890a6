import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { cateringSlug } from '../../core/util/addresses/catering-site';

/** A store's menu on the catering site, where it goes by a name of its own. */
export const cateringMenuAddress = ({ slug }: Restaurant): string =>
  `${settingsStore.cateringbaseUrl}/location/${cateringSlug(slug)}/menu`;

/** The guest leaves for the catering site; `place` says from where. */
export const cateringEntry = (place: string, { name, id }: Restaurant): GenericTrackingEvent =>
  new GenericTrackingEvent({
    event_name: 'catering_store_order_entry',
    params: { entry_location: place, store_name: name, store_id: id },
  });
