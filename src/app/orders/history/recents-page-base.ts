import {
  type AfterViewInit,
  Directive,
  ElementRef,
  type OnDestroy,
  type OnInit,
  type QueryList,
  ViewChild,
  ViewChildren,
  inject,
} from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { ModalController } from '@ionic/angular/modal-controller';
import { Platform } from '@ionic/angular/platform';
import { TranslateService } from '@ngx-translate/core';
import { Subscription, distinctUntilChanged, switchMap } from 'rxjs';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { DashboardService } from '../../core/flows/dashboard/dashboard-service';
import { OrderService } from '../../core/flows/orders/order-service';
import type { FavoriteOrder } from '../../core/models/orders/favorite-order';
import type { Menu } from '../../core/models/menu/menu';
import type { Order } from '../../core/models/orders/order';
import type { PurchasableReward } from '../../core/models/loyalty/purchasable-reward';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { TabItem } from '../../core/models/screens/tab-item';
import type { User } from '../../core/models/guests/user';
import type { WalletReward } from '../../core/models/loyalty/wallet-reward';
import { SeoService } from '../../core/services/page/seo-service';
import { environment } from '../../core/settings/environment';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { type Deferred, UtilService } from '../../core/util/util-service';
import { CarouselComponent } from '../../ui/carousel/carousel-component';
import { SlidesController } from '../../ui/carousel/slides-controller';
import { RecentService } from './recent-service';

const STEPS: Record<string, -1 | 1> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 };

/** The guest's past and favourite orders on tabs, each tab a slide of a carousel. */
@Directive()
export abstract class RecentsPageBase implements OnInit, AfterViewInit, OnDestroy {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly dashboardService = inject(DashboardService);
  protected readonly modalController = inject(ModalController);
  protected readonly orderService = inject(OrderService);
  protected readonly recentService = inject(RecentService);
  protected readonly route = inject(ActivatedRoute);
  protected readonly router = inject(Router);
  protected readonly seoService = inject(SeoService);
  protected readonly translateService = inject(TranslateService);
  protected readonly utilService = inject(UtilService);
  protected readonly environment = environment;
  private readonly quorvaLocationService = inject(QuorvaLocationService);
  private readonly platform = inject(Platform);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  @ViewChild('refresher') protected readonly refresher?: { complete(): unknown };
  @ViewChild(IonContent) protected readonly content?: IonContent;
  @ViewChildren(CarouselComponent) private readonly slidesList!: QueryList<CarouselComponent>;

  recentOrders: Order[] = [];
  favoriteOrders: FavoriteOrder[] = [];
  /** Lists of orders that are on their way, or wait for the menus of their stores. */
  protected listsAwaited = 0;
  selectedMenu: Menu | null = null;
  selectedLocation: Restaurant | null = null;
  authentication: User | null = null;
  isFavoriteTab = false;
  isDashboard = false;
  scannerOpen = false;
  greeting: string = this.translateService.instant('Common.Labels.Welcome');

  tabs: TabItem[] = [
    new TabItem('recents', this.translateService.instant('Common.Labels.Recents'), true),
    new TabItem('favorites', this.translateService.instant('Common.Labels.Favorites'), false),
  ];
  /** The one chosen last. */
  currentTab?: TabItem;
  startingTab = this.getStartingTab();
  carousel?: SlidesController;

  /** For pages that show the orders themselves as slides. */
  readonly slideConfig = {
    slidesToScroll: 1,
    slidesToShow: 1,
    dots: true,
    variableWidth: false,
    infinite: false,
    mobileFirst: true,
    responsive: [{ breakpoint: 776, settings: { slidesToShow: 2, arrows: true } }],
  };
  readonly recentSlideConfig = {};
  /** Only fingers drag the tabs. */
  readonly slideOpts = this.optionsForFingers();

  /** Covers the page while a reward is bought. */
  purchaseBusy?: Deferred<unknown>;

  /** Listeners of a page in view; they end when it is left. */
  protected subscriptions = new Subscription();
  private startTimer?: ReturnType<typeof setTimeout>;
  private isShown = false;

  ngOnInit(): void {
    this.isDashboard = !!this.route.snapshot.data['isDashboard'];
    if (this.isDashboard) this.appStateActions.setDashboardSeen();
  }

  ngAfterViewInit(): void {
    this.followCarousel();
    this.slidesList.changes.subscribe(() => this.followCarousel()); // ends with the view
  }

  ionViewWillEnter(): void {
    this.release();
    this.isShown = true;
    this.subscriptions = new Subscription();
    this.startTimer = setTimeout(() => this.onTabChange(this.startingTab), 300);

    const { favoriteOrders, authentication, recent, selectedMenu, selectedLocation } = this.appStateSelectors;
    const isSameStore = (one?: Restaurant | null, other?: Restaurant | null) => one?.id === other?.id;
    const listeners = [
      favoriteOrders
        .pipe(switchMap((orders) => this.withMenus(orders)))
        .subscribe((orders) => (this.favoriteOrders = orders ?? [])),
      authentication.subscribe((guest) => {
        this.authentication = guest ?? null;
        if (!guest) void this.router.navigateByUrl('/');
      }),
      recent.pipe(switchMap((orders) => this.withMenus(orders))).subscribe((orders) => this.showRecentOrders(orders)),
      selectedMenu.subscribe((menu) => (this.selectedMenu = menu ?? null)),
      selectedLocation.subscribe((store) => (this.selectedLocation = store ?? null)),
      selectedLocation.pipe(distinctUntilChanged(isSameStore)).subscribe((store) => {
        this.orderService.fetchSelectedMenu(store).catch(() => null); // the orders show without it
      }),
    ];
    for (const listener of listeners) this.subscriptions.add(listener);
    this.seoService.addSeoData(this.route);
    this.listsAwaited++;
    void this.orderService.doRefresh().then(() => this.listsAwaited--);
    this.greeting = this.getGreeting();
  }

