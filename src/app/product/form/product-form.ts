import { Subscription } from 'rxjs';
import { AddedToBasketEvent } from '../../core/models/events/added-to-basket-event';
import type { Basket } from '../../core/models/basket/basket';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import type { CostAndCalories } from '../../core/models/menu/cost-and-calories';
import type { AddMethod } from '../../core/models/enumerations';
import type { Menu } from '../../core/models/menu/menu';
import { hasMetadata, isHiddenGroup, metadataValue } from '../../core/models/menu/menu-metadata';
import type { OptionGroup } from '../../core/models/menu/option-group';
import type { Product } from '../../core/models/menu/product';
import { settingsStore } from '../../core/settings/settings-store';
import type { StateAction } from '../../core/state/actions/state-action';
import { failureKind, failureMessage } from '../../core/util/failures';
import { addAlong } from './added-products';
import { bagLine, totalsOf } from './choice-walk';
import { type GroupValue, type OptionControl, type OptionValue, childrenOf } from './form-controls';
import { copyOf, productControl } from './form-tree';
import { brokenRules, isChosen, isFull, isRequired, mostChoices, totalQuantity } from './group-rules';
import { OptionRules } from './option-rules';
import type { ProductFormServices } from './product-form-service';

type Added = StateAction<Basket> | undefined;

/**
 * A product while the guest makes it theirs: its option groups as a tree of controls, kept to the rules of the ordering
 * service at every change, and the line for the bag that comes of it.
 */
export class ProductForm {
  /** The whole product; `ProductFormValue` is its value. */
  productFormGroup!: OptionControl;
  categoryProduct!: Product;
  /** The line of the bag that is edited. */
  basketProduct: BasketProduct | null = null;
  /** Names the products that come along with this one. */
  menu: Menu | null = null;
  /** Why the first add failed, once the form has tried again by itself. */
  autoAddFail: unknown = null;

  private subs = new Subscription();
  private rules = new OptionRules();
  /** Groups and options by their id: those of the page first, then copies. */
  private registered = new Map<unknown, OptionControl[]>();

  constructor(private readonly services: ProductFormServices) {}

  // --- Building and releasing ---

  /** Builds the form anew. With `subscribe` it follows the guest's changes until `killSubs`. */
  productForm(
    product: Product,
    groups: OptionGroup[] | null | undefined,
    subscribe = false,
    line: BasketProduct | null = null,
    menu: Menu | null = null,
  ): void {
    this.categoryProduct = product;
    this.basketProduct = line;
    this.menu = menu;
    const register = subscribe ? (control: OptionControl) => this.register(control) : undefined;
    this.productFormGroup = productControl(product, groups, { line, seen: !!line, defaults: true, register });
  }

  /** A copy to edit, in a dialog for instance. It keeps to the rules by itself and knows nothing of the original. */
  copyFormControl(control: OptionControl): OptionControl {
    return copyOf(control, (copy) => this.register(copy));
  }

  /** Ends the form's own subscriptions; from then on no rule holds. */
  killSubs(): void {
    this.subs.unsubscribe();
    this.subs = new Subscription();
    this.rules = new OptionRules();
    this.registered.clear();
  }

  // --- Rules ---

  /** Renews `customErrors` of the groups below the control, or of the group itself, and of all below what is chosen there. */
  async validateProduct(control: OptionControl): Promise<void> {
    this.validate(control);
  }

  /** Whether the product can go into the bag as it is. */
  isAddable(): boolean {
    this.validate(this.productFormGroup);
    return !this.hasNestedCustomErrors(this.productFormGroup);
  }

  /** Renews the errors of one group, and which of its options can still be chosen. */
  isValid(group: OptionControl): boolean {
    const options = childrenOf(group);
    const value: GroupValue = { ...group.value, options: options.map((option) => option.value) };
    group.customErrors = brokenRules(value);
    const full = isFull(value, value.options);
    for (const option of options) {
      const { selected, disabled } = option.value as OptionValue;
      const next = full ? (selected ? disabled : true) : null;
      if (next !== disabled) option.patchValue({ disabled: next }, { emitEvent: false });
    }
    return !group.customErrors;
  }

  hasNestedCustomErrors(control: OptionControl): boolean {
    return !!control.customErrors || childrenOf(control).some((child) => this.hasNestedCustomErrors(child));
  }

