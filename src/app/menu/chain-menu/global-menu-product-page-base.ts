/*
 * Runs the product page on the chain-wide menu instead of a store's. constructPage first sends
 * away guests who have no such menu or whose basket belongs to a store; the others get the menu
 * through a subscription, with a request if the state holds none yet. The options are skipped
 * unless a subclass turns loadModifiers on.
 */
import { Directive } from '@angular/core';
import { filter } from 'rxjs';
import type { Category } from '../../core/models/menu/category';
import type { Product } from '../../core/models/menu/product';
import { ProductPageBase } from '../product-page/product-page-base';
import { menuStoreOf } from './global-menu-guard';

/** A product of the chain-wide menu, which belongs to no store: there is nothing to choose and nothing to add. */
@Directive()
export abstract class GlobalMenuProductPageBase extends ProductPageBase {
  override isGlobalMenu = true;
  /** Whether a brand shows the options all the same. */
  protected readonly loadModifiers: boolean = false;

  override constructPage(): void {
    this.subscriptions.add(this.route.params.subscribe((params) => (this.routeParams = params)));
    if (!this.environment.globalMenuId) {
      // No menu will be read on this way out, so whatever waits for the load is released here.
      this.loadBusy?.resolve();
      void this.router.navigateByUrl('/');
      return;
    }
    const slug = menuStoreOf(this.appStateSelectors.snapshot);
    if (slug) {
      void this.router.navigate(['/location', slug, 'menu']);
      return;
    }
    this.setMenuSubscription();
  }

  override setMenuSubscription(): void {
    const menus = this.appStateSelectors.globalMenu.pipe(filter(Boolean));
    this.subscriptions.add(menus.subscribe((menu) => this.showMenu(menu, menu.restaurant ?? null)));
    // The subscription above can deliver a menu at once, and then no request is needed.
    if (!this.selectedMenu) void this.readMenu();
  }

  override async loadProductOptions(): Promise<void> {
    if (!this.categoryProduct) return;
    if (this.loadModifiers) return super.loadProductOptions();
    this.setMetadata();
    this.reportView(this.categoryProduct);
    // The base method is not called on this path, so the load has to be ended here.
    this.loadBusy?.resolve();
  }

  protected override async openMenu(): Promise<void> {
    await this.router.navigateByUrl('/menu');
  }

  protected override modalAddress(category: Category, product: Product): unknown[] {
    return ['/menu/modal', category.slug, product.slug];
  }

  private async readMenu(): Promise<void> {
    // Held in a local, so that after the wait the check concerns the visit that began the request,
    // even if the field has been given a new subscription since.
    const visit = this.subscriptions;
    try {
      await this.appStateActions.getGlobalMenu();
    } catch (failure) {
      if (!visit.closed && !this.selectedMenu) await this.offerWayOn(failure, () => this.readMenu());
    }
  }
}
