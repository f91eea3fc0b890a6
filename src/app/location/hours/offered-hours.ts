import type { HoursLabel, Restaurant } from '../../core/models/restaurant';

export type HoursSection = 'pickupHours' | 'curbsideHours' | 'driveThruHours' | 'deliveryHours';

export interface OfferedHours {
  section: HoursSection;
  /** Under "Order.handoff_options" in the text table; with "_hours" behind it, the heading. */
  mode: string;
  /** The week from Sunday on. */
  days: HoursLabel[];
}

/** The weeks of a store, for each way it hands out food. Curbside and drive-thru keep the store's hours unless they have their own. */
export function offeredHours(store: Restaurant): OfferedHours[] {
  const business = store.getHours('business') ? (store.carryoutHoursLabel ?? null) : null;
  const own = (type: string) => (store.getHours(type) ? store.generateLabels(type) : business);
  const sections: [HoursSection, string, HoursLabel[] | null | undefined | false][] = [
    ['deliveryHours', 'delivery', store.canDeliver() && store.dispatchHoursLabel],
    ['pickupHours', 'pickup', !!store.canpickup && business],
    ['curbsideHours', 'curbside', !!store.supportscurbside && own('curbsidepickup')],
    ['driveThruHours', 'drive_thru', !!store.supportsdrivethru && own('drivethru')],
  ];
  return sections.flatMap(([section, mode, days]) => (days ? [{ section, mode, days }] : []));
}
