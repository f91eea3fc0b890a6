import { ChangeDetectorRef, Directive, Input, type OnDestroy, type OnInit, ViewChild, inject } from '@angular/core';
import { ActivatedRoute, type Params, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslateService } from '@ngx-translate/core';
import { Subscription, debounceTime, combineLatest, distinctUntilChanged, filter, startWith, switchMap } from 'rxjs';
import { leavePageOf, leavePageOfSelected } from '../../core/flows/leave-for-store';
import { OrderService } from '../../core/flows/orders/order-service';
import type { Basket } from '../../core/models/basket/basket';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import type { Category } from '../../core/models/menu/category';
import { PdpFormType, PdpLayout } from '../../core/models/enumerations';
import { linesKnown } from '../../core/models/basket/lines-known';
import type { Menu } from '../../core/models/menu/menu';
import { metadataValue } from '../../core/models/menu/menu-metadata';
import type { OptionGroup } from '../../core/models/menu/option-group';
import type { Product } from '../../core/models/menu/product';
import { ProductViewedEvent } from '../../core/models/events/product-viewed-event';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { GlobalService } from '../../core/services/global-service';
import { PaintService } from '../../core/services/page/paint-service';
import { ProductService } from '../../core/services/product-service';
import { SeoService } from '../../core/services/page/seo-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { BagKept } from '../../core/state/actions/basket/bag-kept';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { EventStateActions } from '../../core/state/event-state-actions';
import { EventStateSelectors } from '../../core/state/event-state-selectors';
import { GuestError, failureMessage } from '../../core/util/failures';
import { type Deferred, UtilService } from '../../core/util/util-service';
import type { ProductForm } from '../../product/form/product-form';
import { ProductFormService } from '../../product/form/product-form-service';
import { isMenuOf, menuOfBag } from '../../core/models/menu/menu-of-store';
import { takePrices } from './take-prices';

/**
 * A page with one product. Each visit follows the address anew and owns one form: what the guest has chosen stays when the menu
 * is read again. Whatever goes wrong ends the busy overlay and leaves the guest a way on.
 */
@Directive()
export abstract class ProductPageBase implements OnInit, OnDestroy {
  protected readonly route = inject(ActivatedRoute);
  protected readonly router = inject(Router);
  protected readonly cd = inject(ChangeDetectorRef);
  protected readonly translate = inject(TranslateService);
  protected readonly modalController = inject(ModalController);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly eventStateActions = inject(EventStateActions);
  private readonly eventStateSelectors = inject(EventStateSelectors);
  protected readonly seoService = inject(SeoService);
  protected readonly productService = inject(ProductService);
  protected readonly productFormService = inject(ProductFormService);
  protected readonly utilService = inject(UtilService);
  protected readonly globalService = inject(GlobalService);
  protected readonly orderService = inject(OrderService);
  private readonly paintService = inject(PaintService);
  readonly environment = settingsStore;

  /** Shown over another page, by whoever gives the inputs. */
  @Input() modalView = false;
  @Input() pdpLayout: PdpLayout | null | undefined;
  @Input() pdpFormType: PdpFormType | null | undefined;
  @Input() selectedLocation: Restaurant | null | undefined;
  @Input() selectedMenu: Menu | null | undefined;
  @Input() selectedCategory: Category | null | undefined;
  @Input() categoryProduct: Product | null | undefined;
  @Input() selectedProductModifiers: OptionGroup[] | null | undefined;
  /** The line of the bag that the guest changes. */
  @Input() basketProduct: BasketProduct | null | undefined;

  @ViewChild(IonContent) protected readonly content?: IonContent;
  @ViewChild('refresher') protected readonly refresher?: { complete(): unknown };

  readonly pdpLayoutTypes = PdpLayout;
  isGlobalMenu = false;
  isCateringMenu = false;
  /** What the choices so far cost, with the quantity, and the calories of one. */
  cost = 0;
  baseCalories = 0;
  maxCalories = 0;
  /** Ends the ids of the elements in this view, so that two products on the page stack never share one. */
  stamp = '';
  routeParams: Params = {};
  basket: Basket | null | undefined;
  productForm: ProductForm | null = null;
  /** From entering the page until its first totals, or until the guest knows that there will be none. */
  loadBusy: Deferred | null = null;
  /** Of this visit. */
  protected subscriptions = new Subscription();
  private reportedVisit?: Subscription;

  ngOnInit(): void {
    this.basket = this.appStateSelectors.snapshot.basket;
    if (this.pdpLayout === PdpLayout.MODAL) this.modalView = true;
    if (!this.modalView) return;
    this.beginVisit();
    if (!this.pdpLayout || !this.pdpFormType) this.setInnerMode();
    void this.loadProductOptions();
  }

