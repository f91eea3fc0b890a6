import { Injectable, inject } from '@angular/core';
import { Router, type UrlSegment, type UrlTree } from '@angular/router';
import { QuorvaLocationService } from '../../../api/clients/quorva-location-service';
import { Basket } from '../../../core/models/basket/basket';
import type { Restaurant } from '../../../core/models/stores/restaurant';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateActions } from '../../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { KioskResetService } from '../../services/kiosk/kiosk-reset-service';

const PAUSED = 'paused';
const CONFIRMATION = 'order/confirmation';
const BAG_PAGES = /^order\/(my-bag|checkout)/;

/** The pages that a kiosk has beside its store's menu. */
const OWN_PAGES =
  /^(account|whats-hot|my-rewards|order\/(my-bag|checkout|confirmation|recents?|favorites|my-rewards|dashboard))(\/|$)/;

/** Where an address leads on the kiosk of the store `slug`; null where it may be opened as it is. */
export function kioskDetour(path: string[], slug: string): string[] | null {
  const [first, second, third] = path;
  if (OWN_PAGES.test(path.join('/'))) return null;
  if (first === 'location' && second === slug && (third === 'menu' || third === 'modal')) return null;
  return ['/location', slug, 'menu', ...(first === 'menu' && second !== 'not-found' ? path.slice(1) : [])];
}

/** Keeps a kiosk at the store that it stands in: the chain-wide menu, the finder and other stores lead to its own menu. */
@Injectable({ providedIn: 'root' })
export class KioskGuard {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly quorvaLocationService = inject(QuorvaLocationService);
  private readonly kioskResetService = inject(KioskResetService);
  private readonly router = inject(Router);

  async canMatch(segments: UrlSegment[]): Promise<true | UrlTree> {
    let path = segments.map((segment) => segment.path);
    if (this.kioskResetService.isDue && path.join('/') !== CONFIRMATION) {
      await this.kioskResetService.reset();
      path = [];
    }
    if (path[0] === PAUSED) return true;
    const store = await this.findStore();
    if (!store?.slug) return this.router.createUrlTree([PAUSED]);
    if (BAG_PAGES.test(path.join('/')) && !(await this.bringBagTo(store))) path = [];
    const detour = kioskDetour(path, store.slug);
    if (detour) return this.router.createUrlTree(detour);
    if (path[0] === 'location') await this.beginBag(store);
    return true;
  }

  /** The menu begins a bag only when it comes to a store anew, and a reset leaves the store selected. */
  private async beginBag(store: Restaurant): Promise<void> {
    const { basket, selectedLocation } = this.appStateSelectors.snapshot;
    if (basket || selectedLocation !== store) return;
    await this.appStateActions.getLocation(store.id!).catch(() => undefined); // the menu tells what is wrong
  }

  private async findStore(): Promise<Restaurant | undefined> {
    const id = settingsStore.kioskLocationId;
    const { selectedLocation } = this.appStateSelectors.snapshot;
    if (id === undefined) return undefined;
    if (selectedLocation?.id === id) return selectedLocation;
    return this.quorvaLocationService.location(id).catch(() => undefined); // logged with the request
  }

  /** An earlier order that a guest repeats may be another store's, or a delivery. Answers whether it can be had here. */
  private async bringBagTo(store: Restaurant): Promise<boolean> {
    const { basket } = this.appStateSelectors.snapshot;
    if (!basket?.vendorid || (basket.vendorid === store.id && !basket.isDelivery())) return true;
    return this.appStateActions.transferBasket(store, Basket.MODE_PICKUP).then(
      () => true,
      () => false, // reported already
    );
  }
}
