/*
 * Matches menu and store by the first id the menu carries, compared as text.
 */
import type { Menu } from '../core/models/menu';
import type { Restaurant } from '../core/models/restaurant';

export function isMenuOf(menu: Menu, store: Restaurant): boolean {
  return String(menu.restaurant?.id ?? menu.store_id ?? menu.id) === String(store.id);
}
