import type { BasketProduct } from '../../core/models/basket-product';
import type { FavoriteOrder } from '../../core/models/favorite-order';
import type { Order } from '../../core/models/order';

/**
 * The favourite that an order repeats: the same products with the same choices from the same store, in whatever order. How
 * many of each, for whom, and special instructions don't count.
 */
export function matchingFavorite(order: Order, favorites: FavoriteOrder[]): FavoriteOrder | null {
  const wanted = favoriteKey(order);
  return favorites.find((favorite) => favoriteKey(favorite) === wanted) ?? null;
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