  ionViewWillLeave(): void {
    if (this.isShown) this.closeModal();
    this.release();
  }

  ngOnDestroy(): void {
    this.ionViewWillLeave();
  }

  onTabChange(id: string): void {
    const index = this.tabs.findIndex((tab) => tab.id === id);
    if (index < 0 || !this.carousel) return;
    clearTimeout(this.startTimer); // it would take a guest who is quick back to the first tab
    const previous = this.currentTab ?? this.tabs.find(({ selected }) => selected);
    if (previous) previous.selected = false;
    void this.carousel.slideTo(index);
    this.currentTab = this.tabs[index];
    this.currentTab.selected = true;
  }

  /** The guest has dragged another slide into place. */
  async slideChanged(): Promise<void> {
    const index = await this.carousel?.getActiveIndex();
    const tab = this.tabs[index ?? -1];
    if (tab && tab !== this.currentTab) this.onTabChange(tab.id);
  }

  /** Arrow keys lead round the tabs; `cssClass` is what their elements have in common. */
  tabsAccessibilitySupport(event: KeyboardEvent, cssClass: string): void {
    this.moveByKey(event, Array.from(this.host.querySelectorAll<HTMLElement>(`.${cssClass}`)), STEPS);
  }

  isAFavoriteOrder(order: { id: unknown }): FavoriteOrder | undefined {
    return this.favoriteOrders.find(({ id }) => id === order.id);
  }

  /** Covers the page, or uncovers it again. */
  showLoading(): void {
    if (this.purchaseBusy) {
      this.purchaseBusy.resolve(undefined);
      this.purchaseBusy = undefined;
    } else {
      this.purchaseBusy = this.utilService.fakePromise();
    }
  }

  /** Also what pulling the page down does. */
  async doRefresh(): Promise<void> {
    try {
      await this.orderService.fetchSelectedMenu(this.selectedLocation);
      void this.orderService.doRefresh();
      this.greeting = this.getGreeting();
    } catch {
      // logged with the request; the page keeps what it shows
    } finally {
      this.refresher?.complete();
    }
  }

  getGreeting(): string {
    return this.dashboardService.getGreeting();
  }

  /** The end of the address names the tab. */
  getStartingTab(): string {
    const { url } = this.router;
    return url.split('/').pop() || (environment.isMobileApp ? 'rewards' : 'recents');
  }

  trackByRecent(_index: number, order: Order): unknown {
    return order.oloid;
  }

  trackByFav(_index: number, order: FavoriteOrder): unknown {
    return order.id;
  }

  trackByReward(_index: number, reward: PurchasableReward): unknown {
    return reward.getPurchaseId();
  }

  trackByWallet(_index: number, reward: WalletReward): unknown {
    return reward.getId();
  }

  protected moveByKey(event: KeyboardEvent, buttons: HTMLElement[], steps: Record<string, -1 | 1>): void {
    const step = steps[event.key];
    if (!step || !buttons.length) return;
    event.preventDefault();
    const current = buttons.findIndex((button) => button.getAttribute('aria-selected') === 'true');
    const next = current < 0 && step < 0 ? buttons.length - 1 : (current + step + buttons.length) % buttons.length;
    this.onTabChange(this.tabs[next].id);
    buttons[next].focus();
  }

  /** The cards leave out what the menu of an order's store hides, such as cutlery; without the menu they name it all. */
  private async withMenus<T extends Order | FavoriteOrder>(orders: T[] | null | undefined) {
    const stores = (orders ?? []).flatMap(({ restaurant }) => restaurant ?? []);
    this.listsAwaited++;
    await Promise.allSettled(stores.map((store) => this.quorvaLocationService.addMenu(store)));
    this.listsAwaited--;
    return orders;
  }

  /** A short list is freed of old orders; of a long one the latest are shown, however old. */
  private showRecentOrders(orders: Order[] | null | undefined): void {
    if (!orders) return;
    this.recentOrders = orders.length > 6 ? orders.slice(0, 5) : this.recentService.checkOldestSupportedDay(orders);
  }

  /** The carousel may come after the page, which then shows its tab at once. */
  private followCarousel(): void {
    const carousel = this.slidesList.first;
    this.carousel = carousel && new SlidesController(carousel);
    if (!carousel) return;
    void this.carousel!.update();
    const tab = this.currentTab?.id ?? this.startingTab;
    // What the tab changes is being drawn right now.
    queueMicrotask(() => {
      void this.carousel?.slideTo(
        this.tabs.findIndex(({ id }) => id === tab),
        0,
      );
      this.onTabChange(tab);
    });
  }

  private optionsForFingers(): { allowTouchMove: boolean; noSwiping: boolean } {
    const onPhone = this.platform.is('mobileweb') || this.platform.is('hybrid');
    return { allowTouchMove: onPhone, noSwiping: onPhone };
  }

  private release(): void {
    this.isShown = false;
    clearTimeout(this.startTimer);
    this.subscriptions.unsubscribe();
    this.purchaseBusy?.resolve(undefined);
    this.purchaseBusy = undefined;
  }

  private closeModal(): void {
    this.modalController.dismiss().catch(() => false); // none is open
  }
}
