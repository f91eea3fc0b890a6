import {
  type AfterContentInit,
  ChangeDetectorRef,
  DestroyRef,
  DOCUMENT,
  Directive,
  EventEmitter,
  Input,
  NgZone,
  type OnDestroy,
  type OnInit,
  Output,
  type Type,
  inject,
} from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslateService } from '@ngx-translate/core';
import { Subscription, interval } from 'rxjs';
import type { AvailabilityRange } from '../../core/models/menu/availability-range';
import type { Basket } from '../../core/models/basket/basket';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import type { Category } from '../../core/models/menu/category';
import { AddMethod, PdpFormType } from '../../core/models/enumerations';
import type { Menu } from '../../core/models/menu/menu';
import type { MetadataEntry } from '../../core/models/menu/metadata-entry';
import { ModalOptions } from '../../core/models/screens/modal-options';
import type { OptionGroup } from '../../core/models/menu/option-group';
import type { Product } from '../../core/models/menu/product';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { PaintService } from '../../core/services/page/paint-service';
import { ProductService } from '../../core/services/product-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { EventStateActions } from '../../core/state/event-state-actions';
import { failureKind, failureMessage } from '../../core/util/failures';
import { LoggerService } from '../../core/util/logger-service';
import { MetadataService } from '../../core/util/metadata-service';
import { valueAt } from '../../core/util/outside-data';
import { UtilService } from '../../core/util/util-service';
import { DialogOpener, type DialogOptions, type Dismissal } from '../../ui/dialog/dialog-opener';
import { dialogScript } from '../../ui/dialog/dialog-script';
import { PopoverService } from '../../ui/popover/popover-service';
import { returnNewRanges } from '../availability/availability-labels';
import { AvailabilityService } from '../availability/availability-service';
import { canNestItems, metadataJson, pizzaEntry } from './detail-questions';
import {
  type GroupValue,
  type OptionControl,
  type OptionValue,
  childrenOf,
  groupOf,
  selectedOptionsOf,
} from './form-controls';
import { brokenGroups } from './invalid-groups';
import type { ProductForm } from './product-form';

/** The inputs that a page hands to its layout, and that one on to the form of the options. */
const SHOWN = [
  'selectedLocation',
  'selectedMenu',
  'selectedCategory',
  'selectedProductModifiers',
  'categoryProduct',
  'basketProduct',
  'productForm',
  'formType',
  'cost',
  'baseCalories',
  'maxCalories',
  'stamp',
] as const;
type ShownProduct = Pick<ProductDetailBase, (typeof SHOWN)[number]>;

/**
 * What every layout of a product and every form of its options does: it puts the product into the bag, opens the choices
 * below an option and asks the page to scroll. The page that shows it owns the product's form and totals.
 */
@Directive()
export abstract class ProductDetailBase implements OnInit, AfterContentInit, OnDestroy {
  protected readonly route = inject(ActivatedRoute);
  protected readonly router = inject(Router);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly eventStateActions = inject(EventStateActions);
  protected readonly cd = inject(ChangeDetectorRef);
  protected readonly productService = inject(ProductService);
  protected readonly translate = inject(TranslateService);
  protected readonly availabilityService = inject(AvailabilityService);
  protected readonly utilService = inject(UtilService);
  protected readonly modalController = inject(ModalController);
  protected readonly dialogOpener = inject(DialogOpener);
  protected readonly popoverService = inject(PopoverService);
  protected readonly pdpService = inject(MetadataService);
  protected readonly logger = inject(LoggerService).for('ProductDetailBase');
  protected readonly document = inject(DOCUMENT);
  protected readonly paintService = inject(PaintService);
  private readonly zone = inject(NgZone);

  /** The product is shown in a dialog. */
  @Input() modalView = false;
  @Input() productForm!: ProductForm;
  @Input() selectedLocation!: Restaurant;
  @Input() selectedMenu!: Menu;
  @Input() selectedCategory!: Category;
  @Input() categoryProduct!: Product;
  @Input() selectedProductModifiers!: OptionGroup[];
  @Input() cost = 0;
  @Input() baseCalories = 0;
  @Input() maxCalories = 0;
  /** The line of the bag that is edited; null for a new one. */
  @Input() basketProduct: BasketProduct | null = null;
  @Input() formType?: PdpFormType | null;
  /** Ends the ids of the view's elements: two views of products can be in the document. */
  @Input() stamp = '';
  @Input() analyticsAddSource = AddMethod.PDP;
  /** The id of an element that the page shall bring into view. */
  @Output() readonly scrollToPoint = new EventEmitter<string>();

