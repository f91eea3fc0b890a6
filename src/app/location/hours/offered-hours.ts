import type { HoursLabel, Restaurant } from '../../core/models/stores/restaurant';

export type HoursSection = 'pickupHours' | 'curbsideHours' | 'driveThruHours' | 'deliveryHours';

export interface OfferedHours {
  section: HoursSection;
  /** Under "Order.handoff_options" in the text table; with "_hours" behind it, the heading. */
  mode: string;
  /** The week from Sunday on. */
  days: HoursLabel[];
  today: string;
}

/** The weeks of a store, for each way it hands out food. Curbside and drive-thru keep the store's hours unless they have their own. */
export function offeredHours(store: Restaurant): OfferedHours[] {
  const own = (...types: string[]) => types.find((type) => store.getHours(type));
  const deliveries = store.candeliver ? 'delivery' : 'dispatch';
  const sections: [HoursSection, string, calendar: string | null | undefined | false][] = [
    ['deliveryHours', 'delivery', store.canDeliver() && !!store.calendars && deliveries],
    ['pickupHours', 'pickup', store.canpickup && own('business')],
    ['curbsideHours', 'curbside', store.supportscurbside && own('curbsidepickup', 'business')],
    ['driveThruHours', 'drive_thru', store.supportsdrivethru && own('drivethru', 'business')],
  ];
  return sections.flatMap(([section, mode, type]) =>
    type
      ? [{ section, mode, days: store.generateLabels(type), today: store.getLabel(store.getHoursForToday(type)) }]
      : [],
  );
}