  ionViewWillEnter(): void {
    if (this.modalView) return;
    this.beginVisit();
    // also what the router has written into the inputs
    this.selectedLocation = this.selectedMenu = this.selectedCategory = null;
    this.categoryProduct = this.basketProduct = this.pdpLayout = this.pdpFormType = null;
    this.constructPage();
  }

  ionViewDidLeave(): void {
    this.ngOnDestroy();
    this.cd.detectChanges(); // a hidden page isn't drawn any more, and the layout must go with its element ids
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
    this.productForm?.killSubs();
    this.pdpLayout = this.pdpFormType = null;
    this.loadBusy?.resolve();
  }

  /** The usual layout shows picture, name and price from the menu's record while the options are on their way. */
  get showsProduct(): boolean {
    const needsForm = this.pdpLayout === PdpLayout.PRODUCT_IMAGE_TOP || this.pdpLayout === PdpLayout.PRODUCT_IMAGE_LEFT;
    return !!this.categoryProduct && (!!this.productForm || this.isGlobalMenu || !needsForm);
  }

  /** Follows the address. */
  constructPage(): void {
    this.subscriptions.add(
      this.route.params.subscribe((params) => {
        this.routeParams = params;
        void this.loadStore();
      }),
    );
  }

  /** Shows the product once the selected store and menu both are those of the address. */
  setMenuSubscription(): void {
    const { selectedMenu, selectedLocation } = this.appStateSelectors;
    const menus = combineLatest([selectedMenu, selectedLocation]).pipe(
      filter(([menu, store]) => !!menu && store?.slug === this.routeParams['slug'] && isMenuOf(menu, store!)),
      distinctUntilChanged(([menu], [other]) => menu === other),
    );
    this.subscriptions.add(menus.subscribe(([menu, store]) => this.showMenu(menu!, store!)));
  }

  /** Finds what the address names, and how it wants to be shown. */
  selectCategoryAndProduct(): void {
    const { selectedMenu: menu, routeParams } = this;
    if (!menu?.categories.length) return;
    if (!routeParams['category']) {
      this.selectedCategory = menu.categories[0];
      this.loadBusy?.resolve();
      return;
    }
    const category = this.productService.findCategoryById('slug', routeParams['category'], menu);
    if (category) this.selectProduct(category);
    else this.missCategory();
  }

  /** The product's metadata name its layout and its form; names that we don't know count as none. */
  setInnerMode(): void {
    const named = (key: string) => metadataValue(this.categoryProduct?.metadata, key)?.toUpperCase();
    const usual = this.modalView ? PdpFormType.MODAL_DEFAULT : PdpFormType.DEFAULT;
    this.pdpLayout = PdpLayout[named('pdp-layout') as keyof typeof PdpLayout] ?? PdpLayout.PRODUCT_IMAGE_RIGHT;
    this.pdpFormType = PdpFormType[named('pdp-form') as keyof typeof PdpFormType] ?? usual;
  }

  /** Reads the product's options and builds its form. Tells the guest when that fails. */
  async loadProductOptions(): Promise<void> {
    const { selectedLocation: store, categoryProduct: product, subscriptions: visit } = this;
    if (!store || !product) return;
    const mode = this.basket?.deliverymode;
    this.setMetadata();
    try {
      const shown = this.paintService.painted(); // the form of a large product holds the thread for long
      const [groups] = await Promise.all([this.readOptions(store, product), this.readEditedBag(), shown]);
      if (visit.closed) return;
      if (!mode || mode === this.basket?.deliverymode) return this.createForm(groups);
      // The guest wants it another way since, which has prices of its own.
      this.categoryProduct = ProductService.findProductByProperty('id', product.id, this.selectedMenu);
      await (this.categoryProduct ? this.loadProductOptions() : this.showError());
    } catch (failure) {
      if (!visit.closed) await this.offerWayOn(failure, () => this.loadProductOptions());
    }
  }

  /** Once a visit: a menu that is read again leaves the guest's choices alone. */
  createForm(groups: OptionGroup[]): void {
    if (this.productForm || !this.categoryProduct) return;
    this.selectedProductModifiers = groups;
    this.basketProduct = this.findEditedLine();
    const form = this.productFormService.productForm(
      this.categoryProduct,
      groups,
      true,
      this.basketProduct,
      this.selectedMenu,
    );
    this.productForm = form;
    // a choice sets off several changes, one for each rule that it touches
    const changes = form.productFormGroup.valueChanges.pipe(
      startWith(null),
      debounceTime(0),
      switchMap(() => Promise.all([form.validateProduct(form.productFormGroup), this.calculateCostAndCalories(form)])),
    );
    this.subscriptions.add(
      changes.subscribe(() => {
        this.loadBusy?.resolve();
        this.cd.markForCheck();
      }),
    );
    this.cd.markForCheck();
  }

