import { inject } from '@angular/core';
import { OloOrderingService, accountIdOf } from '../../../../api/clients/olo-ordering-service';
import { idOf } from '../../../../api/clients/path-parts';
import { QuorvaLocationService } from '../../../../api/clients/quorva-location-service';
import { QuorvaLoyaltyProvider } from '../../../contracts/tokens';
import type { Address } from '../../../models/places/address';
import type { Basket } from '../../../models/basket/basket';
import type { BillingAccount } from '../../../models/payment/billing-account';
import { LoyaltyProviderType, SsoProviderType } from '../../../models/enumerations';
import type { FavoriteOrder } from '../../../models/orders/favorite-order';
import { matchingFavorite } from '../../../models/orders/favorite-match';
import type { Order } from '../../../models/orders/order';
import { OrderCancelledEvent } from '../../../models/events/order-cancelled-event';
import type { ProviderProfile } from '../../../models/providers/provider-profile';
import type { Restaurant } from '../../../models/stores/restaurant';
import type { SavedProduct } from '../../../models/menu/saved-product';
import type { User } from '../../../models/guests/user';
import { settingsStore } from '../../../settings/settings-store';
import { failureMessage } from '../../../util/failures';
import { EventStateActions } from '../../event-state-actions';
import type { StateAction } from '../state-action';
import { GuestOperationGroup } from './guest-operation-group';

/** What the ordering service keeps for a guest: favourites, addresses, cards, products and past orders. */
export class GuestOperations extends GuestOperationGroup {
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly quorvaLocationService = inject(QuorvaLocationService);
  private readonly quorvaLoyaltyProvider = inject(QuorvaLoyaltyProvider);
  private readonly eventStateActions = inject(EventStateActions);
  private isFavoriteInDoubt = false;

  getUserFavoriteLocations(refresh: boolean): Promise<StateAction<Restaurant[]> | undefined> {
    return this.forGuest(
      async (guest) => {
        const stores = await this.oloOrderingService.favoriteLocations(guest, refresh);
        const external = await this.externalFavorite();
        return external ? [external, ...(stores ?? [])] : stores;
      },
      (stores) => this.facade.dispatch('USER_FAVORITE_LOCATIONS', stores),
    );
  }

  addFavoriteLocation(store: Restaurant) {
    return this.forGuest(
      (guest) => this.oloOrderingService.addFavoriteLocation(guest, store),
      () => this.facade.getUserFavoriteLocations(true),
    );
  }

  deleteFavoriteLocation(store: Restaurant) {
    return this.remove(
      (guest) => this.oloOrderingService.deleteFavoriteLocation(guest, store),
      () => this.facade.getUserFavoriteLocations(true),
      ({ id }) => id === store.id,
    );
  }

  getFavoriteOrders(refresh: boolean) {
    return this.forGuest(
      (guest) => this.oloOrderingService.favoriteOrders(guest, refresh),
      (orders) => this.facade.dispatch('FAVORITE_ORDERS', orders),
    );
  }

  addFavoriteBasket(basket: Basket | string, name: string) {
    return this.forGuest(
      (guest) => this.oloOrderingService.addFavoriteOrder(guest, basket, name),
      (favorites) => {
        const saved = this.facade.dispatch('FAVORITE_ORDERS', favorites);
        return this.facade.getFavoriteOrders(true).catch(() => saved); // it is saved all the same
      },
    );
  }

  /**
   * A favourite is saved from a basket, so the order first becomes one of its own, beside the guest's bag. One whose answer was
   * lost may be saved all the same: the list tells, at the next try if it can't be read before.
   */
  async addFavoriteOrder(order: Order, name: string) {
    const savedAlready = async () => {
      const listed = await this.facade.getFavoriteOrders(true).catch(() => null);
      this.isFavoriteInDoubt = !listed;
      const named = listed?.payload?.filter((favorite) => favorite.name === name) ?? [];
      return matchingFavorite(order, named) && listed;
    };
    try {
      const saved = this.isFavoriteInDoubt && (await savedAlready());
      if (saved) return saved;
      return await this.forGuest(
        // eslint-disable-next-line own/no-bag-by-hand -- made beside the guest's own bag
        (guest) => this.oloOrderingService.createBasketFromOrder(order, guest, true, true),
        (basket) => this.facade.addFavoriteBasket(basket, name),
      );
    } catch (failure) {
      const saved = await savedAlready();
      if (saved) return saved;
      this.facade.openAlertModalWith('Error', failureMessage(failure, 'Unable to add favorite order.'), 'Okay');
      throw failure;
    }
  }

