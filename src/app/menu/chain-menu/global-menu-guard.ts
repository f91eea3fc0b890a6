import { Injectable, inject } from '@angular/core';
import { type CanActivate, Router, type UrlTree } from '@angular/router';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { isCateringStore, onCateringSite } from '../../core/util/addresses/catering-site';

/**
 * The store whose menu guests with a basket get in place of the chain-wide one. None for a catering order that was repeated on
 * the ordering site: the menu there stays the ordinary one.
 */
export function menuStoreOf({ basket, selectedLocation }: AppStateSelectors['snapshot']): string | null {
  const slug = selectedLocation?.slug ?? basket?.restaurant?.slug;
  if (!basket || !slug || !settingsStore.globalMenuAutoRedirect) return null;
  return isCateringStore({ slug }) === onCateringSite() ? slug : null;
}

/** Leads guests with a basket from the chain-wide menu to that of their store. */
@Injectable({ providedIn: 'root' })
export class GlobalMenuGuard implements CanActivate {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly appStateActions = inject(AppStateActions);
  private readonly router = inject(Router);

  canActivate(): boolean | UrlTree {
    const slug = menuStoreOf(this.appStateSelectors.snapshot);
    if (slug) {
      this.appStateActions.clearProductRedirect();
      return this.router.createUrlTree(['/location', slug, 'menu']);
    }
    // "/" leads back here, so a chain without a common menu begins with its restaurants
    return settingsStore.globalMenuId ? true : this.router.createUrlTree(['/order/finder']);
  }
}
