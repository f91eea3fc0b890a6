import { Basket } from '../../models/basket/basket';
import { Menu } from '../../models/menu/menu';
import { Restaurant } from '../../models/stores/restaurant';
import { User } from '../../models/guests/user';
import type { RootState } from './root-state';

/**
 * Turns plain copies of basket, store, menu and user into models and links the three: the basket to its store, the store to
 * its menu. Runs after every action, so it touches only what is missing. Changes the given record.
 */
export function rehydrateAppState(root: RootState): RootState {
  const app = root.appState;
  app.authentication &&= asModel(User, app.authentication);
  app.selectedLocation &&= asModel(Restaurant, app.selectedLocation);
  app.selectedMenu &&= asModel(Menu, app.selectedMenu);
  const { selectedLocation: store, selectedMenu: menu, basket } = app;
  if (store && menu && isSame(menu.restaurant?.id ?? menu.store_id, store.id)) {
    store.menu ??= menu;
    menu.restaurant ??= store;
  }
  // The guest may look at another store than the one of the basket.
  const restaurant = basket?.restaurant ?? (store && isSame(basket?.vendorid, store.id) ? store : undefined);
  if (basket && !(basket instanceof Basket)) app.basket = new Basket({ ...(basket as object), restaurant });
  else if (basket && !basket.restaurant && restaurant) basket.restaurant = restaurant;
  return root;
}

function asModel<T>(Model: new (source: object) => T, record: object): T {
  return record instanceof Model ? record : new Model(record);
}

function isSame(id: unknown, other: unknown): boolean {
  return id != null && String(id) === String(other);
}