  readonly environment = settingsStore;
  readonly pdpFormTypes = PdpFormType;
  readonly productImageId = 'product-image';
  productPageId = 'productPage';
  basket: Basket | null = null;
  whoIsItemFor: string | null = null;
  specialInstructions: string | null = null;
  productRanges?: AvailabilityRange[] | null;
  /** The add under way; views show it as busy. */
  addToBasketBusy: Promise<unknown> | null = null;
  /** Why the last add failed. */
  errors: unknown;
  isAdditionalSidesOpen = false;
  isMobile = false;
  specialSubmitted: unknown = false;
  headerStuck = false;
  protected readonly subscriptions = new Subscription();
  private readonly address = this.router.url;
  private handedOn?: ShownProduct;
  private available = true;
  private descriptionShown = true;
  private readonly destroyed = new Promise<void>((resolve) => inject(DestroyRef).onDestroy(resolve));

  constructor() {
    const suggested = this.route.queryParams.subscribe(({ isupsell }) => {
      if (isupsell && isupsell !== 'false') this.analyticsAddSource = AddMethod.CROSS_SELL;
    });
    this.subscriptions.add(suggested);
  }

  /** The product's inputs in one. Read, it stays the same record until one of them changes. */
  @Input()
  set shown(inputs: ShownProduct) {
    Object.assign(this, inputs);
  }

  get shown(): ShownProduct {
    const { handedOn } = this;
    if (handedOn && SHOWN.every((name) => Object.is(handedOn[name], this[name]))) return handedOn;
    return (this.handedOn = Object.fromEntries(SHOWN.map((name) => [name, this[name]])) as ShownProduct);
  }

  ngOnInit(): void {
    this.takeOver();
    if (this.basket) this.checkEverySecond();
    this.openChosenGroups();
  }

  ngAfterContentInit(): void {
    if (this.modalView) return;
    this.isMobile = this.utilService.isMobile('toggle-check-container');
    this.subscriptions.add(this.utilService.deviceIsMobile.subscribe((isMobile) => (this.isMobile = isMobile)));
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
    this.productForm?.killSubs();
    const input = this.specialInput();
    if (input) input.value = '';
  }

  /** Takes the guest's texts and the product's hours from what the page gives. For views that don't watch the clock, too. */
  protected takeOver(): void {
    this.productPageId = `productPage${this.stamp}`;
    this.basket = this.appStateSelectors.snapshot.basket ?? null;
    this.whoIsItemFor = this.basketProduct?.recipient ?? null;
    this.specialInstructions = this.basketProduct?.specialinstructions ?? null;
    if (this.basket) void this.runAvailabilityCheck();
    const windows = this.categoryProduct?.metaAvailability;
    if (windows && this.selectedLocation) this.productRanges = returnNewRanges(windows, this.selectedLocation);
  }

  // --- Into the bag ---

  /** Adds the product, or changes the edited line, and leads the guest on. Further taps count only after a failure. */
  async addToBag(): Promise<void> {
    if (this.addToBasketBusy) return;
    const toBag = !!this.basketProduct;
    const isAdded = this.sendToBag();
    if (this.modalView) void this.dismissModal();
    if (await isAdded) await this.routeUser(toBag);
  }

  /** The add itself, shown as busy. False when it has failed: the guest is told why, and may try again. */
  protected async sendToBag(): Promise<boolean> {
    try {
      this.addToBasketBusy = Promise.resolve(this.productForm.addToBag(false, this.analyticsAddSource));
      await this.addToBasketBusy;
      return true;
    } catch (failure) {
      this.errors = failure;
      this.addToBasketBusy = null;
      this.cd.markForCheck();
      this.showError(this.addFailureMessage(Array.isArray(failure) ? failure[0] : failure));
      return false;
    }
  }

  /** Empty for a product that is gone. A request that met no server has no words of its own either, but is no such case. */
  protected addFailureMessage(failure: unknown): string {
    return failureMessage(failure, failure && failureKind(failure) !== 'refusal' ? undefined : '');
  }

