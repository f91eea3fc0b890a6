import { ChangeDetectorRef, Directive, Input, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { NoticeService } from '../../core/flows/notice-service';
import { AddedToBasketEvent } from '../../core/models/events/added-to-basket-event';
import { Basket } from '../../core/models/basket/basket';
import { BasketProduct } from '../../core/models/basket/basket-product';
import type { Category } from '../../core/models/menu/category';
import { AddMethod } from '../../core/models/enumerations';
import { linesKnown } from '../../core/models/basket/lines-known';
import type { Menu } from '../../core/models/menu/menu';
import { isMenuOf } from '../../core/models/menu/menu-of-store';
import type { Order } from '../../core/models/orders/order';
import type { Product } from '../../core/models/menu/product';
import { RemovedFromBasketEvent } from '../../core/models/events/removed-from-basket-event';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { ProductService } from '../../core/services/product-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { EventStateActions } from '../../core/state/event-state-actions';
import { failureMessage } from '../../core/util/failures';
import { LoggerService } from '../../core/util/logger-service';

/** What the quantity selector reports. */
export interface QuantityChange {
  value: number;
  min: number;
  max?: number;
}

/** The product lines of a basket or a placed order. In the bag the guest changes their quantities and removes them. */
@Directive()
export abstract class BasketProductsBase {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly eventStateActions = inject(EventStateActions);
  protected readonly noticeService = inject(NoticeService);
  protected readonly productService = inject(ProductService);
  protected readonly translateService = inject(TranslateService);
  protected readonly changeDetectorRef = inject(ChangeDetectorRef);
  protected readonly loggerService = inject(LoggerService).for('BasketProductsBase');

  @Input() order: Basket | Order | null | undefined;
  /** Knows the products' pictures, pages and bounds. */
  @Input() menu: Menu | null | undefined;
  @Input() location: Restaurant | null | undefined;
  @Input() quantitySelector = false;
  /** Lines link to their product pages; else they say their quantity. */
  @Input() editable = false;
  @Input() showImage = true;
  @Input() total: number | null | undefined;
  @Input() showSummary = false;
  @Input() showTotal = true;

  showFeesDropdown = false;

  /** What the guest has chosen and the server hasn't answered yet, by line. */
  private readonly chosen = new Map<BasketProduct['id'], number>();
  /** Lines whose quantity is on its way. */
  private readonly sending = new Set<BasketProduct['id']>();
  /** Lines whose product the menu doesn't have; each is taken out once. */
  private readonly missed = new Set<BasketProduct['id']>();

  getMenuProduct(line: BasketProduct): Product | null {
    return ProductService.findProductByProperty('id', line.productId, this.menu);
  }

  getMenuCategory(line: BasketProduct): Category | null {
    return this.productService.findProductCategoryById('id', line.productId, this.menu);
  }

  getProductImage(line: BasketProduct): string | undefined {
    const file = this.getMenuProduct(line)?.imagefilename;
    return file ? `${this.menu?.imagepath ?? ''}${file}` : settingsStore.emptyProductImage;
  }

  getCateringThreshold(): number | undefined {
    return settingsStore.cateringThreshold;
  }

  /** By line: a product can be in the bag twice, with other choices. */
  trackByBasketProduct(index: number, line: BasketProduct): unknown {
    return line.id ?? index;
  }

  toggleFeesDropdown(): void {
    this.showFeesDropdown = !this.showFeesDropdown;
  }

  quantityOf(line: BasketProduct): number | null {
    return this.chosen.get(line.id) ?? line.quantity;
  }

  /** A step below the minimum removes the line. Of the steps made while one is on its way, only the last is sent. */
  async changeQuantity(line: BasketProduct, { value, min }: QuantityChange): Promise<void> {
    const isRemoval = value < Math.max(min, 1) && value < (this.quantityOf(line) ?? 1);
    this.chosen.set(line.id, isRemoval ? 0 : value);
    if (isRemoval) return this.deleteProduct(line, min);
    if (this.sending.has(line.id)) return;
    this.sending.add(line.id);
    let sent: number | undefined;
    for (let quantity = this.chosen.get(line.id); quantity && quantity !== sent; quantity = this.chosen.get(line.id)) {
      if (this.storedLine(line)?.quantity !== quantity)
        await this.updateProduct(new BasketProduct({ ...line, quantity }));
      sent = quantity;
    }
    this.sending.delete(line.id);
    if (this.chosen.get(line.id) === sent) this.showStoredQuantity(line);
  }

  /** Sends the line with its new quantity, and reports what was added or taken away. Never fails: the guest is told. */
  async updateProduct(line: BasketProduct): Promise<void> {
    const before = this.storedLine(line)?.quantity ?? 0;
    try {
      await this.appStateActions.updateInBasket([line]);
    } catch (failure) {
      return this.tellFailure(failure);
    }
    const updated = this.storedLine(line);
    if (updated) this.reportQuantity(updated, (updated.quantity ?? 0) - before);
  }

  /** Asks first. `min` is what the quantity selector goes back to when the guest keeps the line. */
  async deleteProduct(line: BasketProduct, _min?: number): Promise<void> {
    const text = (name: string) =>
      this.translateService.instant(`Alert_Action.remove_product.${name}`, { productName: line.name });
    const agreed = await this.appStateActions.ask({
      title: text('title'),
      description: text('description'),
      button: text('buttonLabel'),
      subTitle: text('subtitle'),
      closeButton: text('closeButton'),
    });
    try {
      if (!agreed) return;
      const product = this.getMenuProduct(line);
      await this.appStateActions.deleteFromBasket(line);
      this.reportRemoval(line, product);
    } catch (failure) {
      this.tellFailure(failure);
    } finally {
      this.showStoredQuantity(line);
    }
  }

  /** Takes lines out whose product the menu no longer has, and names those that are really gone. */
  async validateProductsStillExist(): Promise<void> {
    const { order, menu, location: store } = this;
    // Another store's menu, or one that came empty, says nothing about these lines.
    const isOfBag = order instanceof Basket && linesKnown(order) && store?.id === order.vendorid;
    if (!isOfBag || !store || !menu?.categories.length || !isMenuOf(menu, store)) return;
    const gone = order.products.filter((line) => !this.getMenuProduct(line) && !this.missed.has(line.id));
    for (const { id } of gone) this.missed.add(id);
    const removed: string[] = [];
    for (const line of gone) {
      try {
        await this.appStateActions.deleteFromBasket(line);
        removed.push(line.name ?? '');
      } catch (failure) {
        this.loggerService.error('error deleting item: ', failure);
      }
    }
    if (removed.length) this.showDeleteError(removed);
  }

  showDeleteError(names: string[]): void {
    this.appStateActions.openAlertModalWith(
      "Sorry, something's wrong",
      `Sorry the following item(s) are now unavailable and have been removed from your basket: ${names.join(', ')}`,
      'Okay',
    );
  }

  /** `difference`: how many more there are now, or fewer. */
  protected reportQuantity(line: BasketProduct, difference: number): void {
    const categoryProduct = this.getMenuProduct(line);
    const quantity = Math.abs(difference);
    const basketProduct = new BasketProduct({ ...line, quantity, totalcost: line.costperproduct });
    if (difference > 0) {
      const addMethod = AddMethod.CART;
      this.eventStateActions.addedToBasket([new AddedToBasketEvent({ categoryProduct, basketProduct, addMethod })]);
    } else {
      this.eventStateActions.removedFromBasket([new RemovedFromBasketEvent({ categoryProduct, basketProduct })]);
    }
  }

  protected reportRemoval(line: BasketProduct, categoryProduct: Product | null): void {
    const event = { categoryProduct, basketProduct: line, cost: line.totalcost };
    this.eventStateActions.removedFromBasket([new RemovedFromBasketEvent(event)]);
  }

  protected storedLine({ id }: BasketProduct): BasketProduct | undefined {
    return this.appStateSelectors.snapshot.basket?.products.find((line) => line.id === id);
  }

  private showStoredQuantity({ id }: BasketProduct): void {
    this.chosen.delete(id);
    this.changeDetectorRef.markForCheck();
  }

  private tellFailure(failure: unknown): void {
    const refusals = Array.isArray(failure) ? failure : [failure]; // of several lines, each has its own
    this.noticeService.alert(refusals.map((refusal) => failureMessage(refusal)).join(' '));
  }
}
