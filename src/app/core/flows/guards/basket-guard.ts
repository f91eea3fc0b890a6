import { Injectable, inject } from '@angular/core';
import { type CanActivate, Router, type UrlTree } from '@angular/router';
import { AppStateSelectors } from '../../state/app-state-selectors';

/** Pages that show nothing without a basket, and the links to them: a guest without one is not sent from one to the other. */
const BASKET_PAGES = /^\/(order\/(my-bag|checkout)|DL)\b/;

/** For pages about the basket. Without one, the guest goes back to where they came from, or to the menu. */
@Injectable({ providedIn: 'root' })
export class BasketGuard implements CanActivate {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly router = inject(Router);

  canActivate(): boolean | UrlTree {
    const { basket, redirect } = this.appStateSelectors.snapshot;
    if (basket) return true;
    return this.router.parseUrl(redirect && !BASKET_PAGES.test(redirect) ? redirect : '/menu');
  }
}
