import type { BasketProduct } from '../basket/basket-product';
import type { FavoriteOrder } from './favorite-order';
import type { Order } from './order';

/**
 * The favourite that an order repeats: the same products with the same choices from the same store, in whatever order. How
 * many of each, for whom, and special instructions don't count.
 */
export function matchingFavorite(order: Order, favorites: FavoriteOrder[]): FavoriteOrder | null {
  const wanted = favoriteKey(order);
  return favorites.find((favorite) => favoriteKey(favorite) === wanted) ?? null;
}

/** Guests may give a name twice: then it is the favourite that `source` is or repeats, else the first. */
export function favoriteNamed(
  name: string | null | undefined,
  favorites: FavoriteOrder[] | null | undefined,
  source?: Order | FavoriteOrder | null,
): FavoriteOrder | undefined {
  const named = favorites?.filter((favorite) => favorite.name === name) ?? [];
  const key = source && favoriteKey(source);
  return (
    named.find(({ id }) => id === source?.id) ?? named.find((favorite) => favoriteKey(favorite) === key) ?? named[0]
  );
}

function favoriteKey({ vendorid, products }: Order | FavoriteOrder): string {
  return JSON.stringify([vendorid, byName(products ?? []).map(lineKey)]);
}

function lineKey({ name, choices }: BasketProduct): unknown[] {
  return [name, byName(choices ?? []).map((choice) => [choice.name, choice.quantity])];
}

function byName<T extends { name?: string | null }>(entries: T[]): T[] {
  const nameOf = (entry: T) => entry.name ?? '';
  return [...entries].sort((a, b) => (nameOf(a) < nameOf(b) ? -1 : Number(nameOf(a) > nameOf(b))));
}