  deleteFavoriteOrder(favorite: FavoriteOrder | number | string) {
    return this.remove(
      (guest) => this.oloOrderingService.deleteFavoriteOrder(guest, favorite),
      () => this.facade.getFavoriteOrders(true),
      (listed) => String(listed.id) === String(idOf(favorite)),
    );
  }

  getUserAddresses(refresh: boolean) {
    return this.forGuest(
      (guest) => this.oloOrderingService.deliveryAddresses(guest, refresh),
      (addresses) => this.facade.dispatch('USER_ADDRESSES', addresses),
    );
  }

  deleteUserDeliveryAddress(address: Address) {
    return this.remove(
      (guest) => this.oloOrderingService.deleteDeliveryAddress(guest, address),
      () => this.facade.getUserAddresses(true),
      ({ id }) => id === address.id,
    );
  }

  getUserBillingAccounts() {
    return this.forGuest(
      (guest) => this.oloOrderingService.billingAccounts(guest),
      (accounts) => this.facade.dispatch('USER_BILLING_ACCOUNTS', accounts),
    );
  }

  updateDefaultUserBillingAccount(account: BillingAccount | number | string) {
    return this.forGuest(
      (guest) => this.oloOrderingService.setDefaultBillingAccount(guest, account),
      () => this.facade.getUserBillingAccounts(),
    );
  }

  deleteUserBillingAccount(account: BillingAccount | number | string) {
    return this.remove(
      (guest) => this.oloOrderingService.deleteBillingAccount(guest, account),
      () => this.facade.getUserBillingAccounts(),
      (listed) => String(accountIdOf(listed)) === String(accountIdOf(account)),
    );
  }

  getSavedProducts(refresh: boolean) {
    return this.forGuest(
      (guest) => this.oloOrderingService.getSavedProducts(guest, refresh),
      (answer) => this.facade.dispatch('SAVED_PRODUCTS', answer?.savedproducts),
    );
  }

  addSavedProduct(product: object) {
    return this.forGuest(
      (guest) => this.oloOrderingService.addSavedProduct(guest, product),
      () => this.facade.getSavedProducts(true),
    );
  }

  deleteSavedProduct(product: SavedProduct) {
    return this.forGuest(
      (guest) => this.oloOrderingService.deleteSavedProduct(guest, product),
      () => this.facade.getSavedProducts(true),
    );
  }

  getRecentOrders(refresh: boolean) {
    return this.forGuest(
      (guest) => this.oloOrderingService.recent(guest, refresh),
      (orders) => this.facade.dispatch('RECENT', orders),
    );
  }

  async cancelRecentOrder(order: Order): Promise<Order | undefined> {
    const cancelled = await this.forGuest(
      () => this.oloOrderingService.cancelOrder(order),
      (answer) => answer,
    );
    if (!cancelled) return undefined;
    this.eventStateActions.cancel(new OrderCancelledEvent({ orderResponse: order }));
    if (this.state.authentication) {
      await this.facade.getRecentOrders(true).catch(() => {
        // the order is cancelled even when the list can't be read again
      });
    }
    return cancelled;
  }

  /** What was removed on another device, or by a request whose answer was lost, is gone: after a failure the list tells. */
  private async remove<T>(
    request: (guest: User | null) => Promise<unknown>,
    readAgain: () => Promise<StateAction<T[]> | undefined>,
    isIt: (listed: T) => boolean,
  ): Promise<StateAction<T[]> | undefined> {
    try {
      return await this.forGuest(request, readAgain);
    } catch (failure) {
      const list = await readAgain().catch(() => null);
      if (!list?.payload || list.payload.some(isIt)) throw failure;
      return list;
    }
  }

  /** One loyalty programme keeps a favourite store of its own, which leads the list. */
  private async externalFavorite(): Promise<Restaurant | null> {
    const { sessionm, ssoProvider, loyaltyProvider } = settingsStore;
    if (!sessionm) return null;
    let store: Restaurant | null = null;
    if (ssoProvider === SsoProviderType.SESSIONM) store = await this.markedFavorite(this.state.sessionmUser);
    if (loyaltyProvider !== LoyaltyProviderType.SESSIONM) return store;
    const profile = await this.quorvaLoyaltyProvider.getLoyaltyProfile().catch(() => null); // the list does without
    return profile?.user_profile?.favorite_location_1 ? this.markedFavorite(profile) : store;
  }

  private async markedFavorite(profile: ProviderProfile | null | undefined): Promise<Restaurant | null> {
    const reference = profile?.user_profile?.favorite_location_1;
    const store = reference ? await this.quorvaLocationService.locationByRef(reference) : null;
    if (store) store.externalFavorite = true;
    return store ?? null;
  }
}