  private validate(control: OptionControl): void {
    for (const group of control.get('options') ? [control] : childrenOf(control)) {
      this.isValid(group);
      for (const option of childrenOf(group)) {
        if (option.value.selected) this.validate(option);
        else childrenOf(option).forEach(clearErrors);
      }
    }
  }

  // --- What the guest changes ---

  /** Applies the rules to an option that a view has changed; options of the form call for it by themselves. */
  optionChange(value: OptionValue): void {
    const option = this.find(value);
    if (option && this.rules.settle(option)) option.updateValueAndValidity();
  }

  async modifierChange(value: GroupValue): Promise<void> {
    const group = this.find(value);
    if (group) await this.setSubText(group);
  }

  /** Renews the lines that say what is chosen of a group. */
  async setSubText(group: OptionControl): Promise<void> {
    const chosen = childrenOf(group).filter(({ value }) => isChosen(value));
    const lines = chosen.map(({ value: { name, quantity } }) => (quantity > 1 ? `${quantity} x ${name}` : name));
    group.get('subText')!.setValue(lines, { emitEvent: false });
  }

  private register(control: OptionControl): void {
    const { id, options } = control.value;
    this.registered.set(id, [...(this.registered.get(id) ?? []), control]);
    if (!options) this.rules.accept(control);
    else void this.setSubText(control);
    this.subs.add(
      control.valueChanges.subscribe(() => void (options ? this.setSubText(control) : this.rules.settle(control))),
    );
  }

  private find(value: { id: unknown }): OptionControl | undefined {
    const alike = this.registered.get(value.id);
    return alike?.find((control) => control.value === value) ?? alike?.at(-1);
  }

  // --- Questions of the views ---

  isRequired(group: OptionControl): boolean {
    return isRequired(group.value);
  }

  hasSelectedOption(group: OptionControl, except: Pick<OptionValue, 'id'>[] = []): boolean {
    return childrenOf(group).some(({ value }) => isChosen(value) && !except.some(({ id }) => id === value.id));
  }

  howManySelected(group: OptionControl): number {
    return totalQuantity(group.value.options);
  }

  /** "Choose Up to 3", or the menu's own words. */
  howManyCanBeSelectedLabel(group: OptionControl, ignoreExplanation = false): string {
    const value: GroupValue = group.value;
    if (value.explanationtext && !ignoreExplanation) return value.explanationtext;
    if (this.noQuantitySelector(group)) return this.text('select_side_or_half_and_half');
    const most = mostChoices(value);
    const exactly = isRequired(value) && (most < 2 || most === value.minselects);
    return `${this.text(exactly ? 'Choose' : 'choose_up_to')} ${most}`;
  }

  howManyAreSelectedLabel(group: OptionControl): string {
    return `${this.howManySelected(group)} of ${mostChoices(group.value)} Selected`;
  }

  /** Sides that come whole or half and half. */
  noQuantitySelector(group: OptionControl): boolean {
    return hasMetadata(group.value.metadata, 'sides', 'half-whole');
  }

  isHidden(control: OptionControl): boolean {
    return isHiddenGroup(control.value);
  }

  /** The group of the product itself that the control is; null for all that lies below. */
  isTopTier(control: OptionControl, root: OptionControl): GroupValue | null {
    return root.value.modifiers.find(({ id }: GroupValue) => id === control.value.id) ?? null;
  }

  /** Whether choices open below the option, in a place of their own. */
  hasNestedModifiers(option: OptionControl): boolean {
    const groups: GroupValue[] = option.value.modifiers ?? [];
    return groups.some(
      (group) => !isHiddenGroup(group) && !hasMetadata(group.metadata, 'layout', 'render-nested-options-as-sibling'),
    );
  }

  modifierHasOptions(group: OptionControl): boolean {
    return !!group.value.options?.some(({ modifiers }: OptionValue) => modifiers.length);
  }

  getModifierImage(control: OptionControl, alternativeText = false): string | null {
    const image = metadataValue(control.value.metadata, alternativeText ? 'modifier-alt-text' : 'modifier-image');
    const { s3Bucket, s3CDNUrl } = settingsStore;
    return (s3Bucket && s3CDNUrl ? image?.replace(s3Bucket, () => s3CDNUrl) : image) ?? null;
  }