  /** The price of all that the guest takes; calories are those of one. */
  async calculateCostAndCalories(form: ProductForm): Promise<void> {
    const totals = await form.calculateCostAndCalories();
    const { basecalories, maxcalories } = form.categoryProduct;
    const counted = this.environment.dynamicCalories;
    this.cost = totals.cost * form.productFormGroup.value.quantity;
    this.baseCalories = counted ? totals.baseCalories : basecalories;
    this.maxCalories = counted ? totals.maxCalories : maxcalories || basecalories;
  }

  setMetadata(): void {
    const { categoryProduct: product, selectedCategory: category, selectedLocation: store } = this;
    const { vendorName, seoKeywords } = this.environment;
    this.seoService.setCustomMetaData({
      title: `${product?.name} | ${category?.name} | ${store?.name} | Menu - Order Online ${vendorName}`,
      description: `Order ${product?.name} online from  ${store?.name}.`,
      keywords: `${seoKeywords}, ${product?.name}, ${category?.name}`,
    });
  }

  /** Without a message the product isn't there, and the menu is the only way on. */
  async showError(message?: string): Promise<void> {
    this.loadBusy?.resolve();
    const visit = this.subscriptions;
    const text = (key: string): string => this.translate.instant(key);
    await this.appStateActions.ask({
      title: text('Common.Labels.Error'),
      description: message ?? text('Error.unable_to_find_product'),
      button: text(message ? 'Common.Labels.Got_It' : 'Common.Labels.browse_the_menu'),
    });
    if (!message && !visit.closed) await this.openMenu();
  }

  dismissModal(data?: unknown): void {
    this.modalController.dismiss(data).catch(() => false); // closed by other means
  }

  /** Scrolls to an element that the product's view has named. */
  handleScroll(elementId: string): void {
    if (this.content) this.utilService.scrollElementIntoView(this.content, elementId, `productPage${this.stamp}`);
  }

  doRefresh(): void {
    void this.orderService.doRefresh();
    void this.refresher?.complete();
  }

  /** The menu that the product stands in. */
  protected async openMenu(): Promise<void> {
    await this.router.navigate(['/location', this.routeParams['slug'], 'menu']);
  }

  /** The address of products that ask for a dialog; there, too, they have a page. */
  protected modalAddress(category: Category, product: Product): unknown[] {
    return ['/location', this.routeParams['slug'], 'modal', category.slug, product.slug];
  }

  /** The menu has no such category. */
  protected missCategory(): void {
    void this.openMenu();
  }

  protected showMenu(menu: Menu, store: Restaurant | null): void {
    if (leavePageOfSelected(store, this.appStateActions)) return;
    const formerMode = this.basket?.deliverymode;
    this.selectedLocation = store;
    this.selectedMenu = menu;
    this.basket = this.appStateSelectors.snapshot.basket;
    if (!menu.categories.length) {
      void this.showError();
      return;
    }
    if (this.categoryProduct) {
      if (this.productForm && formerMode !== this.basket?.deliverymode) void this.followPrices(menu);
      return; // what the guest has chosen stays
    }
    this.selectCategoryAndProduct();
    this.cd.markForCheck();
  }

  /** Delivered food has prices of its own, and some products are not delivered at all. */
  private async followPrices(menu: Menu): Promise<void> {
    const { selectedLocation: store, productForm: form, subscriptions: visit } = this;
    const product = ProductService.findProductByProperty('id', this.categoryProduct!.id, menu);
    if (!product) return this.showError();
    try {
      const groups = await this.appStateActions.getModifiers(store!, product);
      if (visit.closed || menu !== this.selectedMenu) return;
      this.categoryProduct = form!.categoryProduct = product;
      this.selectedProductModifiers = groups;
      takePrices(form!.productFormGroup, groups);
    } catch (failure) {
      if (!visit.closed) await this.offerWayOn(failure, () => this.followPrices(menu));
    }
  }

  protected readOptions(store: Restaurant, product: Product): Promise<OptionGroup[]> {
    this.reportView(product);
    return this.appStateActions.getModifiers(store, product);
  }

  /** Once a visit, however often the options have to be asked for. */
  protected reportView(product: Product): void {
    if (this.reportedVisit === this.subscriptions) return;
    this.reportedVisit = this.subscriptions;
    const { context } = this.eventStateSelectors.snapshot;
    this.eventStateActions.productViewed(new ProductViewedEvent({ categoryProduct: product, list: context }));
  }

