import { Directive, Injector, Input, type OnInit, ViewChild, inject } from '@angular/core';
import type { FormBuilder, FormControl, FormGroup } from '@angular/forms';
import { type Params, isActive } from '@angular/router';
import {
  Subject,
  type Subscription,
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  filter,
  fromEvent,
  switchMap,
  tap,
} from 'rxjs';
import { fullAddress } from '../core/flows/orders/order-rules';
import type { Basket } from '../core/models/basket/basket';
import type { Category } from '../core/models/menu/category';
import { linesKnown } from '../core/models/basket/lines-known';
import { leavePageOf, leavePageOfSelected } from '../core/flows/leave-for-store';
import { Menu } from '../core/models/menu/menu';
import { metadataValue } from '../core/models/menu/menu-metadata';
import { MenuViewedEvent } from '../core/models/events/menu-viewed-event';
import type { MetadataEntry } from '../core/models/menu/metadata-entry';
import type { Product } from '../core/models/menu/product';
import { ProductClickedEvent } from '../core/models/events/product-clicked-event';
import { ProductImpressionEvent } from '../core/models/events/product-impression-event';
import type { Restaurant } from '../core/models/stores/restaurant';
import type { User } from '../core/models/guests/user';
import { GlobalService } from '../core/services/global-service';
import { ProductService } from '../core/services/product-service';
import { BagKept } from '../core/state/actions/basket/bag-kept';
import { EventStateSelectors } from '../core/state/event-state-selectors';
import { toUrl } from '../core/util/addresses/web-address';
import { GuestError, failureMessage } from '../core/util/failures';
import { AvailabilityService } from '../product/availability/availability-service';
import { dialogScript } from '../ui/dialog/dialog-script';
import { PopoverService } from '../ui/popover/popover-service';
import { orderableCategories, orderableProducts } from '../core/models/menu/listed-categories';
import { isMenuOf, menuOfBag } from '../core/models/menu/menu-of-store';
import { MenuService } from './menu-service';
import { MenuViewBase } from './menu-view-base';
import { groupByCategory, productsWith } from './product-search';

/**
 * A page with a store's menu. It follows its address, loads the store and the menu named there, and shows nothing that belongs to
 * another store: the state still holds the former one when the page opens.
 */
@Directive()
export abstract class MenuPageBase extends MenuViewBase implements OnInit {
  protected readonly eventStateSelectors = inject(EventStateSelectors);
  protected readonly productService = inject(ProductService);
  protected readonly globalService = inject(GlobalService);
  protected readonly menuService = inject(MenuService);
  protected readonly availabilityService = inject(AvailabilityService);
  protected readonly popoverService = inject(PopoverService);
  protected readonly injector = inject(Injector);
  /** Only a page with a search field injects it here: every menu would else wait for the forms library. */
  protected readonly fb?: FormBuilder;

  /** For the templates of brands, like the session below. */
  @Input() saved = false;
  @Input() showDistance = true;
  @Input() authentication: User | null = null;
  /** The pull-to-refresh control of the template, if it has one. */
  @ViewChild('refresher') protected readonly refresher?: { complete(): unknown };

  /** Where a link that asks for a delivery leads. */
  protected deliveryRoute = '/order/actions/delivery';
  /** Metadata whose values a search finds, too: words that guests use for the product. */
  protected productFilterMetaKey = 'ordering-tag';

  /** The list that the carousel of featured products is to analytics. */
  readonly context: string = ProductClickedEvent.FEATURED;
  readonly sliderConfig = this.globalService.getDefaultCarouselConfig(false);
  /** The address names no store, so there is nothing to wait for. */
  loaded = false;
  /** The guest has signed in on this page. */
  loggedIn = false;
  /** The store or the menu of the address is on its way. */
  retrievingLocation = false;
  /** What of the menu the basket's handoff mode lets the guest order. */
  activeMenu: Menu | null = null;
  selectedCategory: Category | null = null;
  subCategories: Category[] = [];
  featuredProducts: Product[] = [];
  basket: Basket | null = null;
  queryParams: Params = {};
  /** The chain-wide menu in place of a store's that came back empty. */
  globalMenu: Menu | null = null;
  /** Name of the product that was added last. */
  lastItem: string | null = null;

