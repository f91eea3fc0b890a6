import { Injectable, inject } from '@angular/core';
import { type CanActivate, Router, type UrlTree } from '@angular/router';
import type { Basket } from '../../models/basket/basket';
import { AppStateSelectors } from '../../state/app-state-selectors';

/** Whether the store knows what it needs to find the guest's car. What is asked as "other" may stay empty. */
export function customFieldsComplete(basket: Basket): boolean {
  return !basket.customfields?.some(
    ({ value, isrequired, scope, label }) =>
      !value && isrequired && scope?.includes('curbside') && !label?.toLowerCase().includes('other'),
  );
}

/** Keeps a curbside basket from the checkout until the bag page has asked for the car. */
@Injectable({ providedIn: 'root' })
export class CurbsideFieldsGuard implements CanActivate {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly router = inject(Router);

  canActivate(): boolean | UrlTree {
    const { basket } = this.appStateSelectors.snapshot;
    return !basket?.isCurbside() || customFieldsComplete(basket) || this.router.parseUrl('/order/my-bag');
  }
}
