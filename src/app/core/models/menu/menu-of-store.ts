import type { Menu } from './menu';
import type { Restaurant } from '../stores/restaurant';
import type { AppState } from '../../state/store/app-state';

export function isMenuOf(menu: Menu, store: Restaurant): boolean {
  return String(menu.restaurant?.id ?? menu.store_id ?? menu.id) === String(store.id);
}

/** Where a guest goes on who keeps their bag at its store. */
export function menuOfBag({ basket, selectedLocation }: Pick<AppState, 'basket' | 'selectedLocation'>): string {
  const slug = (basket?.restaurant ?? selectedLocation)?.slug;
  return slug ? `/location/${slug}/menu` : '/order/my-bag';
}