  /** Whether the text ends the summary on the page, so that a full stop follows it. */
  lastInLine(text: string): boolean {
    const summary = document.getElementById('summaryText')?.textContent ?? '';
    const start = summary.indexOf(text);
    return text.length > summary.length || (start >= 0 && start + text.length === summary.length - 1);
  }

  private text(label: string): string {
    return this.services.translateService.instant(`Common.Labels.${label}`);
  }

  // --- Price and bag ---

  /** Of one product, whatever its quantity. */
  async calculateCostAndCalories(): Promise<CostAndCalories> {
    return totalsOf(this.productFormGroup.value.modifiers, this.categoryProduct);
  }

  /**
   * Adds the product to the bag, or changes the edited line, and gives the bag that comes of it. Fails with the store's list of
   * refused lines or with the server's error. `validate` also has the server check the whole bag.
   */
  async addToBag(validate = false, addMethod?: AddMethod): Promise<Added> {
    const { appStateActions } = this.services;
    const { categoryProduct: product, basketProduct } = this;
    const line = bagLine(this.productFormGroup.value, product, basketProduct, addMethod);
    if (basketProduct) return (await appStateActions.updateInBasket([line], validate)) ?? undefined;
    let added: Added;
    try {
      added = (await appStateActions.addToBasket([line], null, validate)) ?? undefined;
    } catch (failure) {
      return this.addWithDefaults(failure);
    }
    return added && this.follow(line, added, addMethod);
  }

  /** A suggestion is added without its options being known. When the store misses a choice, its defaults make it. */
  private async addWithDefaults(failure: unknown): Promise<Added> {
    const { categoryProduct: product, services } = this;
    // A request that met no server may have arrived all the same: sent again, it would add the product twice.
    const isRefusal = failureKind(failure) === 'refusal';
    if (!isRefusal || this.autoAddFail || product.modifiers?.length || !product.canAutoApply()) throw failure;
    const store = product.category!.menu!.restaurant!;
    const groups = await services.appStateActions.getModifiers(store, product, false).catch(() => null);
    if (!groups?.length) throw failure;
    product.modifiers = groups;
    this.autoAddFail = failure;
    this.productForm(product, groups);
    return this.addToBag();
  }

  /** Reports the new line, and adds what comes along with the product. */
  private async follow(request: BasketProduct, added: StateAction<Basket>, addMethod?: AddMethod): Promise<Added> {
    const { appStateActions, eventStateActions, productService } = this.services;
    const { categoryProduct, menu } = this;
    const basket = added.payload!;
    const basketProduct = productService.findProduct(request, basket.products);
    if (!basketProduct) return added;
    eventStateActions.addedToBasket([new AddedToBasketEvent({ categoryProduct, basketProduct, addMethod })]);
    const rules = (categoryProduct.productAddRules ?? []).filter(
      ({ chainproductid, quantity }) => chainproductid && quantity,
    );
    if (!menu || !rules.length) return added;
    try {
      await Promise.all(rules.map((rule) => addAlong(rule, basket, menu, appStateActions, productService)));
    } catch (failure) {
      // The product is in the bag: told of a failed add, the guest would order it twice.
      appStateActions.openAlertModalWith(this.text('Error'), failureMessage(failure), this.text('Got_It'));
    }
    return (await appStateActions.getBasket(true)) ?? added;
  }

  // --- Special instructions ---

  /**
   * With `submit`, takes the guest's words from the page's input. Without, puts the form's words there, and answers null while
   * the page has no such input.
   */
  async submitSpecialValue(submit?: unknown, keep = false): Promise<unknown> {
    const input = document.getElementById('specialInput') as HTMLInputElement | null;
    const words = this.productFormGroup.get('specialinstructions')!;
    if (!submit) {
      if (!input) return null;
      input.value = words.value ?? '';
      return keep || submit;
    }
    if (!input) return submit;
    words.setValue(input.value);
    if (input.value || !settingsStore.submitSpecialInstructionsViaButton) return submit;
    throw this.services.translateService.instant('Error.please_input_instructions');
  }
}

function clearErrors(control: OptionControl): void {
  if (control.customErrors) control.customErrors = null;
  childrenOf(control).forEach(clearErrors);
}