  async routeUser(toBag: boolean): Promise<void> {
    const { name } = this.categoryProduct;
    await this.paintService.painted(); // the bag's new count shows before the next page is drawn
    if (this.modalView) {
      const [title, words] = this.basketProduct ? ['Item Updated', 'updated in'] : ['Item Added', 'added to'];
      await this.popoverService.presentPopover(null, title, `${name} has been ${words} your basket.`, '32cart');
    } else if (!this.isShown) {
      const notice = this.translate.instant('Common.Labels.added_to_your_bag', { name });
      if (!this.basketProduct) await this.popoverService.presentPopover(null, 'Item Added to Bag', notice, 'cart');
    } else if (toBag || settingsStore.redirectToCartAfterAddItem) {
      await this.router.navigateByUrl('/order/my-bag');
    } else {
      this.availabilityService.lastItemAdded = name ?? null;
      await this.openMenu();
    }
  }

  /** Without a message the product is gone: closing the alert leads to the menu. */
  showError(message?: string | null): void {
    const text = (key: string): string => this.translate.instant(key);
    const after = message
      ? () => {
          this.addToBasketBusy = null;
          this.cd.markForCheck();
        }
      : () => void this.openMenu();
    this.appStateActions.openAlertModalWith(
      text('Common.Labels.Error'),
      message || text('Error.unable_to_find_product'),
      text(message ? 'Common.Labels.Got_It' : 'Common.Labels.browse_the_menu'),
      undefined,
      text(message ? 'Common.Labels.Ok' : 'Common.Labels.Nevermind'),
      false,
      false,
      after,
      undefined,
      undefined,
      true,
    );
  }

  /** An answer may come when the guest has gone on, or is just leaving. */
  private get isShown(): boolean {
    return !this.subscriptions.closed && !this.router.currentNavigation() && this.router.url === this.address;
  }

  private async openMenu(): Promise<void> {
    const address = `/location/${this.selectedLocation.slug}/menu`;
    if (this.isShown && !this.router.url.endsWith(address)) await this.router.navigateByUrl(address);
  }

  // --- Dialogs over the product ---

  /**
   * The guest picks a group, or an option: opens the choices below it, or changes the option where there are none. The forms
   * name the dialog, or override this and take the card that asked.
   */
  async openAdditionalSides(control: OptionControl, component?: unknown, options?: ModalOptions): Promise<void> {
    if (this.isAdditionalSidesOpen) return;
    const dialog = component as Type<unknown> | undefined;
    const { id, metadata, selected, disabled } = control.value;
    if (control.value.options) {
      const layout = this.findMetadataValue('layout', metadata);
      return this.openSides(this.productForm.copyFormControl(control), control, layout, dialog, options);
    }
    const nests = this.hasNestedModifiers(control);
    if (nests && !disabled && !this.isTopTier(control) && this.canNestItems(control)) {
      if (selected && !this.mustStay(control)) return control.patchValue({ selected: false });
      const copy = this.productForm.copyFormControl(control);
      copy.patchValue({ selected: true });
      const changes = copy.valueChanges.subscribe(async () => {
        await this.productForm.validateProduct(copy);
        this.cd.markForCheck();
      });
      return this.openSides(copy, control, null, dialog, options).finally(() => changes.unsubscribe());
    }
    control.patchValue({ selected: !selected && !disabled });
    if (nests && (selected || !disabled)) this.bringElementIntoView(`${id}${this.stamp}`, control);
  }

  /** Resolves when the dialog begins to close. It writes the guest's choices into `baseData` itself. */
  async openAdditionalSidesModal(
    data: OptionControl,
    baseData: OptionControl,
    modifierMode: string | null,
    component?: Type<unknown>,
    options = new ModalOptions(),
  ): Promise<void> {
    component ??= (await dialogScript(import('../sides/additional-sides-component')))?.AdditionalSidesComponent;
    if (!component) return;
    const componentProps = { data, productForm: this.productForm, baseData, modifierMode };
    await this.present({ component, componentProps }, options);
    this.isAdditionalSidesOpen = false;
    this.cd.markForCheck();
  }

  async openInfoModal(control: OptionControl, options = new ModalOptions()): Promise<void> {
    const script = await dialogScript(import('../sides/product-details-component'));
    if (!script) return;
    const component = script.ProductDetailsComponent;
    const componentProps = { control, productForm: this.productForm };
    await this.present({ component, componentProps, cssClass: 'time-modal' }, options);
  }

  async dismissModal(data?: unknown): Promise<void> {
    await this.modalController.dismiss(data).catch(() => false); // it is closed already
  }

