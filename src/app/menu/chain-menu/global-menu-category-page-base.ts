/*
 * Loads the chain-wide menu for a category page and keeps it up to date from the app's state.
 * loadMenu only starts the request; the menu itself arrives through the subscription, which hands
 * it to showMenu.
 */
import { Directive, type OnInit } from '@angular/core';
import { filter } from 'rxjs';
import type { Menu } from '../../core/models/menu/menu';
import { MenuViewBase } from '../menu-view-base';
import { menuStoreOf } from './global-menu-guard';

/** A page with the chain-wide menu, which belongs to no store and knows no basket. */
@Directive()
export abstract class GlobalMenuCategoryPageBase extends MenuViewBase implements OnInit {
  override isGlobalMenu = true;

  ngOnInit(): void {
    this.subscriptions.add(this.route.params.subscribe((params) => (this.routeParams = params)));
    this.subscribeToMenu();
    void this.loadMenu();
  }

  async loadMenu(): Promise<void> {
    try {
      await this.appStateActions.getGlobalMenu();
    } catch (failure) {
      this.logger.error('error - ', failure);
      // With a menu already on the page, a failed refresh is logged and the guest is not
      // disturbed.
      if (!this.selectedMenu && this.isAtItsAddress()) await this.offerWayOn(failure);
    }
  }

  subscribeToMenu(): void {
    const menus = this.appStateSelectors.globalMenu.pipe(filter(Boolean));
    this.subscriptions.add(menus.subscribe((menu) => this.showMenu(menu)));
  }

  addSeoData(): void {
    this.seoService.addSeoData(this.route);
  }

  protected showMenu(menu: Menu): void {
    this.selectedMenu = menu;
    this.selectedLocation = menu.restaurant ?? null;
    // The guard asked this on the way in, but a basket may have turned up before the menu did.
    const slug = menuStoreOf(this.appStateSelectors.snapshot);
    if (slug && this.isAtItsAddress()) {
      void this.router.navigate(['/location', slug, 'menu']);
    } else {
      this.addSeoData();
    }
    this.cd.markForCheck();
  }
}
