/*
 * Checks both ways of recognising a favourite store: against a list of stores, and against the
 * comma-separated references of a loyalty profile.
 */
import { PunchhUser } from '../../core/models/providers/punchh-user';
import { Restaurant } from '../../core/models/stores/restaurant';
import { isCurrentLocationInProfileFavouriteExtrefs, isFavoriteInOloList } from './favorite-store';

const store = new Restaurant({ id: 7, extref: '107' });

// The first row matches by id, text against number; the second has another id but the same
// reference once trimmed.
it.each([
  [{ id: '7', extref: null }, true],
  [{ id: 8, extref: ' 107 ' }, true],
  [{ id: 8, extref: '108' }, false],
])('knows a favourite by number or reference: %o', (favorite, expected) => {
  expect(isFavoriteInOloList(store, [new Restaurant(favorite)])).toBe(expected);
  // Two stores without a reference must not match through their equally empty references.
  expect(isFavoriteInOloList(new Restaurant({ id: 1 }), [new Restaurant({ id: 2 })])).toBe(false);
});

it('reads the favourites of the loyalty profile', () => {
  const profile = new PunchhUser({ favouriteLocationExtrefs: '101 , 107' });
  expect(isCurrentLocationInProfileFavouriteExtrefs(store, profile)).toBe(true);
  expect(isCurrentLocationInProfileFavouriteExtrefs(new Restaurant({ id: 9, extref: ' ' }), null)).toBe(false);
});