  /** Slug of the category that the guest points at. */
  hoveredCat: string | null = null;

  /** For pages with a search field. */
  searchFilterForm?: FormGroup<{ term: FormControl<string | null> }>;
  /** From the first letter until the answer is there. */
  productSearchInProgress = false;
  productSearchLoadingPromise: Promise<Product[] | Product[][] | null> | null = null;
  productSearchResults: Product[] | Product[][] | null = null;

  private readonly addresses = new Subject<Params>();
  /** Shown before there was a basket, whose handoff mode has a menu of its own. */
  private previewed: Menu | null = null;
  private curbsideAsked = false;
  /** Another tab has taken the bag to another store. */
  private isLeftBehind = false;
  private sidebarClicks?: Subscription;

  ngOnInit(): void {
    this.constructProductFilterForms();
    this.subscribeToLocation();
    this.subscribeToMenu();
    this.watchMenuSearchUpdates();
    this.constructPage();
  }

  /** Follows the address. */
  constructPage(): void {
    this.subscriptions.add(this.route.queryParams.subscribe((params) => this.readQuery(params)));
    this.getBasket();
    this.subscriptions.add(this.route.params.subscribe((params) => this.reload(params)));
  }

  reload(params: Params): void {
    if (params === this.routeParams) return;
    this.routeParams = params;
    this.addresses.next(params);
    if (this.selectedMenu && this.basket?.restaurant?.slug === params['slug']) {
      this.setActiveMenu();
      this.selectCategory();
    } else {
      void this.loadMenu();
    }
  }

  /** Loads the menu of the store in the address, and brings the guest's bag there. Tells the guest when that fails. */
  async loadMenu(): Promise<void> {
    const { slug, product } = this.routeParams;
    if (!product) this.appStateActions.clearProduct();
    if (!slug) {
      this.loaded = true;
      this.cd.markForCheck();
      return;
    }
    this.retrievingLocation = true;
    this.cd.markForCheck();
    let problem: unknown;
    try {
      const store = this.appStateSelectors.snapshot.selectedLocation;
      const answer = await (store?.slug === slug
        ? this.appStateActions.getMenu(store!)
        : this.appStateActions.getLocation(slug));
      if (answer && !('categories' in answer.payload!) && leavePageOf(answer.payload)) return;
      if (!answer) problem = { message: 'We could not find this restaurant.' };
      else if (!menuIn(answer.payload!)?.categories?.length)
        problem = { message: 'This restaurant has no menu right now.' };
    } catch (failure) {
      if (!(failure instanceof BagKept)) this.logger.error('error - ', failure);
      problem = failure ?? {};
    }
    if (slug !== this.routeParams['slug']) return; // another load has begun
    this.retrievingLocation = false;
    if (this.previewed && this.previewed === this.appStateSelectors.snapshot.selectedMenu)
      this.showMenu(this.previewed);
    this.cd.markForCheck();
    if (!problem || !this.isAtItsAddress()) return;
    if (problem instanceof BagKept)
      await this.router.navigateByUrl(menuOfBag(this.appStateSelectors.snapshot), { replaceUrl: true });
    else await this.offerWayOn(problem);
  }

  /** Follows the state's store as long as it is the one in the address. */
  subscribeToLocation(): void {
    const store = this.appStateSelectors.selectedLocation.pipe(filter(Boolean));
    this.subscriptions.add(
      combineLatest([store, this.addresses]).subscribe(([selected, { slug }]) => {
        if (selected.slug !== slug) return;
        this.selectedLocation = selected;
        leavePageOfSelected(selected, this.appStateActions);
        this.cd.markForCheck();
      }),
    );
  }