  private async openSides(...dialog: Parameters<ProductDetailBase['openAdditionalSidesModal']>): Promise<void> {
    this.isAdditionalSidesOpen = true;
    try {
      await this.openAdditionalSidesModal(...dialog);
    } finally {
      this.isAdditionalSidesOpen = false; // also when the dialog could not be opened
    }
  }

  /** A dialog that closes with this product: the page that follows may have opened one of its own already. */
  protected present<T>(dialog: DialogOptions, options?: ModalOptions): Promise<Dismissal<T>> {
    return this.dialogOpener.open<T>({ ...dialog, closesWith: this.destroyed }, options);
  }

  /** Whether a chosen option can't be given up: its group wants a choice, and there is no other. */
  private mustStay(option: OptionControl): boolean {
    const group = groupOf(option);
    return this.productForm.isRequired(option) && !(group && this.productForm.hasSelectedOption(group, [option.value]));
  }

  // --- Whether it can be had now ---

  isAvailable(): boolean {
    return this.available && this.categoryProduct.isOnOffer(this.basket);
  }

  async runAvailabilityCheck(): Promise<void> {
    try {
      const available = await this.availabilityService.itemAvailableNow(this.selectedLocation, this.categoryProduct);
      if (available === this.available) return;
      this.zone.run(() => {
        this.available = available;
        this.cd.markForCheck();
      });
    } catch {
      // the store is out of reach: what was known last still holds
    }
  }

  private checkEverySecond(): void {
    this.zone.runOutsideAngular(() => {
      this.subscriptions.add(interval(1000).subscribe(() => void this.runAvailabilityCheck()));
    });
  }

  // --- Accordions and scrolling ---

  /** Opens or closes the options of a group. */
  patchIt(control: OptionControl, noScroll = false): void {
    const body = this.accordionBody(control);
    if (!body) return;
    const arrowId = body.id.replace('modifierContainer', 'modifierSVG');
    const opens = body.classList.toggle('d-flex');
    this.document.getElementById(arrowId)?.classList.toggle('rotate', opens);
    if (opens && !noScroll) this.bringElementIntoView(arrowId);
  }

  /** Opens the groups that hold choices already. The layout around the form, or the guest, may have been quicker. */
  toggleAccordions(): void {
    this.openAccordions((group) => !!this.oneOptionSelected(group));
  }

  /** The same for an edited line, once its accordions are drawn. */
  protected openChosenGroups(): void {
    if (!this.basketProduct) return;
    const drawn = setTimeout(() => this.toggleAccordions(), 1000);
    this.subscriptions.add(() => clearTimeout(drawn));
  }

  protected openAccordions(isWanted: (group: OptionControl) => boolean): void {
    const top = this.topTierSelected();
    for (const group of [...childrenOf(this.productForm.productFormGroup), ...(top ? childrenOf(top) : [])]) {
      const isOpen = this.accordionBody(group)?.classList.contains('d-flex');
      if (!isOpen && isWanted(group)) this.patchIt(group, true);
    }
  }

  private accordionBody(control: OptionControl): HTMLElement | null {
    const id = control.value?.id ?? (control as { id?: unknown }).id;
    return id ? this.document.getElementById(`modifierContainer${id}${this.stamp}`) : null;
  }

  bringElementIntoView(elementId: string, control?: OptionControl): void {
    if (!control || this.hasNestedModifiers(control)) this.scrollToPoint.emit(elementId);
  }

  handleNestedScroll(elementId: string): void {
    this.bringElementIntoView(elementId);
  }

  /** Folds the description away while the picture is under the header. */
  scrollCheck(): void {
    const image = this.document.getElementById(this.productImageId);
    if (!this.categoryProduct || !this.productForm || !image) return;
    const stuck = image.getBoundingClientRect().bottom <= 70;
    if (stuck === this.headerStuck) return;
    this.headerStuck = stuck;
    this.descriptionShown = !stuck;
    this.cd.markForCheck();
  }

  showDescription(): boolean {
    return this.descriptionShown;
  }

  toggleDescription(): void {
    this.descriptionShown = !this.descriptionShown;
  }

  // --- Picture and metadata ---

  getProductImage(mobile = false): string | undefined {
    const { mobileimagefilename, imagefilename } = this.categoryProduct;
    const file = mobile ? mobileimagefilename : imagefilename;
    return file ? `${this.selectedMenu?.imagepath ?? ''}${file}` : settingsStore.emptyProductImage;
  }

