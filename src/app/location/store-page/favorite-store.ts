/*
 * Decides whether a store is a favourite, either among a list of stores or among the references in
 * a loyalty profile. Both checks compare trimmed references, and an empty reference matches
 * nothing.
 */
import type { PunchhUser } from '../../core/models/providers/punchh-user';
import type { Restaurant } from '../../core/models/stores/restaurant';

const referenceOf = ({ extref }: Restaurant): string => String(extref ?? '').trim();

/** Stores that moved to a new number keep their reference. */
export function isFavoriteInOloList(store: Restaurant, favorites: Restaurant[]): boolean {
  const extref = referenceOf(store);
  return favorites.some(
    (other) =>
      (other.id != null && String(other.id) === String(store.id)) || (!!extref && referenceOf(other) === extref),
  );
}

/** The profile has its list under one of several names. */
export function getProfileFavouriteExtrefs(profile: PunchhUser | null): string[] {
  const list = profile?.favouriteLocationExtrefs ?? profile?.favourite_location_ids ?? profile?.favouriteLocationIds;
  // '101 , 107' becomes ['101', '107']. A missing list becomes [''], not an empty array, so
  // callers have to rule out an empty reference themselves.
  return String(list ?? '')
    .split(',')
    .map((entry) => entry.trim());
}

export function isCurrentLocationInProfileFavouriteExtrefs(store: Restaurant, profile: PunchhUser | null): boolean {
  const extref = referenceOf(store);
  return !!extref && getProfileFavouriteExtrefs(profile).includes(extref);
}
