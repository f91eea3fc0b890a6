import { Directive, Input, type OnDestroy, type OnInit, inject } from '@angular/core';
import { Subscription } from 'rxjs';
import { OrderService } from '../../core/flows/orders/order-service';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import type { FavoriteOrder } from '../../core/models/orders/favorite-order';
import type { Menu } from '../../core/models/menu/menu';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { choicesText } from './order-card-service';

/** An order that the guest has saved to order again. */
@Directive()
export abstract class FavoriteOrderCardBase implements OnInit, OnDestroy {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly orderService = inject(OrderService);
  protected readonly subscriptions = new Subscription();

  @Input() favoriteOrder?: FavoriteOrder | null;
  /** It is in the guest's list. */
  @Input() saved = false;
  /** The favourite's own store. */
  @Input() storeInfo?: Restaurant | null;
  @Input() isFavoriteTab = false;

  selectedLocation: Restaurant | null = null;
  selectedMenu: Menu | null = null;
  /** Covers the card while the favourite becomes the bag. */
  favoriteBusy?: Promise<unknown>;

  ngOnInit(): void {
    const { selectedLocation, selectedMenu } = this.appStateSelectors;
    this.subscriptions.add(selectedLocation.subscribe((store) => (this.selectedLocation = store ?? null)));
    this.subscriptions.add(selectedMenu.subscribe((menu) => (this.selectedMenu = menu ?? null)));
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  /** Makes the favourite the bag; one with food in it is given up only when the guest agrees. */
  async checkIfBasket(): Promise<void> {
    if (!(await this.orderService.alertUserHasBasket())) return;
    this.favoriteBusy = this.createBasketFromOrder();
    await this.favoriteBusy;
  }

  /** Whether the favourite has become the bag. A failure is shown. */
  async createBasketFromOrder(): Promise<boolean> {
    try {
      await this.orderService.createBasketFromOrder(this.favoriteOrder!);
      return true;
    } catch (failure) {
      await this.processCreateBasketError(failure);
      return false;
    }
  }

  async processCreateBasketError(failure: unknown): Promise<void> {
    await this.orderService.processCreateBasketError(failure, this.favoriteOrder!);
  }

  hiddenProduct(line: BasketProduct): boolean {
    const store = this.selectedLocation ?? this.storeInfo;
    return !!store && this.orderService.hiddenProduct(line, store);
  }

  getModsAndAddOns(line: BasketProduct): string {
    return this.hiddenProduct(line) ? '' : choicesText(line);
  }

  /** Asks first. The list without it comes through the state. */
  async deleteFavoriteOrder(): Promise<void> {
    try {
      await this.orderService.deleteFavoriteOrder(this.favoriteOrder?.name ?? '', this.favoriteOrder);
    } catch (failure) {
      this.orderService.tellReorderFailed(failure);
    }
  }
}