  /** Shows the menu once it and the selected store both are those of the address. */
  subscribeToMenu(): void {
    const { selectedLocation, selectedMenu } = this.appStateSelectors;
    const menus = combineLatest([selectedMenu, selectedLocation, this.addresses]).pipe(
      filter(([menu, store, { slug }]) => !!menu && store?.slug === slug && isMenuOf(menu, store!)),
      distinctUntilChanged(([menu], [other]) => menu === other),
      switchMap(async ([menu, store]) => {
        await this.followMode(store!);
        return menu!;
      }),
    );
    this.subscriptions.add(
      menus.subscribe((menu) =>
        this.retrievingLocation && !this.basket ? this.previewMenu(menu) : this.showMenu(menu),
      ),
    );
  }

  /** Selects the category of the address, and reports its products as seen. */
  selectCategory(): void {
    const { selectedMenu: menu, routeParams } = this;
    if (!menu?.categories.length) return;
    const { category: slug } = routeParams;
    this.selectedCategory = slug ? this.productService.findCategoryById('slug', slug, menu) : null;
    this.subCategories = this.selectedCategory?.categories?.length ? this.selectedCategory.categories : menu.categories;
    if (!this.selectedCategory && this.environment.redirectToFirstCategory && !this.retrievingLocation)
      this.selectFirstCategory();
    this.reportImpressions(this.selectedCategory);
    this.addSeoData();
  }

  selectFirstCategory(): void {
    const first = this.selectedMenu?.categories[0];
    if (first) void this.router.navigate(this.getRouterLink(first));
  }

  /** Follows the basket; another handoff mode or time has another menu. */
  getBasket(): void {
    const baskets = this.appStateSelectors.basket.subscribe((basket) => {
      const former = this.basket;
      this.basket = basket ?? null;
      const isOtherTime = former?.timewanted?.valueOf() !== basket?.timewanted?.valueOf();
      if (isOtherTime || former?.deliverymode !== basket?.deliverymode) this.setActiveMenu();
      if (former && basket) this.followMovedBag(former, basket);
      this.cd.markForCheck();
    });
    this.subscriptions.add(baskets);
  }

