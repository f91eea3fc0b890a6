/*
 * Builds what a product tile says and reports: its spoken label, its calorie text and the
 * analytics event of a click. A plain click runs through open, which hands the product to the base
 * class to be added or opened and then sends one event through fireGtm, in catering or ordinary
 * form. The inputs steer all of this. On the chain-wide menu no price is spoken, and both events
 * carry fixed texts in place of a store.
 */
import { ChangeDetectionStrategy, Component, Input, inject } from '@angular/core';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import { StoreCurrencyService } from '../../core/services/store-currency-service';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { MenuPictureDirective } from '../../ui/directives/menu-picture-directive';
import { StoreCurrencyPipe } from '../../ui/currency/store-currency-pipe';
import { NO_STORE, cateringItem, placeOf } from './event-parts';
import { ProductCardBase } from './product-card-base';
import { calorieRange, getProductAriaLabel } from './tile-label';

/** The product tile of the menus and of the bag's suggestions. */
@Component({
  selector: 'app-custom-default-product-card',
  imports: [MenuPictureDirective, StoreCurrencyPipe],
  templateUrl: './custom-default-product-card-component.html',
  styleUrl: './custom-default-product-card-component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomDefaultProductCardComponent extends ProductCardBase {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly storeCurrencyService = inject(StoreCurrencyService);

  /** Can't be ordered now; the tile still opens the product. */
  @Input() disabled = false;
  /** The chain-wide menu belongs to no store and shows no prices. */
  @Input() isGlobalMenu = false;
  @Input() isCateringMenu = false;
  /** Stands at the top of the menu, where its picture is wanted at once. */
  @Input() prominent = false;

  get label(): string {
    const currency = this.isGlobalMenu ? undefined : this.storeCurrencyService.currencyPrefix;
    // An undefined verb lets the default "Order" stand, so a product Fries with 400 calories and
    // no currency reads "Order Fries CAL 400 now", and as a suggestion "Add Fries CAL 400 now".
    return getProductAriaLabel(this.product, this.disabled, currency, this.crosssell ? 'Add' : undefined);
  }

  get calories(): string {
    return calorieRange(this.product);
  }

  sodiumWarning(): boolean {
    return this.product.isHighInSodium();
  }

  open(event: MouseEvent): void {
    if (event.ctrlKey || event.metaKey || event.shiftKey) return; // the browser opens a tab or window of its own
    // Comes after the check for modifier keys, so that those clicks keep the browser's own
    // behaviour and are neither reported nor added to the bag.
    event.preventDefault();
    // Only starts the adding or opening; the event below goes out without waiting for the outcome.
    this.productClick();
    this.fireGtm();
  }

  fireGtm(): void {
    this.eventStateActions.genericEvent(this.isCateringMenu ? this.cateringEvent() : this.clickEvent());
  }

  private clickEvent(): GenericTrackingEvent {
    const { product, location: store } = this;
    const menu = this.isGlobalMenu ? '/menu' : `/location/${store?.slug}/menu`;
    return new GenericTrackingEvent({
      event_name: 'menu_product_click',
      params: {
        item_name: product.name,
        category_name: product.category?.name,
        link_click: `${menu}/${product.category?.slug}/${product.slug}`,
        menu_location: this.isGlobalMenu ? 'Global Menu' : store?.name,
      },
    });
  }

  private cateringEvent(): GenericTrackingEvent {
    const { product, location: store } = this;
    const category = product.category;
    // The affiliation is split off because it belongs to the item, not to the event's parameters.
    // Without a basket both parts are empty.
    const { affiliation, ...basket } = this.isGlobalMenu ? NO_STORE : placeOf(this.appStateSelectors.snapshot.basket);
    // The later spread wins: with a basket at store 7 and a tile of store 9, store_id is "9",
    // while order_mode and basket_id stay the basket's. A false or null operand spreads to
    // nothing.
    const order = {
      ...basket,
      ...(!this.isGlobalMenu && store && { store_name: store.name, store_id: String(store.id) }),
    };
    const currency = this.storeCurrencyService.currencyCode;
    const item = cateringItem(product, category?.name, affiliation);
    if (this.crosssell) {
      const items = [{ ...item, item_list_name: 'You Might Also Like' }];
      const ecommerce = { currency, value: product.cost, items };
      const params = { ...order, add_method: 'cross-sell', ecommerce };
      return new GenericTrackingEvent({ event_name: 'catering_add_to_cart', params });
    }
    // Positions count from 1: the third product of its category gets 3. A product that isn't
    // found, or has no category, gets 0, because findIndex answers -1.
    const index = (category?.products ?? []).findIndex(({ id }) => id === product.id) + 1;
    const ecommerce = { currency, items: [{ ...item, index }] };
    const params = { ...order, item_list_name: `Menu - ${category?.name}`, ecommerce };
    return new GenericTrackingEvent({ event_name: 'catering_select_item', params });
  }
}