  findMetadataValue(key: string, metadata: MetadataEntry[] | null | undefined): string | null {
    return this.pdpService.findMetadataValue(key, metadata);
  }

  /** What the product's metadata says about an icon, such as a coffee's roast. */
  showIcon(key: string, subKey?: string): unknown {
    return metadataJson(this.categoryProduct.metadata, key, subKey, this.logger);
  }

  /** The icon's name and the words beside it; null when the product has no such icon. */
  iconOf(key: string): { key: string; value: unknown } | null {
    const icon = this.showIcon(key);
    return icon ? { key: String(valueAt(icon, 'key') ?? ''), value: valueAt(icon, 'value') } : null;
  }

  findNutritionalIcons(): (string | undefined)[] {
    return this.productService.findNutritionalIcons(this.categoryProduct);
  }

  hasImage(control: OptionControl): string | null {
    return this.productForm?.getModifierImage(control) ?? null;
  }

  getSubLabel(option: OptionControl): string | null {
    return this.productService.getSubLabel(option);
  }

  isPizzaRadio(control: OptionControl, keyPattern?: string, value?: string): MetadataEntry | null {
    return pizzaEntry(control, keyPattern, value);
  }

  hasPizzaRadio(controls: OptionControl[] | null | undefined, keyPattern?: string, value?: string): boolean {
    return !!controls?.some((control) => pizzaEntry(control, keyPattern, value));
  }

  // --- Groups and options ---

  isTopTier(control: OptionControl): GroupValue | null {
    return this.productForm.isTopTier(control, this.productForm.productFormGroup);
  }

  canNestItems(control: OptionControl): boolean {
    return canNestItems(control, this.productForm);
  }

  /** The chosen option of a product with a single group. */
  topTierSelected(): OptionControl | null {
    const groups = childrenOf(this.productForm.productFormGroup);
    if (groups.length !== 1) return null;
    return childrenOf(groups[0]).find(({ value }) => value.selected) ?? null;
  }

  /** The chosen options, null when there are none. */
  oneOptionSelected(group: OptionControl): OptionValue[] | null {
    return selectedOptionsOf(group);
  }

  findAllInvalidModifierGroups(groups = childrenOf(this.productForm.productFormGroup)): GroupValue[] {
    return brokenGroups(this.productForm, groups);
  }

  hasNestedModifiers(control: OptionControl): boolean {
    return this.productForm.hasNestedModifiers(control);
  }

  howManySelected(group: OptionControl): number {
    return this.productForm.howManySelected(group);
  }

  howManyCanBeSelectedLabel(group: OptionControl, ignoreExplanation = false): string {
    return this.productForm.howManyCanBeSelectedLabel(group, ignoreExplanation);
  }

  howManyAreSelectedLabel(group: OptionControl): string {
    return this.productForm.howManyAreSelectedLabel(group);
  }

  modifierHasOptions(group: OptionControl): boolean {
    return this.productForm.modifierHasOptions(group);
  }

  removeThis(control: OptionControl): void {
    control.patchValue({ selected: false });
  }

  trackBySelected(_index: number, control: OptionControl): unknown {
    return control.value.id;
  }

  isArray(value: unknown): value is unknown[] {
    return Array.isArray(value);
  }

  editingItem(): BasketProduct | null {
    return this.basketProduct;
  }

  getProductFormService(): ProductForm {
    return this.productForm;
  }

  // --- The guest's own words ---

  updateWhoIsItemFor(): void {
    this.productForm.productFormGroup.patchValue({ recipient: this.whoIsItemFor });
  }

  updateSpecialInstructions(): void {
    this.productForm.productFormGroup.patchValue({ specialinstructions: this.specialInstructions });
  }

  /** Without `submit`, fills the page's input, which may take a moment to be drawn. */
  async submitSpecialValue(submit?: unknown, editing = false): Promise<void> {
    if (this.modalView || this.subscriptions.closed) return;
    try {
      const answer = await this.productForm.submitSpecialValue(submit, editing);
      if (answer === null) {
        const again = setTimeout(() => void this.submitSpecialValue(submit, editing), 200);
        this.subscriptions.add(() => clearTimeout(again));
        return;
      }
      this.specialSubmitted = answer;
      this.cd.markForCheck();
    } catch (failure) {
      this.showError(failureMessage(failure));
    }
  }

  private specialInput(): HTMLInputElement | null {
    return this.document.getElementById('specialInput') as HTMLInputElement | null;
  }
}
