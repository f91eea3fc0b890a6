/*
 * Loads menus and product options from the ordering service and dispatches them to the state. A
 * store's menu has to pass a request counter first, because answers can arrive in another order
 * than they were asked for. Menus also serve to find the basket lines that belong to hidden
 * categories; those are removed at the service, and the resulting basket goes back to the caller
 * instead of into the state.
 */
import { inject } from '@angular/core';
import { OloOrderingService } from '../../../api/clients/olo-ordering-service';
import { QuorvaLocationService } from '../../../api/clients/quorva-location-service';
import type { Basket } from '../../models/basket/basket';
import type { CategoryRedirect } from '../../models/menu/category-redirect';
import type { Menu } from '../../models/menu/menu';
import { findProductByProperty } from '../../models/menu/menu-search';
import type { OptionGroup } from '../../models/menu/option-group';
import type { Product } from '../../models/menu/product';
import type { ProductRedirect } from '../../models/menu/product-redirect';
import { Restaurant } from '../../models/stores/restaurant';
import { settingsStore } from '../../settings/settings-store';
import { LoggerService } from '../../util/logger-service';
import { removeLine } from './basket/basket-lines';
import type { StateAction } from './state-action';
import { OperationGroup } from './operation-group';

export class MenuOperations extends OperationGroup {
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly quorvaLocationService = inject(QuorvaLocationService);
  private readonly logger = inject(LoggerService).for('AppStateActions');

  /**
   * Number of the newest menu request. If a delivery menu is request 2 and a pickup menu request
   * 3, the late answer to 2 finds 3 here and is not dispatched.
   */
  private menuRequests = 0;

  /**
   * Resolves with the menu even when a newer request has overtaken it, so the returned action is
   * no proof that the state changed.
   */
  async getMenu(store: Restaurant): Promise<StateAction<Menu>> {
    const request = ++this.menuRequests;
    try {
      const menu = await this.oloOrderingService.menu(store, undefined, this.state.basket?.deliverymode);
      if (menu.restaurant && !menu.restaurant.calendars) menu.restaurant.calendars = store.calendars;
      // the guest has changed the mode or the store since: prices of the old one must not come back
      if (request !== this.menuRequests) return { type: 'SET_MENU', payload: menu };
      return this.facade.dispatch('SET_MENU', menu);
    } catch (failure) {
      throw this.report(failure);
    }
  }

  async getGlobalMenu(): Promise<void> {
    const id = settingsStore.globalMenuId;
    if (!id) return;
    this.facade.dispatch('SET_GLOBAL_MENU', await this.oloOrderingService.menu(new Restaurant({ id })));
  }

  /**
   * With `keep` false the groups only go to the caller, and the product options in the state stay
   * as they are.
   */
  async getModifiers(store: Restaurant, product: Product, keep: boolean): Promise<OptionGroup[]> {
    try {
      const mode = this.state.basket?.deliverymode;
      const groups = await this.oloOrderingService.modifier(store, product, undefined, mode);
      if (keep) this.facade.dispatch('SET_PRODUCT', groups);
      return groups;
    } catch (failure) {
      this.logger.error('error loading the options of a product: ', failure);
      throw this.report(failure);
    }
  }

  clearProduct(): void {
    this.facade.dispatch('SET_PRODUCT', null);
  }

  async removeHiddenProducts(basket: Basket): Promise<Basket> {
    if (!basket.products.length) return basket;
    // The basket's own restaurant counts only if it is the vendor's and carries a menu; otherwise
    // the store is fetched by `vendorid`.
    const own = basket.restaurant?.id === basket.vendorid ? basket.restaurant : null;
    const store = own?.menu ? own : await this.storeWithMenu(basket.vendorid);
    let remaining = basket;
    for (const line of basket.products) {
      const product = findProductByProperty('id', line.productId, store?.menu);
      if (!product?.category?.hiddenCategory()) continue;
      try {
        remaining = await removeLine(this.oloOrderingService, basket, line);
      } catch (failure) {
        this.report(failure); // the guest sees the line in the bag and can still take it out
      }
    }
    return remaining;
  }

  /**
   * Gives null for a missing id, without a request, and for a failed one, so a store that cannot
   * be read does not reject the cleanup.
   */
  private async storeWithMenu(id: number | undefined): Promise<Restaurant | null | undefined> {
    try {
      return id ? await this.quorvaLocationService.location(id) : null;
    } catch (failure) {
      this.report(failure);
      return null;
    }
  }

  setCategoryRedirect(redirect: CategoryRedirect | null): void {
    this.facade.dispatch('SET_CATEGORY_REDIRECT', redirect);
  }

  setProductRedirect(redirect: ProductRedirect | null): void {
    this.facade.dispatch('SET_PRODUCT_REDIRECT', redirect);
  }
}
