/*
 * Decides whether a store delivers to an address, by great-circle distance for listed places and
 * by zip area otherwise.
 */
import { PLACES } from '../seed/places.ts';
import type { StoreSeed } from '../seed/stores.ts';

const EARTH_RADIUS_MILES = 3958.8;
const radians = (degrees: number) => (degrees * Math.PI) / 180;
/**
 * Makes "12 Oak St" and "12 oak  st" compare as equal.
 */
const plain = (text: string) => text.replace(/\s+/g, '').toLowerCase();

interface Position {
  latitude: number;
  longitude: number;
}

export function miles(one: Position, other: Position): number {
  // The haversine formula; it stays accurate over short distances, where a plain arc cosine loses
  // digits.
  const half = (a: number, b: number) => Math.sin(radians(b - a) / 2) ** 2;
  const chord =
    half(one.latitude, other.latitude) +
    Math.cos(radians(one.latitude)) * Math.cos(radians(other.latitude)) * half(one.longitude, other.longitude);
  return 2 * EARTH_RADIUS_MILES * Math.asin(Math.sqrt(chord));
}

/** Known addresses go by distance; all others by the first three characters of the zip code. */
export function delivers(store: StoreSeed, address: { streetaddress: string; zipcode: string }): boolean {
  const known = PLACES.find(
    (place) =>
      place.number &&
      plain(place.number + place.street) === plain(address.streetaddress) &&
      plain(place.postalCode) === plain(address.zipcode),
  );
  // A listed place marked as not delivered is refused even inside the radius, without falling back
  // to the zip code.
  if (known) return known.delivered && miles(store, known) <= store.radius;
  const area = plain(address.zipcode).slice(0, 3);
  // The length check matters because an empty area would match the start of every zip code.
  return area.length === 3 && plain(store.zip).startsWith(area);
}
