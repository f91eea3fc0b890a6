import { Location, NgComponentOutlet } from '@angular/common';
import { Component, Injector, Input, type OnChanges, type SimpleChanges, type Type, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { RouterLink } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { debounceTime, startWith } from 'rxjs';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import { COMBOS, comboOf } from '../../core/models/menu/combo-twin';
import type { Product } from '../../core/models/menu/product';
import { StoreCurrencyService } from '../../core/services/store-currency-service';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { deviceStorage } from '../../core/util/browser-storage';
import { failureMessage } from '../../core/util/failures';
import { type GroupValue, childrenOf } from '../../product/form/form-controls';
import { groupsToMend } from '../../product/form/invalid-groups';
import { ProductDetailBase } from '../../product/form/product-detail-base';
import { CustomNutritionalInfoComponent } from '../../product/notices/custom-nutritional-info-component';
import { CustomQuantitySelectorComponent } from '../../product/quantity/custom-quantity-selector-component';
import { MenuPictureDirective } from '../../ui/directives/menu-picture-directive';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { StoreCurrencyPipe } from '../../ui/currency/store-currency-pipe';
import { stageColor } from '../../core/models/menu/listed-categories';
import { dialogScript } from '../../ui/dialog/dialog-script';
import { buildBasketOptions, buildChoicesDisplay } from '../combo/combo-choices';
import { type Arrival, replaceSingle, singleLineOf } from '../combo/combo-arrival';
import { OrderStripComponent } from '../order-strip/order-strip-component';
import { calorieRange } from '../../product/tile/tile-label';
import { focusGroup } from './focus-group';
import { LayoutFormComponent } from './layout-form-component';
import { modifiersWithSubtext, printedSummary } from './order-summary';
import {
  breadcrumbEvent,
  cateringCartEvent,
  cateringViewEvent,
  comboAddedEvent,
  comboUpgradeEvent,
  startOrderEvent,
} from './product-events';

/** Set until the combo that the guest went on to is in the bag. */
const FROM_SINGLE = 'isFrompassive';

/** The usual view of a product: options at the left, food and the add button at the right, or at the foot of a phone. */
@Component({
  selector: 'app-custom-image-right-pdp',
  imports: [
    MenuPictureDirective,
    BusyDirective,
    CustomNutritionalInfoComponent,
    CustomQuantitySelectorComponent,
    FormsModule,
    LayoutFormComponent,
    NgComponentOutlet,
    OrderStripComponent,
    RouterLink,
    StoreCurrencyPipe,
    TranslatePipe,
  ],
  templateUrl: './custom-image-right-pdp-component.html',
  styleUrl: './custom-image-right-pdp-component.scss',
})
export class CustomImageRightPdpComponent extends ProductDetailBase implements OnChanges {
  private readonly localAppStateActions = inject(LocalAppStateActions);
  private readonly storeCurrencyService = inject(StoreCurrencyService);
  private readonly platform = inject(Platform);
  private readonly injector = inject(Injector);
  private readonly location = inject(Location);
  private readonly arrival = (this.location.getState() ?? {}) as Arrival;

  /** Of the chain-wide menu: it tells about the product and leads to a restaurant that sells it. */
  @Input() isGlobalMenu = false;
  @Input() isCateringMenu = false;

  readonly isAndroidApp = this.platform.is('android') && !!this.environment.isMobileApp;
  showSodiumWarning = false;
  hasModifiersWithSubtext = false;
  /** What is chosen, in one line. */
  printedSummary = '';
  /** Groups without a choice are marked. */
  requiredWarning = false;
  disableAddButton = false;
  isFromBagPage = this.arrival.bag === 'my-bag';
  isFromEdit = this.arrival.bag === 'edit-bag';
  /** The guest has said yes to the combo of the item that they were looking at. */
  isFromDisruptiveUpsellModal = !!this.arrival.isFromDisruptiveUpsellModal;
  /** The same meal with a side and a drink. */
  comboCategory: Product | undefined;
  /** The dialog in which guests of the chain-wide menu choose a restaurant. */
  protected flyout?: Type<unknown>;
  private hasForm = false;

  ngOnChanges({ isCateringMenu }: SimpleChanges): void {
    if (this.productForm && !this.hasForm) this.takeForm();
    if (isCateringMenu && this.isCateringMenu) this.fireCateringEvent();
  }

  override ngOnInit(): void {
    this.takeOver();
    this.subscriptions.add(
      this.appStateSelectors.basket.subscribe((basket) => {
        this.basket = basket ?? null;
        this.cd.markForCheck();
      }),
    );
    this.showSodiumWarning = this.sodiumWarning();
    if (this.isGlobalMenu) void this.paintService.painted().then(() => this.loadFlyout().catch(() => undefined)); // a press tries again
  }

  /** The form comes after the product has shown, and with it the line of the bag that is edited. */
  private takeForm(): void {
    this.hasForm = true;
    this.takeOver();
    this.openChosenGroups();
    this.followSummary();
    if (this.isGlobalMenu) return;
    if (this.categoryProduct.availability?.isdisabled) void this.productUnavailable(); // else another time or mode may help
    if (!this.isDisabled) this.comboUpsell();
  }

  get stage(): string {
    return this.isCateringMenu ? 'var(--stage-lilac)' : stageColor(this.selectedCategory, this.selectedMenu);
  }

  get image(): string | undefined {
    return this.categoryProduct.getProductImage(this.selectedMenu);
  }

  get calories(): string {
    return calorieRange(this.categoryProduct);
  }

  get isDisabled(): boolean {
    return !this.categoryProduct.isOnOffer(this.isGlobalMenu ? null : this.basket);
  }

  get menuLink(): string[] {
    return this.isGlobalMenu ? ['/menu'] : ['/location', this.selectedLocation.slug!, 'menu'];
  }

  sodiumWarning(): boolean {
    return this.categoryProduct.isHighInSodium();
  }

  // --- Into the bag ---

  /** Adds the item or updates the bag's line; where a choice is missing, leads the guest there instead. */
  override async addToBag(): Promise<void> {
    if (this.disableAddButton) return; // a second press
    this.disableAddButton = true;
    this.appStateActions.clearProductRedirect();
    if (this.scrollToRequired()?.length) {
      this.disableAddButton = false;
      return;
    }
    const { quantity } = this.productForm.productFormGroup.value;
    const delta = quantity - (this.basketProduct?.original_quantity ?? 0);
    const { replacesSingle } = this;
    if (replacesSingle) this.spendArrival();
    if (!(await this.sendToBag())) {
      this.disableAddButton = false;
      return;
    }
    if (this.isCateringMenu && !this.environment.isMobileApp) this.reportCartChange(delta);
    if (replacesSingle) this.updateBasketBasedOnCombo(quantity);
    await this.routeUser(!!this.basketProduct || replacesSingle);
  }

  protected override addFailureMessage(failure: unknown): string {
    return failureMessage(failure, 'Something went wrong updating this item. Please try again.');
  }

  /** The groups that still need a choice, the first of them marked, in view and with the focus; null when there are none. */
  scrollToRequired(): GroupValue[] | null {
    if (this.productForm.isAddable()) return null;
    const groups = childrenOf(this.productForm.productFormGroup);
    const group = groups.find((control) => this.findAllInvalidModifierGroups([control]).length);
    this.requiredWarning = !!group;
    if (!group) return []; // nothing that the guest could mend: the restaurant decides
    const invalid = this.findAllInvalidModifierGroups(groups);
    this.openAccordions((control) => this.productForm.hasNestedCustomErrors(control));
    // what is chosen in a dialog has no section of its own on the page
    const id = [invalid[0].id, group.value.id].find((entry) => this.document.getElementById(`mod-${entry}`));
    if (id != null) {
      this.document.getElementById(`mod-${id}`)!.parentElement?.classList.add('invalid');
      this.bringElementIntoView(`mod-${id}`);
    }
    this.cd.detectChanges();
    void focusGroup(id ?? invalid[0].id);
    return invalid;
  }

  /** Unlike the base, looks below groups that are in order themselves, too. */
  override findAllInvalidModifierGroups(groups = childrenOf(this.productForm.productFormGroup)): GroupValue[] {
    return groupsToMend(this.productForm, groups);
  }

  /** The combo was chosen in place of a single item: of that one, the bag may hold one too many now. */
  private get replacesSingle(): boolean {
    const isFromSingle = !!this.arrival.fromSinglePDP && deviceStorage.get(FROM_SINGLE) === 'true';
    const isWanted = this.isFromBagPage || this.isFromDisruptiveUpsellModal || isFromSingle;
    return isWanted && !this.basketProduct && this.categoryProduct.category?.slug === COMBOS;
  }

  /** It counts for one add: who comes back to this page through the history adds a combo like any other. */
  private spendArrival(): void {
    const spent: Arrival = {
      bag: undefined,
      isFromDisruptiveUpsellModal: false,
      singleProduct: undefined,
      singleLine: undefined,
    };
    this.location.replaceState(this.location.path(true), '', { ...this.arrival, ...spent });
  }

  private updateBasketBasedOnCombo(quantity: number): void {
    const line = singleLineOf(this.arrival, this.appStateSelectors.snapshot.basket);
    if (line) replaceSingle(line, this.appStateActions).catch(() => this.tellSingleStays(line));
    this.eventStateActions.genericEvent(comboAddedEvent(this.categoryProduct, this.cost, quantity));
    deviceStorage.remove(FROM_SINGLE);
    this.isFromBagPage = this.isFromDisruptiveUpsellModal = false;
  }

  /** The guest is on their way to the bag, and would pay for both. */
  private tellSingleStays({ name }: BasketProduct): void {
    const text = (key: string): string => this.translate.instant(key, { name });
    this.appStateActions.openAlertModalWith(
      text('Common.Labels.heads_up'),
      text('Error.single_stays_beside_combo'),
      text('Common.Labels.Got_It'),
    );
  }

  private reportCartChange(delta: number): void {
    const { basket, selectedLocation: store } = this.appStateSelectors.snapshot;
    const currency = this.storeCurrencyService.currencyCode;
    const { categoryProduct: product, basketProduct: line } = this;
    this.eventStateActions.genericEvent(cateringCartEvent({ product, line, delta, basket, store, currency }));
  }

  // --- The combo of a single item ---

  /** Offers the combo, if there is one: in a dialog on arrival, and below the options for as long as the page shows. */
  comboUpsell(): void {
    this.comboCategory = comboOf(this.categoryProduct, this.categoryProduct.category, this.selectedMenu);
    if (this.comboCategory && !this.basketProduct && !this.isFromEdit) void this.comboAvailable();
  }

  async comboAvailable(): Promise<void> {
    const script = await dialogScript(import('../combo/custom-disruptive-upsell-component'));
    if (!script || this.subscriptions.closed) return; // the guest has left meanwhile
    const component = script.CustomDisruptiveUpsellComponent;
    const componentProps = {
      product: this.comboCategory,
      categoryProduct: this.categoryProduct,
      linkOut: this.comboLink.join('/'),
      imagePath: this.selectedMenu.imagepath,
    };
    const htmlAttributes = {
      'aria-labelledby': 'disruptive-upsell-title',
      'aria-describedby': 'disruptive-upsell-desc',
    };
    await this.present({ component, componentProps, cssClass: 'sheet', id: component.ID, htmlAttributes });
  }

  /** Opens the combo with the choices made here. */
  async routeToComboWithSelectedOptions(): Promise<void> {
    this.eventStateActions.genericEvent(comboUpgradeEvent(this.categoryProduct));
    const choices = buildBasketOptions(this.productForm.productFormGroup.value.modifiers);
    deviceStorage.set(FROM_SINGLE, 'true');
    deviceStorage.setJson('selectedOptionFromSinglePDP', buildChoicesDisplay({ choices }));
    const state: Arrival = { fromSinglePDP: this.categoryProduct.id, singleLine: this.basketProduct?.id };
    await this.router.navigate(this.comboLink, { state });
  }

  private get comboLink(): (string | null | undefined)[] {
    const { comboCategory: combo, selectedLocation: store } = this;
    return ['/location', store.slug, 'menu', combo?.category?.slug, combo?.slug];
  }

  // --- Elsewhere ---

  async productUnavailable(): Promise<void> {
    const toMenu = await this.appStateActions.ask({
      title: 'HEADS UP!',
      description: "The item you've selected is not available at this restaurant.",
      button: 'Go To Menu',
      closeButton: this.environment.isKiosk ? undefined : 'Choose Another Restaurant',
    });
    if (!this.subscriptions.closed) await this.router.navigate(toMenu ? this.menuLink : ['/order/finder']);
  }

  async showTimeModeSelection(step: 'handoff' | 'time'): Promise<void> {
    try {
      const scripts = await dialogScript(
        Promise.all([
          import('../../bag/order-setup/shared-component-service'),
          import('../../bag/order-setup/custom-mode-selection-component'),
        ]),
      );
      if (!scripts) return;
      const [{ SharedComponentService }, { CustomModeSelectionComponent }] = scripts;
      const setup = this.injector.get(SharedComponentService);
      await setup.showTimeModeSelection(step, true, undefined, CustomModeSelectionComponent);
    } catch {
      // closed without a change: the order stays as it was
    }
  }

  /** Lets the guest choose a restaurant for this product. */
  async openFlyout(): Promise<void> {
    this.eventStateActions.genericEvent(startOrderEvent(this.categoryProduct));
    try {
      if (!this.flyout) await (this.addToBasketBusy = this.loadFlyout());
      if (this.flyout) this.localAppStateActions.setShowLocationsFlyout(true);
    } catch {
      this.showError('The list of restaurants could not be loaded.');
    } finally {
      this.addToBasketBusy = null;
    }
  }

  fireMenuGtm(): void {
    this.eventStateActions.genericEvent(breadcrumbEvent(this.isGlobalMenu ? null : this.selectedLocation));
  }

  fireCategoryGtm(): void {
    const store = this.isGlobalMenu ? null : this.selectedLocation;
    this.eventStateActions.genericEvent(breadcrumbEvent(store, this.selectedCategory));
  }

  private async loadFlyout(): Promise<void> {
    const script = await dialogScript(import('../../location/flyout/locations-flyout-component'));
    this.flyout = script?.LocationsFlyoutComponent;
    this.cd.markForCheck();
  }

  private fireCateringEvent(): void {
    const basket = this.isGlobalMenu ? 'none' : this.appStateSelectors.snapshot.basket;
    const currency = this.storeCurrencyService.currencyCode;
    this.eventStateActions.genericEvent(cateringViewEvent(this.categoryProduct, basket, currency));
  }

  private followSummary(): void {
    const form = this.productForm?.productFormGroup;
    if (!form) return;
    const changes = form.valueChanges.pipe(startWith(null), debounceTime(0)); // the form corrects itself first
    this.subscriptions.add(
      changes.subscribe(() => {
        const groups: GroupValue[] = form.value.modifiers;
        this.hasModifiersWithSubtext = modifiersWithSubtext(groups);
        this.printedSummary = printedSummary(groups, this.storeCurrencyService.currencyPrefix);
        this.cd.markForCheck();
      }),
    );
  }
}
