import { Location } from '@angular/common';
import { Component, inject } from '@angular/core';
import { linesKnown } from '../../core/models/basket/lines-known';
import type { OptionGroup } from '../../core/models/menu/option-group';
import type { Product } from '../../core/models/menu/product';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { ProductService } from '../../core/services/product-service';
import { townText } from '../../core/util/addresses/address-text';
import { deviceStorage } from '../../core/util/browser-storage';
import { showsCatering } from '../../core/util/addresses/catering-site';
import { childrenOf } from '../../product/form/form-controls';
import { ModifierCacheService } from '../../product/form/modifier-cache-service';
import type { ProductForm } from '../../product/form/product-form';
import { type SingleChoice, buildChoicesDisplay, chosenOptions, takeOver } from '../combo/combo-choices';
import { type Arrival, singleLineOf } from '../combo/combo-arrival';
import { ProductPageBase } from './product-page-base';
import { PRODUCT_PAGE_PARTS } from './product-page-parts';

/** A product of a store's menu, for a new item or for a line of the bag. */
@Component({
  selector: 'app-custom-location-product',
  imports: PRODUCT_PAGE_PARTS,
  templateUrl: './product-page.html',
  styleUrl: './product-page.scss',
})
export class CustomLocationProductComponent extends ProductPageBase {
  private readonly location = inject(Location);
  private readonly modifierCache = inject(ModifierCacheService);

  private categoryMissRetried = false;
  /** The chain's ids of what the guest had chosen for the single item that this combo replaces. */
  private chosenForSingle: Set<unknown> | null = null;

  override ionViewWillEnter(): void {
    this.categoryMissRetried = false;
    this.isCateringMenu = showsCatering();
    super.ionViewWillEnter();
  }

  override createForm(groups: OptionGroup[]): void {
    const isFirst = !this.productForm;
    super.createForm(groups);
    if (isFirst && this.productForm && this.chosenForSingle) takeOverChoices(this.productForm, this.chosenForSingle);
  }

  override setMetadata(): void {
    const { categoryProduct: product, selectedLocation: store } = this;
    if (!product || !store) return;
    const { name, id } = store;
    const place = townText(store);
    this.seoService.setCustomMetaData({
      title: `${product.name} | ${name} ${place} | #${id} | ${this.environment.vendorName}`,
      description: `Mmm, great choice! View the details of the ${product.name} available at the ${name} #${id} location in ${place}.`,
    });
  }

  /** The menu has often fetched the options already, when the guest pointed at the tile. */
  protected override async readOptions(store: Restaurant, product: Product): Promise<OptionGroup[]> {
    const choices = this.readChoices(store); // both at once; the form waits for both, or it would change under the guest's hands
    const groups = await this.readGroups(store, product);
    this.chosenForSingle = await choices;
    return groups;
  }

  private async readGroups(store: Restaurant, product: Product): Promise<OptionGroup[]> {
    const pending = this.modifierCache.pending(product.id)?.catch(() => null);
    const groups = this.modifierCache.get(product.id) ?? (await pending);
    if (!Array.isArray(groups)) return super.readOptions(store, product);
    this.reportView(product);
    this.appStateActions.dispatch('SET_PRODUCT', groups);
    return groups;
  }

  /** A menu that was read a while ago may lack the category: reads it again, once. */
  protected override missCategory(): void {
    if (this.categoryMissRetried || !this.selectedLocation) super.missCategory();
    else void this.readMenuAgain(this.selectedLocation);
  }

  private async readMenuAgain(store: Restaurant): Promise<void> {
    this.categoryMissRetried = true;
    const visit = this.subscriptions;
    await this.appStateActions.getMenu(store).catch(() => null); // without it, the same menu leads the guest on
    if (visit.closed || this.categoryProduct) return;
    this.selectedMenu = this.appStateSelectors.snapshot.selectedMenu;
    this.selectCategoryAndProduct();
    this.cd.markForCheck();
  }

  /**
   * Null when this is no combo in place of a single item, or when that one's options can't be read: the combo then keeps its
   * own. What was found also stays in local storage.
   */
  private async readChoices(store: Restaurant): Promise<Set<unknown> | null> {
    const arrival = (this.location.getState() ?? {}) as Arrival;
    const id = arrival.fromSinglePDP ?? arrival.singleProduct;
    if (!id) return null;
    const choices = arrival.fromSinglePDP ? storedChoices() : await this.choicesInBag(arrival);
    const single = ProductService.findProductByProperty('id', id, this.selectedMenu);
    if (!single || !choices) return null;
    const groups = await this.appStateActions.getModifiers(store, single, false).catch(() => null);
    if (!groups) return null;
    const chosen = chosenOptions(groups, choices);
    deviceStorage.setJson('singleItemSelectedOptions', [...chosen]);
    return chosen;
  }

  private async choicesInBag(arrival: Arrival): Promise<SingleChoice[] | null> {
    const { basket } = this.appStateSelectors.snapshot;
    if (basket && !linesKnown(basket)) await this.appStateActions.getBasket(true).catch(() => null); // reported already
    const line = singleLineOf(arrival, this.appStateSelectors.snapshot.basket);
    return line ? buildChoicesDisplay(line) : null;
  }
}

/** Makes a combo the way the guest had made its single item. */
function takeOverChoices(form: ProductForm, chosen: Set<unknown>): void {
  const parts = childrenOf(form.productFormGroup);
  const item = parts.length ? childrenOf(parts[0])[0] : null;
  const sauces = parts.filter(({ value }) => value.description === 'SAUCES ON THE SIDE');
  takeOver(form, [...(item ? childrenOf(item) : []), ...sauces], chosen);
}

/** What the single item's page has left; null when that can't be read. */
function storedChoices(): SingleChoice[] | null {
  const choices = deviceStorage.getJson('selectedOptionFromSinglePDP');
  return Array.isArray(choices) ? choices : null;
}
