import {
  ChangeDetectorRef,
  Component,
  EventEmitter,
  Input,
  type OnDestroy,
  type OnInit,
  Output,
  ViewChild,
  inject,
} from '@angular/core';
import { NgTemplateOutlet } from '@angular/common';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { Subscription } from 'rxjs';
import { readyTimeOf } from '../../core/flows/orders/order-rules';
import { OrderService } from '../../core/flows/orders/order-service';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import type { FavoriteOrder } from '../../core/models/orders/favorite-order';
import type { Order } from '../../core/models/orders/order';
import { STATUS_CANCELED } from '../../core/models/orders/order-status';
import type { Restaurant } from '../../core/models/stores/restaurant';
import type { User } from '../../core/models/guests/user';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { CarouselComponent, type CarouselOptions } from '../../ui/carousel/carousel-component';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { OrderCardService } from '../history/order-card-service';

/** Of each kind of order. */
const SHOWN = 2;
/** Products that a card names. */
const NAMED = 3;

type Tab = 'recents' | 'favorites';

/** What a guest ordered lately at the store, above its menu. On the chain-wide menu it only leads to the lists of orders. */
@Component({
  selector: 'app-quick-order',
  imports: [BusyDirective, CarouselComponent, NgTemplateOutlet, RouterLink, SvgIconComponent, TranslatePipe],
  templateUrl: './quick-order-component.html',
  styleUrl: './quick-order-component.scss',
})
export class QuickOrderComponent implements OnInit, OnDestroy {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly cd = inject(ChangeDetectorRef);
  private readonly orderCardService = inject(OrderCardService);
  private readonly orderService = inject(OrderService);
  private readonly subscriptions = new Subscription();

  @Input() isGlobalMenu = false;
  /** True each time there are recent orders to show. Comes after the page that holds the panel is drawn. */
  @Output() readonly willDisplay = new EventEmitter<boolean>(true);

  @ViewChild(CarouselComponent) private readonly carousel?: CarouselComponent;

  user: User | null = null;
  recentOrders: Order[] = [];
  favoriteOrders: FavoriteOrder[] = [];
  /** From a favourite's name to its id, and from the id of an order to the name of the favourite that it repeats. */
  readonly listFavoriteOrders = new Map<string, string>();
  currentTab: Tab = 'recents';
  isContentVisible = false;
  selectedLocation: Restaurant | null = null;

  protected readonly tabs: Tab[] = ['recents', 'favorites'];
  protected readonly slides: CarouselOptions = { slidesPerView: 1, spaceBetween: 10, allowTouchMove: true };
  protected activeSlide = 0;
  protected isWide = false;
  protected isReading = false;
  protected reorderBusy?: Promise<void>;

