import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Basket } from '../models/basket/basket';
import type { BasketProduct } from '../models/basket/basket-product';
import { CategoryRedirect } from '../models/menu/category-redirect';
import type { DeliveryAddress } from '../models/places/delivery-address';
import type { Menu } from '../models/menu/menu';
import type { Order } from '../models/orders/order';
import { pickupModeAt } from '../models/basket/pickup-modes';
import { ProductRedirect } from '../models/menu/product-redirect';
import type { Restaurant } from '../models/stores/restaurant';
import type { AppStateActions } from '../state/actions/app-state-actions';
import type { AppStateSelectors } from '../state/app-state-selectors';
import { LoggerService } from '../util/logger-service';
import type { OffsetDate } from '../util/time/offset-date';
import { readyTimeLabel } from '../util/time/ready-times';
import type { ProductService } from './product-service';

/** The state right now. */
type StateSnapshot = Pick<AppStateSelectors, 'snapshot'>;

@Injectable({ providedIn: 'root' })
export class GlobalService {
  /** For developers: the app then takes it to be six in the morning. */
  debug = false;
  private readonly debugTime = new Date(new Date().setHours(6, 0, 0, 0));

  private readonly translateService = inject(TranslateService);
  private readonly loggerService = new LoggerService('GlobalService');

  getNow(): Date {
    if (!this.debug) return new Date();
    this.loggerService.log('GlobalService: In debug mode. Now time: ', this.debugTime);
    return new Date(this.debugTime);
  }

  getEarliestReadyMoment(record: Basket | Order): OffsetDate | null | undefined {
    return record instanceof Basket ? record.earliestreadytime : record.readytime;
  }

  /** When a basket or order is ready, as one text or as the pair of kind and time. */
  getWaitTimeLabel(
    store: Restaurant | null | undefined,
    record: Basket | Order,
    split: true,
  ): [mode: string, time: string];
  getWaitTimeLabel(store: Restaurant | null | undefined, record: Basket | Order, split?: false): string;
  getWaitTimeLabel(
    _store: Restaurant | null | undefined,
    record: Basket | Order,
    split = false,
  ): string | [string, string] {
    const label = readyTimeLabel(record, split);
    return split ? label : `${label[0]} (${label[1]}.)`;
  }

  /** Moves the names of products that a move has left behind into the collected errors. */
  handleNonTransferrableItems(state: StateSnapshot, facade: AppStateActions, store: Restaurant): void {
    const names = state.snapshot.itemsnottransferred;
    if (!names?.length) return;
    const notice = this.translateService.instant('Error.item_not_added_current_availability', {
      selectedLocation: store.storename,
    });
    facade.appendError(`${notice}${names.join(', ')}`);
    facade.clearNonTransferable();
  }

  getDefaultCarouselConfig(dots = true, autoplay?: unknown): Record<string, unknown> {
    return {
      dots,
      arrows: false,
      autoplay: autoplay || true,
      autoplaySpeed: 10_000,
      mobileFirst: true,
      infinite: false,
      responsive: [
        { breakpoint: 320 },
        { breakpoint: 850, settings: { slidesToShow: 2, arrows: true } },
        { breakpoint: 1366, settings: { slidesToShow: 3, arrows: true } },
      ],
    };
  }

  /**
   * Gets the guest ready to order at a store: keeps their basket there with a mode that the store offers, moves it from
   * another store without the lines `givenUp`, or begins a new one. The slug of a product or category leads the store's menu
   * page there. Resolves when the guest has read what stayed behind; fails as the facade does, which has recorded the failure.
   */
  async beginOrderAt(
    _router: unknown,
    facade: AppStateActions,
    state: StateSnapshot,
    productService: ProductService,
    store: Restaurant,
    address?: DeliveryAddress | null,
    basket?: Basket | null,
    slug?: string | null,
    mode?: string | null,
    givenUp?: BasketProduct[],
  ): Promise<void> {
    facade.clearErrors();
    const wanted = address ? store.getDeliveryMode() : mode;
    if (basket && basket.vendorid === store.id) {
      await this.changeMode(facade, store, basket, address, mode);
    } else if (basket && !basket.isEmpty() && store.supportsbaskettransfers !== false) {
      const asap = !basket.inASAPMode() && store.isOpenForBusiness();
      await facade.transferBasket(store, wanted ?? pickupAt(store, basket), address, { asap, givenUp });
      await facade.leftBehindRead();
    } else {
      await facade.createBasket(store, null, wanted, address);
    }
    this.setRedirect(facade, productService, slug, state.snapshot.selectedMenu);
  }

  private async changeMode(
    facade: AppStateActions,
    store: Restaurant,
    basket: Basket,
    address: DeliveryAddress | null | undefined,
    wanted: string | null | undefined,
  ): Promise<void> {
    if (address) {
      await (store.candeliver ? facade.makeDelivery(address) : facade.makeDispatch(address));
      return;
    }
    const mode = pickupModeAt(store, { current: basket.deliverymode, wanted });
    if (mode === 'pickup') await facade.makePickup();
    else if (mode === 'curbside') await facade.makeCurbside();
    else await facade.setDeliveryMode(mode);
  }

  /** Has the menu page go on to the product or category that the guest came for, if the menu has it. */
  setRedirect(
    facade: AppStateActions,
    productService: ProductService,
    slug: string | null | undefined,
    menu: Menu | null | undefined,
  ): void {
    const place = slug && menu && productService.findBySlug(slug, menu);
    if (!place) return;
    const { category: category_slug, product: product_slug } = place;
    if (product_slug) facade.setProductRedirect(new ProductRedirect({ category_slug, product_slug }));
    else facade.setCategoryRedirect(new CategoryRedirect({ category_slug }));
  }
}

/** How a basket that moves to the store is picked up there: as before, where that can be. */
function pickupAt(store: Restaurant, { deliverymode: current }: Basket): string {
  return pickupModeAt(store, { current, wanted: current });
}
