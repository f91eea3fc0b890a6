/*
 * Shows the lines of a basket or a placed order and keeps what it has worked out for each. When an
 * input changes, the cached row views are dropped, the choices are switched on or off, the options
 * that guests don't see are asked for, and an editable list is checked against the menu. Row views
 * are then built on demand, while the hidden options are kept by product and outlive them.
 * Quantity changes and removals run in the base class, which calls back into the reporting methods
 * overridden here, so that the catering menu sends its own events.
 */
import { ChangeDetectionStrategy, Component, Input, type OnChanges, type SimpleChanges, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { Basket } from '../../core/models/basket/basket';
import type { BasketChoice } from '../../core/models/basket/basket-choice';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import { AddMethod } from '../../core/models/enumerations';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import type { Product } from '../../core/models/menu/product';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { announce } from '../../core/services/page/announce';
import { focusPageHeading, focusText } from '../../core/services/page/page-heading';
import { StoreCurrencyService } from '../../core/services/store-currency-service';
import { settingsStore } from '../../core/settings/settings-store';
import { stageColor } from '../../core/models/menu/listed-categories';
import { ModifierCacheService } from '../../product/form/modifier-cache-service';
import { CustomQuantitySelectorComponent } from '../../product/quantity/custom-quantity-selector-component';
import { MenuPictureDirective } from '../../ui/directives/menu-picture-directive';
import { StoreCurrencyPipe } from '../../ui/currency/store-currency-pipe';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { BasketProductsBase } from './basket-products-base';
import { type BasketRowView, isHiddenInBag, rowView, unseenOptions } from './basket-row';

/** The one list of lines: in the bag, at the checkout, and of placed orders. */
@Component({
  selector: 'app-custom-basket-card',
  imports: [MenuPictureDirective, RouterLink, TranslatePipe, StoreCurrencyPipe, CustomQuantitySelectorComponent],
  templateUrl: './custom-basket-card-component.html',
  styleUrl: './custom-basket-card-component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomBasketCardComponent extends BasketProductsBase implements OnChanges {
  protected readonly storeCurrencyService = inject(StoreCurrencyService);
  private readonly modifierCache = inject(ModifierCacheService);
  private readonly dialogOpener = inject(DialogOpener);

  @Input() condensed = false;
  /** On the catering site, whose analytics has events of its own. */
  @Input() isCateringMenu = false;
  /** Of a placed order whose choices shall show. */
  @Input() selectedOrderID: string | number | null | undefined = '';
  @Input() isFavoritePage = false;
  @Input() currencyCode: string | undefined;
  @Input() currencyDisplay = 'symbol';

  /** Whether the choices show. */
  isBasketInstance = false;
  /**
   * Keyed by the line object, so the lines of a new basket get new views and the old ones can be
   * collected. It is replaced as a whole because a WeakMap can't be emptied.
   */
  private rows = new WeakMap<BasketProduct, BasketRowView>();
  /** By product, the chosen options that guests don't see; null until its menu page has told them. */
  private readonly unseen = new Map<number, string[] | null>();

  ngOnChanges({ order, selectedOrderID }: SimpleChanges): void {
    // A view depends on the menu and the store as well as on its line, so a change of any input
    // makes it stale. This has to come first: reading the lines below already fills the cache
    // again.
    this.rows = new WeakMap();
    if (order || selectedOrderID) this.isBasketInstance = this.orderIsBasketInstance();
    // Cheap to repeat on later changes, because each product is asked for once.
    if (this.isBasketInstance) this.lines.forEach((line) => this.findUnseenOptions(line));
    // Tried at every change, since order, menu and store can arrive in any order, and the check
    // returns early until they fit together.
    if (this.editable) void this.validateProductsStillExist();
  }

  get lines(): BasketProduct[] {
    // Deciding what to leave out needs the line's menu category, so this builds the row view of
    // each line, hidden ones included.
    return (this.order?.products ?? []).filter((line) => !this.isServiceWare(line));
  }

  orderIsBasketInstance(): boolean {
    const isBasket = this.order instanceof Basket;
    // With an order id set, a placed order shows its choices and a basket doesn't; without one it
    // is the other way round. So an empty id with a Basket gives true, and id 5 with a Basket
    // gives false.
    return this.selectedOrderID ? !!this.order && !isBasket : isBasket;
  }

  /** Once for each line: searching the menu takes a while. */
  rowVm(line: BasketProduct): BasketRowView {
    let view = this.rows.get(line);
    if (!view) {
      const { menu = null, location: store = null } = this;
      // Both "not asked" and "still waiting" give an empty list here, so such a view may name too
      // many choices. It is thrown away and built again once the options have come.
      const unseen = this.unseen.get(line.productId!) ?? [];
      view = rowView(line, this.getMenuProduct(line), this.getMenuCategory(line), menu, store, unseen);
      this.rows.set(line, view);
    }
    return view;
  }

  buildChoicesDisplay(line: BasketProduct): BasketChoice[] {
    return this.rowVm(line).choiceSlots;
  }

  /** Until then the choices only keep their place. */
  protected choicesAreKnown(line: BasketProduct): boolean {
    // Only null means waiting. A product that was never asked for gives undefined and counts as
    // known, so a line without a menu product doesn't wait for an answer that won't come.
    return this.unseen.get(line.productId!) !== null;
  }

  isServiceWare(line: BasketProduct): boolean {
    return isHiddenInBag(line, this.rowVm(line).menuCategory);
  }

  /** The colour behind the product's picture, as on the menu. */
  stage(line: BasketProduct): string | null {
    const category = this.rowVm(line).menuCategory;
    return category && this.menu ? stageColor(category, this.menu) : null;
  }

  priceLabel(line: BasketProduct): string {
    return `${line.name} ${this.storeCurrencyService.prefixAt(this.location)}${Number(line.totalcost).toFixed(2)}`;
  }

  fireGtm(line: BasketProduct): void {
    const { menuProduct, menuCategory } = this.rowVm(line);
    const params = { item_name: menuProduct?.name, category_name: menuCategory?.name };
    this.eventStateActions.genericEvent(new GenericTrackingEvent({ event_name: 'combo_upgrade_cart', params }));
  }

  /** The pressed button goes with its line: the guest goes on at the name of the one that moves up, unless they have gone elsewhere. */
  override async deleteProduct(line: BasketProduct, min?: number): Promise<void> {
    // Read before the dialog opens: afterwards the focus may be elsewhere, and a removed row has
    // no siblings left to ask.
    const row = document.activeElement?.closest('li');
    const neighbour = row?.nextElementSibling ?? row?.previousElementSibling;
    await super.deleteProduct(line, min);
    // Still in the stored basket means that the guest kept the line or that the removal failed, so
    // there is nothing to announce and no focus to move.
    if (this.storedLine(line)) return;
    announce(this.translateService.instant('Common.Labels.removed_from_your_bag', { name: line.name }));
    await this.dialogOpener.closed;
    const focused = document.activeElement;
    // Goes on only if the focus is still in the old row, or on the body, where browsers leave it
    // when the focused element disappears, or on the heading. Anything else is a place the guest
    // chose.
    if (!row?.contains(focused) && !focused?.matches('body, h1')) return;
    // Without a neighbour there is no name to go to, and the page heading takes the focus instead.
    const name = neighbour?.querySelector('h3');
    if (name) focusText(name);
    else focusPageHeading();
  }

  protected override reportQuantity(line: BasketProduct, difference: number): void {
    if (!this.isCateringMenu) return super.reportQuantity(line, difference);
    const product = this.getMenuProduct(line);
    if (difference > 0) {
      const price = product?.cost ?? 0;
      // Adding is priced by the menu's cost and counts only the new pieces: going from 2 to 5 at a
      // cost of 8 reports quantity 3 and value 24.
      const item = { ...this.cateringItem(line, product), price, quantity: difference };
      // These overwrite the same keys of the item when spread after it, so that an added item
      // carries both as text.
      const texts = { item_id: String(product?.chainproductid), affiliation: String(item.affiliation) };
      const order = { ...this.cateringOrder(this.location), add_method: AddMethod.CART };
      this.reportCatering('catering_add_to_cart', order, price * difference, { ...item, ...texts });
    } else if (!settingsStore.isMobileApp) {
      const item = { ...this.cateringItem(line, product), quantity: 1 };
      this.reportCatering('catering_remove_from_cart', this.cateringOrder(this.location), line.costperproduct, item);
    }
  }

  protected override reportRemoval(line: BasketProduct, product: Product | null): void {
    // The base calls this only after the deletion has succeeded, with the product it looked up
    // beforehand. In the mobile app the ordinary removal event is sent, even for the catering
    // menu.
    if (!this.isCateringMenu || settingsStore.isMobileApp) return super.reportRemoval(line, product);
    const order = this.cateringOrder(this.appStateSelectors.snapshot.selectedLocation);
    const item = this.cateringItem(line, product);
    this.reportCatering('catering_remove_from_cart', order, line.costperproduct, item);
  }

  /** The line names the kitchen's options like all others; which they are stands with the product's options. */
  private findUnseenOptions(line: BasketProduct): void {
    const { location: store } = this;
    const product = this.rowVm(line).menuProduct;
    const id = product?.id;
    // A line without choices has nothing to hide. An id already in the map is either answered or
    // on its way, so two lines of the same product lead to one request.
    if (!store || !product || !id || !line.choices.length || this.unseen.has(id)) return;
    // Set before loading starts: it keeps the next line or input change from asking again, and
    // tells choicesAreKnown to wait.
    this.unseen.set(id, null);
    const groups = this.modifierCache.load(id, () => this.appStateActions.getModifiers(store, product, false));
    // A failed load counts as "nothing hidden", so the choices show in full instead of waiting for
    // ever. The product isn't asked for again by this component.
    void groups
      .then(unseenOptions, () => [])
      .then((options) => {
        this.unseen.set(id, options);
        // Views built while waiting still hold the unfiltered choices. With OnPush a settled
        // promise doesn't refresh the card, hence the mark below.
        this.rows = new WeakMap();
        this.changeDetectorRef.markForCheck();
      });
  }

  /**
   * The basket's own store stands in when none is given, so that name and id can still be
   * reported.
   */
  private cateringOrder(store: Restaurant | null | undefined) {
    const basket = this.appStateSelectors.snapshot.basket;
    return {
      order_mode: basket?.deliverymode,
      store_name: store?.name ?? basket?.restaurant?.name,
      store_id: String(store?.id ?? basket?.vendorid),
      basket_id: basket?.id,
    };
  }

  /**
   * The price is what one piece costs in this line; the event for adding replaces it with the
   * menu's cost.
   */
  private cateringItem(line: BasketProduct, product: Product | null) {
    const category = product?.category?.name;
    return {
      item_id: product?.chainproductid,
      item_name: product?.name,
      item_brand: settingsStore.vendorName,
      item_category: category,
      price: line.costperproduct,
      quantity: line.quantity,
      affiliation: this.appStateSelectors.snapshot.basket?.vendorid,
      item_list_name: `Menu - ${category}`,
    };
  }

  private reportCatering(event_name: string, order: object, value: unknown, item: object): void {
    const ecommerce = { currency: this.storeCurrencyService.currencyCode, value, items: [item] };
    this.eventStateActions.genericEvent(new GenericTrackingEvent({ event_name, params: { ...order, ecommerce } }));
  }
}