  ngOnInit(): void {
    this.followWidth();
    const { authentication, selectedLocation, recent, favoriteOrders } = this.appStateSelectors;
    this.subscriptions.add(authentication.subscribe((guest) => this.follow(guest ?? null)));
    if (this.user) {
      if (!this.appStateSelectors.snapshot.recent?.length) void this.readRecent();
      this.appStateActions.getFavoriteOrders().catch(() => null);
    }
    this.subscriptions.add(
      selectedLocation.subscribe((store) => {
        if (!store || store.id === this.selectedLocation?.id) return;
        this.selectedLocation = store;
        const { recent: orders, favoriteOrders: favorites } = this.appStateSelectors.snapshot;
        this.recentOrders = [];
        this.showRecent(orders);
        this.showFavorites(favorites);
      }),
    );
    this.subscriptions.add(recent.subscribe((orders) => this.showRecent(orders)));
    this.subscriptions.add(favoriteOrders.subscribe((favorites) => this.showFavorites(favorites)));
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  onTabChange(tab: Tab): void {
    this.currentTab = tab;
    this.activeSlide = 0;
  }

  toggleContent(): void {
    this.isContentVisible = !this.isContentVisible;
  }

  /** Orders the same again; a bag with food in it is given up only when the guest agrees. */
  async checkIfBasket(order: Order | FavoriteOrder): Promise<void> {
    if (!(await this.orderService.alertUserHasBasket())) return;
    this.reorderBusy = this.createBasketFromOrder(order);
    this.cd.markForCheck();
    await this.reorderBusy;
  }

  async createBasketFromOrder(order: Order | FavoriteOrder): Promise<void> {
    try {
      await this.orderService.createBasketFromOrder(order);
    } catch (failure) {
      await this.processCreateBasketError(failure, order);
    }
  }

  async processCreateBasketError(failure: unknown, order: Order | FavoriteOrder): Promise<void> {
    await this.orderService.processCreateBasketError(failure, order);
  }

  /** The heart of a recent order. A failure has been shown where there was something to say; the heart stays as it was. */
  async handleRecentFavoriting(order: Order): Promise<void> {
    const favorite = this.listFavoriteOrders.get(order.id!);
    if (favorite) return this.deleteFavorite(favorite, order.id!);
    try {
      const name = await this.showNameFavoritePrompt(order);
      if (!name) return;
      this.listFavoriteOrders.set(order.id!, name);
      await this.refreshFavorites();
    } catch {
      // see above
    }
  }

  /** False when the guest declines. */
  showNameFavoritePrompt(order: Order): Promise<string | false> {
    return this.orderCardService.nameFavorite(order);
  }

  /** Asks first. Without the id of a recent order, every one that repeats the favourite loses its heart. */
  async deleteFavorite(name: string, orderId?: string, favorite?: FavoriteOrder): Promise<void> {
    try {
      const source = favorite ?? this.recentOrders.find(({ id }) => id === orderId);
      if (!(await this.orderService.deleteFavoriteOrder(name, source))) return;
      this.listFavoriteOrders.delete(name);
      if (orderId) this.listFavoriteOrders.delete(orderId);
      else {
        for (const [key, value] of this.listFavoriteOrders) if (value === name) this.listFavoriteOrders.delete(key);
      }
      await this.refreshFavorites();
    } catch {
      // hearts and lists stay as they were
    }
  }

  async refreshFavorites(): Promise<void> {
    const answer = await this.appStateActions.getFavoriteOrders();
    this.filterFavorites(answer?.payload ?? []);
    this.cd.markForCheck();
  }

  filterFavorites(favorites: FavoriteOrder[]): void {
    this.favoriteOrders = favorites.filter(({ vendorid }) => vendorid === this.selectedLocation?.id).slice(0, SHOWN);
    for (const { name, id } of this.favoriteOrders) this.listFavoriteOrders.set(name!, String(id));
  }

  getFavoriteState(key: string | null): boolean {
    return !!key && this.listFavoriteOrders.has(key);
  }

  /** Without utensils, which the menu hides. */
  protected foodOf({ products }: Order | FavoriteOrder): BasketProduct[] {
    const store = this.selectedLocation;
    return (products ?? []).filter((line) => !store || !this.orderService.hiddenProduct(line, store));
  }

  protected namesOf(order: Order | FavoriteOrder): string {
    return this.foodOf(order)
      .slice(0, NAMED)
      .map(({ name }) => name)
      .join(', ');
  }

  /** A no-break space keeps the line, so that the buttons of all cards stand level. */
  protected furtherOf(order: Order | FavoriteOrder): string {
    const further = this.foodOf(order).length - NAMED;
    return further > 0 ? `+${further} more` : '\u00a0';
  }

  protected dayOf(order: Order): string {
    return readyTimeOf(order, order.restaurant)?.format('M/D/YY') ?? '';
  }

  protected showSlide(index: number): void {
    this.carousel?.slideTo(index);
  }

  /** The menu does without them when they can't be read. */
  private async readRecent(): Promise<void> {
    this.isReading = true;
    await this.appStateActions.getRecentOrders().catch(() => null);
    this.isReading = false;
    this.cd.markForCheck();
  }

  private follow(guest: User | null): void {
    this.user = guest;
    if (guest) return;
    this.recentOrders = [];
    this.favoriteOrders = [];
  }

  private showRecent(orders: Order[] | null | undefined): void {
    if (!orders?.length) return;
    const isOffered = ({ restaurant, status, products }: Order) =>
      !!restaurant && restaurant.id === this.selectedLocation?.id && status !== STATUS_CANCELED && !!products?.length;
    this.recentOrders = orders.filter(isOffered).slice(0, SHOWN);
    if (!this.recentOrders.length) return;
    this.willDisplay.emit(true);
    if (this.favoriteOrders.length) void this.markFavorites();
  }

  private showFavorites(favorites: FavoriteOrder[] | null | undefined): void {
    this.dropHearts(favorites ?? []);
    if (!favorites?.length) {
      this.favoriteOrders = [];
      return;
    }
    void this.markFavorites();
    this.filterFavorites(favorites);
  }

  /** A favourite may be removed on another page while the menu stays in the stack. */
  private dropHearts(favorites: FavoriteOrder[]): void {
    for (const [key, value] of this.listFavoriteOrders) {
      if (!favorites.some(({ name }) => name === key || name === value)) this.listFavoriteOrders.delete(key);
    }
    this.cd.markForCheck();
  }

  private async markFavorites(): Promise<void> {
    for (const order of this.recentOrders) {
      const name = await this.orderService.findAssociatedFav(order);
      if (name) this.listFavoriteOrders.set(order.id!, name);
      else if (settingsStore.searchForAssociatedFavorite) this.listFavoriteOrders.delete(order.id!);
    }
    this.cd.markForCheck();
  }

  private followWidth(): void {
    const wide = matchMedia('(min-width: 1024px)');
    const measure = (): void => {
      this.isWide = wide.matches;
      this.cd.markForCheck();
    };
    measure();
    wide.addEventListener('change', measure);
    this.subscriptions.add(() => wide.removeEventListener('change', measure));
  }
}