  /** What this menu shows can't go into a bag that is elsewhere. That one is read once the guest is back in this tab. */
  private followMovedBag(former: Basket, basket: Basket): void {
    if (!linesKnown(basket)) this.isLeftBehind ||= former.vendorid !== basket.vendorid;
    const { slug } = this.routeParams;
    const [address] = this.router.url.split(/[?#]/);
    if (!this.isLeftBehind || !linesKnown(basket) || address !== `/location/${slug}/menu`) return;
    this.isLeftBehind = false;
    if (basket.restaurant?.slug !== slug) {
      void this.router.navigateByUrl(menuOfBag(this.appStateSelectors.snapshot), { replaceUrl: true });
    }
  }

  setActiveMenu(): void {
    const menu = this.selectedMenu;
    this.activeMenu = menu && Object.assign(new Menu(), menu, { categories: this.filterCategories(menu.categories) });
  }

  /** The categories with something to order, as copies: the whole menu stays as it is. */
  filterCategories(categories: Category[]): Category[] {
    return orderableCategories(categories, (products) => this.filterProducts(products));
  }

  /** What the basket's handoff mode lets the guest order. */
  filterProducts(products: Product[]): Product[] {
    return orderableProducts(products, this.basket?.deliverymode);
  }

  /** Changes the handoff mode to the one that a link asks for. */
  async checkForHandoffParam(): Promise<void> {
    const { basket, selectedLocation: store } = this;
    if (!basket || !store) return;
    const wanted = String(this.queryParams['handoff'] ?? '').toLowerCase();
    try {
      if (wanted === 'pickup' && !basket.isInStorePickup()) await this.appStateActions.makePickup();
      else if (wanted === 'curbside' && !basket.isCurbside() && store.supportscurbside)
        await this.appStateActions.makeCurbside();
      else if (/^(delivery|dispatch)$/.test(wanted) && !basket.isDelivery())
        await this.router.navigateByUrl(this.deliveryRoute);
    } catch (failure) {
      this.logger.error('error - ', failure); // the menu stays that of the present mode
    }
  }

  constructProductFilterForms(): void {
    this.searchFilterForm = this.fb?.group({ term: [null as string | null] });
  }

  watchMenuSearchUpdates(): void {
    if (!this.searchFilterForm) return;
    const answers = this.searchFilterForm.controls.term.valueChanges.pipe(
      distinctUntilChanged(),
      tap(() => this.showSearch(true)),
      debounceTime(700),
      switchMap((term) => {
        const answer = this.executeProductFilterSearch(term, this.selectedCategory, !this.selectedCategory);
        return (this.productSearchLoadingPromise = Promise.resolve(answer));
      }),
    );
    this.subscriptions.add(
      answers.subscribe((answer) => {
        this.productSearchResults = answer;
        this.showSearch(false);
      }),
    );
  }

  /** What a term finds in the whole menu or in one category; null without a term. Grouped: a list for each category. */
  executeProductFilterSearch(
    term: string | null,
    category?: Category | null,
    group = false,
  ): Product[] | Product[][] | null {
    if (!term?.trim() || !this.selectedMenu) return null;
    const searched = this.selectedMenu.categories.filter(({ name }) => !category || name === category.name);
    const found = searched.flatMap((entry) => this.stripProds(term, entry));
    return group && found.length ? groupByCategory(found) : found;
  }

  /** What a term finds in a category and those below it. */
  stripProds(term: string, category: Category): Product[] {
    return productsWith(term, category, this.productFilterMetaKey);
  }

  addSeoData(): void {
    const { selectedCategory: category, selectedLocation: store } = this;
    const { vendorName, seoKeywords } = this.environment;
    const names = category ? this.getProductNames() : this.getCategoriesNames();
    this.seoService.setCustomMetaData({
      title: category
        ? `${category.name} | ${vendorName}`
        : ` at ${store?.name}, ${store?.state} | Order Online | ${vendorName}`,
      description: category ? `Order ${category.name}` : '',
      keywords: `${seoKeywords}, ${names.join(', ')}`,
    });
  }

  /** Tells search engines what the store sells, where the settings want that. */
  setMenuSchema(): void {
    if (this.selectedLocation && this.selectedMenu)
      void this.menuService.setMenuSchema(this.selectedLocation, this.selectedMenu);
  }

  /** Tells the guest who comes back from a product page what is in the bag now; once. */
  togglePopover(name = this.availabilityService.lastItemAdded): void {
    this.lastItem = name;
    if (this.availabilityService.lastItemAdded) this.presentPopover();
  }

  presentPopover(): void {
    this.availabilityService.lastItemAdded = null;
    const notice = this.translate.instant('Common.Labels.added_to_your_bag', { name: this.lastItem });
    void this.popoverService.presentPopover(null, 'Item Added to Bag', notice, 'cart');
  }

  /** Once in a run of the app. */
  fireMenuViewedEvent(): void {
    const { basket, selectedLocation } = this.appStateSelectors.snapshot;
    if (!basket || this.eventStateSelectors.snapshot.menuViewed) return;
    this.eventStateActions.menuViewed(
      new MenuViewedEvent({ handoffMode: basket.deliverymode, locationName: selectedLocation?.name }),
    );
  }

  /** Holds the chain-wide menu from now on. Fails with a text that guests can read. */
  async fetchGlobalMenu(): Promise<void> {
    try {
      await this.appStateActions.getGlobalMenu();
    } catch (failure) {
      throw new GuestError(failureMessage(failure), { cause: failure });
    }
    if (this.globalMenu) return; // followed already
    this.subscriptions.add(
      this.appStateSelectors.globalMenu.subscribe((menu) => {
        this.globalMenu = menu ?? null;
        this.cd.markForCheck();
      }),
    );
  }

  /** Reads what belongs to the guest who has just signed in. */
  loginReady(): void {
    this.loggedIn = true;
    const { appStateActions } = this;
    void Promise.allSettled([
      appStateActions.getUserFavoriteLocations(),
      appStateActions.getUserAddresses(),
      appStateActions.getRecentOrders(),
    ]); // the menu serves without them
  }

  isHovered(category: Category): boolean {
    return !!category.slug && category.slug === this.hoveredCat;
  }

  get isSidebarMenuActive(): boolean {
    return !!this.sidebarClicks;
  }

  /** A click anywhere but on the button that opens the sidebar closes it. */
  set isSidebarMenuActive(open: boolean) {
    this.sidebarClicks?.unsubscribe();
    this.sidebarClicks = undefined;
    if (!open) return;
    this.sidebarClicks = fromEvent(document, 'click')
      .pipe(filter(({ target }) => !(target as Element).closest('.sidebar-toggle-btn')))
      .subscribe(() => {
        this.isSidebarMenuActive = false;
        this.cd.markForCheck();
      });
    this.subscriptions.add(this.sidebarClicks);
  }

  toggleSidebarMenu(): void {
    this.isSidebarMenuActive = !this.isSidebarMenuActive;
  }

  /** The classes, with a blank before them, for a link to the page that the guest is on. */
  isActive(commands: unknown[], classes: string | string[], exact = false): string {
    const matching = exact ? 'exact' : 'subset';
    const isCurrent = isActive(this.router.createUrlTree(commands), this.router, {
      paths: matching,
      queryParams: matching,
    });
    return isCurrent() ? ` ${[classes].flat().join(' ')}` : '';
  }

  findFeaturedProducts(): Product[] {
    const products = this.selectedMenu?.categories.flatMap((category) => category.products ?? []) ?? [];
    return products.filter((product) => this.findMetadataValue('featured', product));
  }

  /** The whole entry; `MetadataService` gives its value. */
  findMetadataValue(key: string, item: Product | Category): MetadataEntry | null {
    return (Array.isArray(item.metadata) && item.metadata.find((entry) => entry.key === key)) || null;
  }

  /** Addresses of the category's icons, where the menu names them, and whether the guest is in that category. */
  getIconFromMeta(category: Category): { active: string | null; inactive: string | null; isActive: boolean } {
    const icon = (key: string): string | null => {
      const address = metadataValue(category.metadata, key) ?? '';
      return /^(https?|ftp):\/\//i.test(address) && toUrl(address) ? address : null;
    };
    if (!this.environment.supportsDynamicIcons) return { active: null, inactive: null, isActive: false };
    const isActive = !!category.slug && this.router.url.includes(category.slug);
    return { active: icon('icon-active'), inactive: icon('icon-inactive'), isActive };
  }

  /** "Carryout from:" or "Delivery from:", to stand before the store. */
  get handoffModeLabel(): string {
    const { basket } = this;
    if (!basket?.isPickup() && !basket?.isDelivery()) return '';
    return `${this.translate.instant(`Common.Labels.${basket.isDelivery() ? 'delivery' : 'carryout'}_from`)}:`;
  }

  /** When the order will be ready. */
  getTimeLabel(): string | undefined {
    const { basket } = this;
    if (!basket) return undefined;
    if (basket.inLaterMode() && !basket.timewanted) return '---';
    if (basket.inASAPMode() && !this.environment.showTimeReadyRange) return 'ASAP';
    return this.globalService.getWaitTimeLabel(this.selectedLocation, basket, true)[1];
  }

  /** Lets the guest change when and how they get the order. */
  async showTimeModeSelection(): Promise<void> {
    try {
      const script = await dialogScript(import('../bag/order-setup/shared-component-service'));
      if (!script) return;
      await this.injector.get(script.SharedComponentService).showTimeModeSelection();
    } catch {
      // closed without a change, or not opened: the order stays as it was
    }
  }

  /** Where the order is handed over. */
  getFullAddress(): string {
    const { selectedLocation: store, basket } = this;
    return store && basket ? fullAddress(store, basket) : '';
  }

  /** Only of stores nearby. */
  shouldShowDistance(): boolean {
    const distance = this.selectedLocation?.distance;
    return this.showDistance && !!distance && distance < 20;
  }

  /** Shows the way to the store. */
  async externalSite(): Promise<void> {
    if (this.selectedLocation)
      await this.browserLauncherService.launchBrowser(this.selectedLocation.directionsURL, true);
  }

  getCategoryImage(): string | undefined {
    const file = this.selectedCategory?.imagefilename;
    return file ? `${this.selectedMenu?.imagepath ?? ''}${file}` : this.environment.emptyCategoryImage;
  }

  getCategoriesNames(): string[] {
    return distinct(this.selectedMenu?.categories.map(({ name }) => name));
  }

  getProductNames(): string[] {
    return distinct(this.selectedCategory?.products?.map(({ name }) => name));
  }

  getAllProductNames(): (string | undefined)[] {
    return (this.selectedMenu?.categories ?? []).flatMap(({ products }) => products?.map(({ name }) => name) ?? []);
  }

  getRandomizedProducts(): Product[] {
    return this.selectedMenu ? this.menuService.getRandomizedProducts(this.selectedMenu, this.selectedCategory) : [];
  }

  findNutritionalIcons(product: Product): (string | undefined)[] {
    return this.productService.findNutritionalIcons(product);
  }

  /** Reads the menu again when the guest pulls the page down. */
  async doRefresh(): Promise<void> {
    try {
      if (this.selectedLocation) await this.appStateActions.getMenu(this.selectedLocation);
    } catch (failure) {
      this.logger.error('err: ', failure);
    } finally {
      void this.refresher?.complete();
    }
  }

  /** Only draws the tiles: the visit is reported once, with the menu that stays. */
  protected previewMenu(menu: Menu): void {
    const { category: slug } = this.routeParams;
    this.selectedMenu = this.previewed = menu;
    this.selectedCategory = slug ? this.productService.findCategoryById('slug', slug, menu) : null;
    this.setActiveMenu();
    this.cd.markForCheck();
  }

  protected showMenu(menu: Menu): void {
    this.previewed = null;
    this.selectedMenu = menu;
    this.setActiveMenu();
    this.featuredProducts = this.findFeaturedProducts();
    this.setMenuSchema();
    this.selectCategory();
    if (!menu.categories.length)
      this.fetchGlobalMenu().catch((failure: unknown) => this.logger.error('error - ', failure));
    this.later(300, () => this.togglePopover());
    this.later(1000, () => this.fireMenuViewedEvent());
    this.cd.markForCheck();
  }

  protected reportImpressions(category: Category | null | undefined): void {
    if (!category?.products?.length) return;
    this.eventStateActions.productImpression(
      category.products.map(
        (product, position) => new ProductImpressionEvent({ categoryProduct: product, list: category.name, position }),
      ),
    );
  }

  protected readQuery(params: Params): void {
    this.queryParams = params;
    if (this.environment.canCheckForHandoffParam) void this.checkForHandoffParam();
  }

  /** A link may ask for curbside. The menu of that mode follows by itself; a refusal leaves the present one. */
  private async followMode(store: Restaurant): Promise<void> {
    const isWanted = this.queryParams['mode'] === 'curbside' && store.supportscurbside;
    if (!isWanted || this.curbsideAsked || !this.basket || this.basket.isCurbside()) return;
    this.curbsideAsked = true;
    await this.appStateActions.makeCurbside().catch((failure: unknown) => this.logger.error('error - ', failure));
  }

  private showSearch(inProgress: boolean): void {
    this.productSearchInProgress = inProgress;
    this.cd.markForCheck();
  }
}

function menuIn(answer: Menu | Restaurant): Menu | null {
  return 'categories' in answer ? (answer as Menu) : (answer as Restaurant).menu;
}

function distinct(names: (string | undefined)[] = []): string[] {
  return [...new Set(names.filter((name) => name != null))];
}
