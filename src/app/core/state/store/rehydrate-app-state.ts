import { Basket } from '../../models/basket';
import { Menu } from '../../models/menu';
import { Restaurant } from '../../models/restaurant';
import { User } from '../../models/user';
import type { RootState } from './root-state';

const MODELS = { authentication: User, selectedLocation: Restaurant, selectedMenu: Menu };

/**
 * Turns plain copies of basket, store, menu and user into models and links the three: the basket to its store, the store to
 * its menu. Runs after every action, so it touches only what is missing. Changes the given record.
 */
export function rehydrateAppState(root: RootState): RootState {
  const app: Record<string, any> = root.appState;
  for (const [key, Model] of Object.entries(MODELS)) {
    if (app[key] && !(app[key] instanceof Model)) app[key] = new Model(app[key]);
  }
  const { selectedLocation: store, selectedMenu: menu, basket } = root.appState;
  if (store && menu && isSame(menu.restaurant?.id ?? menu.store_id, store.id)) {
    store.menu ??= menu;
    menu.restaurant ??= store;
  }
  // The guest may look at another store than the one of the basket.
  const restaurant = basket?.restaurant ?? (store && isSame(basket?.vendorid, store.id) ? store : undefined);
  if (basket && !(basket instanceof Basket)) app['basket'] = new Basket({ ...(basket as object), restaurant });
  else if (basket && !basket.restaurant && restaurant) basket.restaurant = restaurant;
  return root;
}

function isSame(id: unknown, other: unknown): boolean {
  return id != null && String(id) === String(other);
}
