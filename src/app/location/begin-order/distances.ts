import type { Restaurant } from '../../core/models/stores/restaurant';
import { type Place, pointOf } from '../finder/store-lists';
import * as geometry from '../map/map-geometry';

const NEARBY_MILES = 30;

/** With two decimals. */
export function milesBetween(a: Place, b: Place): number {
  return Number(geometry.milesBetween(pointOf(a), pointOf(b)).toFixed(2));
}

export function storesNear(place: Place, stores: Restaurant[]): Restaurant[] {
  return stores.filter((store) => milesBetween(store, place) < NEARBY_MILES);
}

/** Orders stores by the distance that came with them, then by name. Without distances they keep their order. */
export function byDistance(a: Restaurant, b: Restaurant): number {
  if (a.distance == null || b.distance == null) return 0;
  return a.distance - b.distance || (a.name ?? '').localeCompare(b.name ?? '');
}