  /** Asks the guest whether to try again or to go on without this product. */
  protected async offerWayOn(problem: unknown, tryAgain: () => Promise<void>): Promise<void> {
    this.loadBusy?.resolve();
    const visit = this.subscriptions;
    const bagStore = this.appStateSelectors.snapshot.basket?.restaurant?.slug; // where a bag that could not move is
    const hasMenu = this.isGlobalMenu || !!this.selectedLocation;
    const again = await this.appStateActions.ask({
      title: this.translate.instant('Error.something_wrong'),
      description: failureMessage(problem, 'This product could not be loaded.'),
      button: 'Try Again',
      closeButton: this.translate.instant(
        `Common.Labels.${hasMenu || bagStore ? 'browse_the_menu' : 'choose_a_location'}`,
      ),
    });
    if (visit.closed) return;
    if (again) {
      this.loadBusy = this.utilService.fakePromise();
      this.cd.markForCheck();
      await tryAgain();
    } else if (hasMenu) await this.openMenu();
    else await this.router.navigateByUrl(bagStore ? `/location/${bagStore}/menu` : '/order/finder');
  }

  private beginVisit(): void {
    this.subscriptions.unsubscribe();
    this.subscriptions = new Subscription();
    this.stamp = String(Math.floor(Date.now() / 1000));
    this.productForm = null;
    this.loadBusy = this.utilService.fakePromise();
  }

  /**
   * Loads the store and its menu unless they are here. The guest's bag comes along first, and is moved only once: what they add
   * meanwhile would go to the bag of the other store.
   */
  private async loadStore(): Promise<void> {
    const { slug } = this.routeParams;
    const { selectedLocation: selected, selectedMenu: menu, basket } = this.appStateSelectors.snapshot;
    const isHere = selected?.slug === slug && !!menu && isMenuOf(menu, selected!) && basket?.vendorid === selected!.id;
    const visit = this.subscriptions;
    try {
      if (!isHere) {
        const answer = await this.appStateActions.getLocation(slug);
        if (!answer) throw new GuestError('We could not find this restaurant.');
        if (leavePageOf(answer.payload)) return;
      }
    } catch (failure) {
      if (visit.closed) return;
      if (failure instanceof BagKept) {
        this.loadBusy?.resolve();
        await this.router.navigateByUrl(menuOfBag(this.appStateSelectors.snapshot), { replaceUrl: true });
      } else await this.offerWayOn(failure, () => this.loadStore());
      return;
    }
    if (visit.closed) return;
    this.setMenuSubscription();
    visit.add(this.appStateSelectors.basket.subscribe((current) => this.followMovedBag(current)));
  }

  /** Another tab has moved the bag, and this store's product can't go into it: the page goes where the bag is. */
  private followMovedBag(basket: Basket | null | undefined): void {
    const { slug, category, product, basketProductId } = this.routeParams;
    const there = basket && linesKnown(basket) ? basket.restaurant?.slug : null; // read once the guest is back in this tab
    const isShown = this.router.url.startsWith(`/location/${slug}/`) && !this.router.currentNavigation();
    if (!there || there === slug || !isShown || !this.productForm) return;
    const address = basketProductId ? ['/order/my-bag'] : ['/location', there, 'menu', category, product];
    void this.router.navigate(address, { replaceUrl: true });
  }

  private selectProduct(category: Category): void {
    this.selectedCategory = category;
    const product = category.products?.find(({ slug }) => slug === this.routeParams['product']);
    if (!product) {
      void this.showError();
    } else if (product.openProductInModal() && !this.router.url.includes('/modal/')) {
      void this.router.navigate(this.modalAddress(category, product), { replaceUrl: true });
    } else {
      this.categoryProduct = product;
      this.setInnerMode();
      void this.loadProductOptions();
    }
  }

  private get editedLineId(): unknown {
    return this.basketProduct?.id ?? this.routeParams['basketProductId'];
  }

  /** After a reload the bag's lines are unknown, and the edited one would be taken for a new item and added again. */
  private async readEditedBag(): Promise<void> {
    const { basket } = this.appStateSelectors.snapshot;
    if (this.editedLineId != null && basket && !linesKnown(basket)) await this.appStateActions.getBasket(true);
  }

  /** A line that has left the bag since makes this a new item. */
  private findEditedLine(): BasketProduct | null {
    const { editedLineId: id } = this;
    if (id == null) return null;
    this.basket = this.appStateSelectors.snapshot.basket;
    return this.basket?.products.find((line) => String(line.id) === String(id)) ?? null;
  }
}
