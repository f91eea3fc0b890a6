import { Directive } from '@angular/core';
import { filter } from 'rxjs';
import type { Menu } from '../../core/models/menu';
import { MenuPageBase } from '../menu-page-base';

/** A page with the chain-wide menu, which belongs to no store and knows no basket. */
@Directive()
export abstract class GlobalMenuCategoryPageBase extends MenuPageBase {
  override isGlobalMenu = true;

  override constructPage(): void {
    this.subscriptions.add(this.route.params.subscribe((params) => (this.routeParams = params)));
    void this.loadMenu();
  }

  override async loadMenu(): Promise<void> {
    try {
      await this.appStateActions.getGlobalMenu();
    } catch (failure) {
      this.logger.error('error - ', failure);
      if (!this.selectedMenu && this.isAtItsAddress()) await this.offerWayOn(failure);
    }
  }

  override subscribeToLocation(): void {
    // the menu brings its own store
  }

  override subscribeToMenu(): void {
    const menus = this.appStateSelectors.globalMenu.pipe(filter(Boolean));
    this.subscriptions.add(menus.subscribe((menu) => this.showMenu(menu)));
  }

  override addSeoData(): void {
    this.seoService.addSeoData(this.route);
  }

  protected override showMenu(menu: Menu): void {
    this.selectedMenu = menu;
    this.selectedLocation = menu.restaurant ?? null;
    this.selectCategory();
    const { basket, selectedLocation: store } = this.appStateSelectors.snapshot;
    if (basket && store && this.environment.globalMenuAutoRedirect && this.isAtItsAddress()) {
      void this.router.navigate(['/location', store.slug, 'menu']);
    } else {
      this.addSeoData();
    }
    this.cd.markForCheck();
  }
}
