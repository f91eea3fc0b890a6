import { Directive, EventEmitter, Input, type OnDestroy, type OnInit, Output, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Subscription } from 'rxjs';
import { FavoriteStoreService } from '../../core/flows/favorite-store-service';
import { OrderService } from '../../core/flows/orders/order-service';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import type { FavoriteOrder } from '../../core/models/orders/favorite-order';
import type { Menu } from '../../core/models/menu/menu';
import type { Order } from '../../core/models/orders/order';
import type { Restaurant } from '../../core/models/stores/restaurant';
import type { User } from '../../core/models/guests/user';
import { GlobalService } from '../../core/services/global-service';
import { environment } from '../../core/settings/environment';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { failureMessage } from '../../core/util/failures';
import { choicesText } from './order-card-service';
import { RecentService } from './recent-service';

/** One past or current order of the guest, and what can be done with it. */
@Directive()
export abstract class RecentOrderCardBase implements OnInit, OnDestroy {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly favoriteStoreService = inject(FavoriteStoreService);
  protected readonly globalService = inject(GlobalService);
  protected readonly orderService = inject(OrderService);
  protected readonly recentService = inject(RecentService);
  protected readonly router = inject(Router);
  protected readonly environment = environment;
  protected readonly subscriptions = new Subscription();

  @Input() order?: Order | null;
  /** The order's own store. */
  @Input() selectedLocation?: Restaurant | null;
  @Input() selectedMenu?: Menu | null;
  @Input() isFavoriteTab = false;
  @Input() detailMode = false;
  @Input() compactMode = false;
  @Input() isFavorite = false;

  @Output() readonly cancelled = new EventEmitter<void>();
  /** The page is to show the details in a dialog. */
  @Output() readonly viewOrderDetails = new EventEmitter<void>();

  authentication: User | null = null;
  waitTimeLabel = '';
  /** Of the favourite that the order repeats. */
  favoriteName = '';
  /** The store is one of the guest's favourites. */
  locationFavorited = false;
  /** Covers the card while the order becomes the bag. */
  recentBusy?: Promise<unknown>;
  /** Why the order could not be made a favourite, or no longer be one. */
  errorMessage = '';
  saved = false;

  ngOnInit(): void {
    const { authentication, favoriteOrders, favoriteLocations } = this.appStateSelectors;
    this.subscriptions.add(authentication.subscribe((guest) => (this.authentication = guest ?? null)));
    if (this.order) this.waitTimeLabel = this.globalService.getWaitTimeLabel(this.selectedLocation, this.order);
    this.subscriptions.add(favoriteOrders.subscribe((favorites) => void this.findFavorite(favorites ?? [])));
    this.subscriptions.add(favoriteLocations.subscribe((stores) => this.markStore(stores)));
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  viewDetails(): void {
    if (settingsStore.showOrderDetailsInModal) this.viewOrderDetails.emit();
    else void this.router.navigate(['order', 'recent', 'order-details', this.order?.id]);
  }

  async openOrderDetailsModal(): Promise<void> {
    if (this.order?.id) await this.recentService.openOrderDetailsModal(this.order.id);
  }

  hiddenProduct(line: BasketProduct): boolean {
    const store = this.order?.restaurant;
    return !!store && this.orderService.hiddenProduct(line, store);
  }

  getModsAndAddOns(line: BasketProduct): string {
    return this.hiddenProduct(line) ? '' : choicesText(line);
  }

  /** Orders the same again; a bag with food in it is given up only when the guest agrees. */
  async checkIfBasket(order: Order): Promise<void> {
    if (await this.orderService.alertUserHasBasket()) await this.createBasketFromOrder(order);
  }

  /** Whether the order has become the bag. A failure is shown. */
  async createBasketFromOrder(order: Order): Promise<boolean> {
    const work = this.orderService.createBasketFromOrder(order);
    this.recentBusy = work;
    try {
      await work;
      return true;
    } catch (failure) {
      await this.processCreateBasketError(failure);
      return false;
    }
  }

  async processCreateBasketError(failure: unknown): Promise<void> {
    await this.orderService.processCreateBasketError(failure, this.order!);
  }

  async toggleFavoriteLocaton(store: Restaurant): Promise<void> {
    const wasFavorite = this.locationFavorited;
    this.locationFavorited = !wasFavorite;
    try {
      if (wasFavorite) await this.appStateActions.deleteFavoriteLocation(store);
      else await this.favoriteStoreService.add(store);
    } catch {
      // reported already
    } finally {
      this.markStore(this.appStateSelectors.snapshot.favoriteLocations); // the guest may have declined
    }
  }

  /** Saves the order as a favourite under a name that the guest gives it, or forgets that favourite. */
  async handleFavorite(order: Order): Promise<void> {
    this.errorMessage = '';
    try {
      const name = await this.orderService.toggleFavorite(order, this, () => this.favoriteThisOrder(order));
      if (name === null) return;
      this.favoriteName = name;
      this.setFavoriteState();
    } catch (failure) {
      this.errorMessage = failureMessage(failure);
    }
  }

  /** False when the guest declines. */
  favoriteThisOrder(order: Order): Promise<string | false> {
    return this.orderService.favoriteThisOrder(order);
  }

  setFavoriteState(): void {
    this.isFavorite = !!this.favoriteName;
  }

  async cancelOrder(order: Order): Promise<void> {
    if (await this.orderService.cancelOrder(order)) this.cancelled.emit();
  }

  async modifyOrder(order: Order): Promise<void> {
    try {
      if (await this.orderService.modifyOrder(order)) await this.router.navigateByUrl('/order/my-bag');
    } catch (failure) {
      this.orderService.tellReorderFailed(failure);
    }
  }

  canDisplayArrivalNotificationButton(order: Order, store: Restaurant | null | undefined): boolean {
    return !!store && this.orderService.canDisplayArrivalNotificationButton(order, store);
  }

  /** The favourites may come later than the card, and change while it shows. */
  private async findFavorite(favorites: FavoriteOrder[]): Promise<void> {
    if (!this.order || favorites.some(({ name }) => name && name === this.favoriteName)) return;
    const name = await this.orderService.findAssociatedFav(this.order, favorites);
    if (!name && !this.favoriteName) return; // what the page has said holds
    this.favoriteName = name ?? '';
    this.setFavoriteState();
  }

  private markStore(stores: Restaurant[] | null | undefined): void {
    if (!stores || !this.selectedLocation) return;
    this.locationFavorited = stores.some(({ id }) => id === this.selectedLocation!.id);
  }
}
