/*
 * Helpers without state that narrow lists of stores and do the arithmetic for map points. The list
 * functions return new arrays in the same order.
 */
import type { MapPoint } from '../../core/contracts/map-provider';
import type { Restaurant } from '../../core/models/stores/restaurant';
import type { LocationFilters } from '../cards/custom-location-filter-component';

export interface Place {
  latitude?: number | null;
  longitude?: number | null;
}

/** Of stores that are there more than once, the first stays. */
export function withoutRepeats(stores: Restaurant[]): Restaurant[] {
  const ids = new Set<unknown>();
  // `add` returns the set, which is truthy, so a new id is recorded and kept in one step: 4, 7, 4
  // gives 4, 7.
  return stores.filter(({ id }) => !ids.has(id) && ids.add(id));
}

/** `hidden` holds the references of stores that the restaurant's staff keeps out of lists. */
export function isHidden({ extref }: { extref?: string | null }, hidden: unknown): boolean {
  return !!extref && Array.isArray(hidden) && hidden.includes(extref);
}

/**
 * Filters add up; one that is off or absent excludes nothing.
 */
export function filterStores(stores: Restaurant[], filters: Partial<LocationFilters>): Restaurant[] {
  return stores.filter(
    (store) =>
      (!filters.openNow || store.iscurrentlyopen) &&
      (!filters.inStore || store.canpickup) &&
      (!filters.driveThru || store.supportsdrivethru) &&
      (!filters.curbside || store.supportscurbside),
  );
}

/**
 * Null becomes 0 but undefined becomes NaN.
 */
export const pointOf = ({ latitude, longitude }: Place): MapPoint => ({
  lat: Number(latitude),
  lng: Number(longitude),
});

export function mean(values: number[]): number {
  // An empty list gives NaN, from 0 / 0.
  return values.reduce((sum, value) => sum + value, 0) / values.length;
}
