import type { Restaurant } from '../stores/restaurant';

/** What takes the place of a pickup inside where a store offers none, in the order of preference. */
const OTHER_PICKUPS = [
  { mode: 'curbside', flag: 'supportscurbside' },
  { mode: 'drivethru', flag: 'supportsdrivethru' },
  { mode: 'dinein', flag: 'supportsdinein' },
] as const;

interface PickupWish {
  /** The bag's mode so far. */
  current: string | null | undefined;
  wanted: string | null | undefined;
  /** Dine-in counts only where the guest has chosen it, and never stands in for a pickup. */
  dineInByChoiceOnly?: boolean;
}

/** How a bag that isn't delivered is handed over at the store: as wanted, or else in the nearest way that the store has. */
export function pickupModeAt(store: Restaurant, { current, wanted, dineInByChoiceOnly }: PickupWish): string {
  const standsIn = (mode: string) =>
    !store.canpickup && (current === mode || (current === 'pickup' && !(dineInByChoiceOnly && mode === 'dinein')));
  return OTHER_PICKUPS.find(({ mode, flag }) => store[flag] && (wanted === mode || standsIn(mode)))?.mode ?? 'pickup';
}
