import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { Platform } from '@ionic/angular/platform';
import { TranslateService } from '@ngx-translate/core';
import { filter, firstValueFrom } from 'rxjs';
import type { Basket } from '../../models/basket/basket';
import type { BasketProduct } from '../../models/basket/basket-product';
import { FavoriteOrder } from '../../models/orders/favorite-order';
import type { Menu } from '../../models/menu/menu';
import { findProductByProperty } from '../../models/menu/menu-search';
import { Order } from '../../models/orders/order';
import { STATUS_CANCELED, STATUS_READY } from '../../models/orders/order-status';
import type { Restaurant } from '../../models/stores/restaurant';
import { clockNow, clockOffset } from '../../models/stores/store-clock';
import { GlobalService } from '../../services/global-service';
import { ProductService } from '../../services/product-service';
import { settingsStore } from '../../settings/settings-store';
import { AppStateActions } from '../../state/actions/app-state-actions';
import { BagKept } from '../../state/actions/basket/bag-kept';
import { copiedLine } from '../../state/actions/basket/basket-lines';
import type { StateAction } from '../../state/actions/state-action';
import { AppStateSelectors } from '../../state/app-state-selectors';
import { failureMessage, failureNumber } from '../../util/failures';
import { PATIENCE, inTime } from '../../util/in-time';
import { LoggerService } from '../../util/logger-service';
import type { OffsetDate } from '../../util/time/offset-date';
import { CustomUtilService } from '../custom-util-service';
import { NoticeService } from '../notice-service';
import { favoriteNamed, matchingFavorite } from '../../models/orders/favorite-match';
import {
  canTellArrival,
  fullAddress,
  handoffInstructions,
  isHiddenInOrder,
  minutesLeft,
  readyTimeOf,
  reorderRejection,
  roundedUp,
} from './order-rules';

const BAG = '/order/my-bag';
const SORRY = "We're Sorry";

/** By handoff mode. Pages about a table name it themselves. */
const HANDOFF_TEXTS: Record<string, string> = {
  pickup: 'pickup',
  curbside: 'curbside',
  drivethru: 'drive_thru',
  dispatch: 'delivery',
  delivery: 'delivery',
  dinein: 'delivery',
};

/** Refusals for want of some products: the guest may go on without them. */
const PARTLY_UNAVAILABLE = [250, 224, 211, 212];

/** A past or favourite order that is to become the bag at a store. */
export interface OrderTransfer {
  order: Order | FavoriteOrder;
  location: Restaurant;
  selectedMenu?: Menu | null;
  /** The order is a favourite; `products` are its lines. */
  favoriteTab: boolean;
  products: BasketProduct[];
  success?: string;
}

interface PopoverHolder {
  popover: { isOpen(): boolean; open(content: unknown): void; close(): void };
}

/** What a guest can do with a placed or saved order, and what the order screens say about it. */
@Injectable({ providedIn: 'root' })
export class OrderService {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly customUtilService = inject(CustomUtilService);
  private readonly globalService = inject(GlobalService);
  private readonly modalController = inject(ModalController);
  private readonly noticeService = inject(NoticeService);
  private readonly platform = inject(Platform);
  private readonly productService = inject(ProductService);
  private readonly router = inject(Router);
  private readonly translateService = inject(TranslateService);
  private readonly loggerService = inject(LoggerService).for('OrderService');

  /** What the last transfer left behind, by name, until it is out of the bag too. */
  itemsnottransferred: string[] = [];
  /** What the last transfer took along. */
  orderProducts: BasketProduct[] = [];
  /** The bag as the last transfer found it. */
  basket: Basket | null = null;

  private readonly underWay = new Map<string, Promise<unknown>>();

  // --- Order again ---

  /**
   * Makes a past or favourite order the bag and shows it. Fails with a `ReorderRejection` when some of it can't be had, unless
   * `force` leaves that out.
   */
  createBasketFromOrder(source: Order | FavoriteOrder, force = false): Promise<StateAction<Basket>> {
    return this.once('reorder', async () => {
      const unavailable = force ? [] : unavailableLines(source);
      if (unavailable.length) throw reorderRejection(unavailable);
      const action = await this.appStateActions.createBasketFromOrder(source, force);
      void this.deliverLike(source);
      await this.router.navigateByUrl(BAG);
      return action;
    });
  }

  /** Tells why a reorder failed; where only some products are missing, the guest may go on without them. */
  async processCreateBasketError(failure: unknown, source: Order | FavoriteOrder): Promise<void> {
    if (!PARTLY_UNAVAILABLE.includes(failureNumber(failure) ?? 0)) return this.tellReorderFailed(failure);
    const message = failureMessage(failure);
    const agreed = await this.appStateActions.ask({
      title: SORRY,
      description: message.includes('proceed') ? message : `${message} Would you like to proceed?`,
      button: this.text('Common.Labels.Yes'),
      closeButton: this.text('Common.Labels.No'),
    });
    if (!agreed) return;
    // Asking the same question again would lead nowhere, but a guest who said yes must not be left waiting.
    await this.createBasketFromOrder(source, true).catch((again) => this.tellReorderFailed(again));
  }

  tellReorderFailed(failure: unknown): void {
    if (failure instanceof BagKept) return;
    this.appStateActions.openAlertModalWith(SORRY, failureMessage(failure), this.text('Common.Labels.Ok'));
  }

  /** Whether an order may take the place of the bag: an empty one gives way, a filled one only when the guest agrees. */
  alertUserHasBasket(): Promise<boolean> {
    return this.appStateActions.mayReplaceBasket();
  }

  /** Puts products into the bag, or into a new one at the given store, and tells what could not be had. Never fails. */
  createBasketFromProductList(products: BasketProduct[], store?: Restaurant | null): Promise<void> {
    return this.once('products', async () => {
      try {
        await this.appStateActions.addToBasket(products.map(asNewLine), store);
      } catch (failure) {
        if (failure instanceof BagKept) return;
        const message = Array.isArray(failure)
          ? failure.map((refusal) => failureMessage(refusal)).join(' ')
          : failureMessage(failure);
        this.noticeService.error(message);
        return;
      }
      const lines = this.state.basket?.products ?? [];
      const selectedLocation = this.state.selectedLocation?.name;
      if (!lines.length) {
        this.appStateActions.openAlertModalWith(
          this.text('Error.order_not_recreated.title'),
          this.text('Error.order_not_recreated.description', { selectedLocation }),
          this.text('Error.order_not_recreated.buttonLabel'),
        );
        return;
      }
      await this.router.navigateByUrl(BAG);
      const missing = products.filter((product) => !lines.some((line) => menuId(line) === menuId(product)));
      this.tellLeftBehind(selectedLocation, missing.map(nameOf));
    });
  }

  /** Makes a past or favourite order the bag, without what the store's menu no longer has. */
  getNonTransferableItems(request: OrderTransfer): Promise<void> {
    return this.once('transfer', async () => {
      const { order, location, selectedMenu, favoriteTab, products } = request;
      this.itemsnottransferred = [];
      this.orderProducts = [];
      if (selectedMenu?.categories?.length && location.id === order.vendorid) {
        for (const line of order.products ?? []) {
          if (findProductByProperty('name', line.name, selectedMenu)) this.orderProducts.push(line);
          else this.itemsnottransferred.push(nameOf(line));
        }
      }
      const leftBehind = this.itemsnottransferred;
      if (favoriteTab) await this.appStateActions.addToBasket(products.map(asNewLine));
      else await this.appStateActions.createBasketFromOrder(order);

      this.basket = this.state.basket ?? null;
      for (const name of leftBehind) {
        const line = this.state.basket?.products.find((other) => other.name === name);
        if (line) await this.appStateActions.deleteFromBasket(line);
      }
      this.itemsnottransferred = [];
      await this.router.navigateByUrl(BAG);
      (favoriteTab ? request : order).success = this.text('Order.basket_updated_message');
      this.tellLeftBehind(location.storename, leftBehind);
    });
  }

  /** After a reorder: whether the new bag is one to deliver; then the guest is led to it. Never fails. */
  async deliverLike(source: Order | FavoriteOrder): Promise<boolean> {
    if (!(source instanceof Order && source.isDelivery() && this.state.basket?.products.length)) return false;
    await this.setDelivery(source).catch(() => null); // the guest has been told, and the bag is theirs to correct
    return true;
  }

  /** Has the bag delivered where the order went. A failure is shown, and the guest is led to the bag all the same. */
  async setDelivery(order: Order): Promise<void> {
    const { basket, selectedLocation } = this.state;
    try {
      await this.globalService.beginOrderAt(
        this.router,
        this.appStateActions,
        this.appStateSelectors,
        this.productService,
        selectedLocation!,
        order.deliveryaddress,
        basket,
      );
    } catch (failure) {
      const question = { title: "Sorry, something's wrong", description: failureMessage(failure), button: 'Okay' };
      void this.appStateActions.ask(question).then(() => this.router.navigateByUrl(BAG));
      throw failure;
    }
    await this.router.navigateByUrl(BAG);
  }

  // --- Placed orders ---

  /** Asks, then cancels the order; true only when the restaurant won't make it. A refusal is shown. */
  cancelOrder(order: Order): Promise<boolean> {
    return this.once(`cancel ${order.id}`, async () => {
      const modal = await this.modalController.getTop();
      const agreed = await this.appStateActions.ask({
        title: this.text('Alert_Action.cancel_order.title'),
        subTitle: this.text('Alert_Action.cancel_order.subtitle'),
        description: this.text('Alert_Action.cancel_order.description'),
        button: this.text('Alert_Action.cancel_order.keep'),
        closeButton: this.text('Alert_Action.cancel_order.discard'),
      });
      if (!agreed) return false;
      try {
        if (!(await this.appStateActions.cancelRecentOrder(order))) return false;
      } catch (failure) {
        this.noticeService.error(failureMessage(failure)); // else the guest takes an order for cancelled that is being cooked
        return false;
      }
      await closeModal(modal);
      return true;
    });
  }

  /** Makes a placed order the bag again, after asking when the guest would lose one; true when it is. */
  modifyOrder(order: Order): Promise<boolean> {
    return this.once(`modify ${order.id}`, async () => {
      const isOpen = await this.customUtilService.modifyOrder(order);
      if (isOpen) await this.restoreExtras(order);
      return isOpen;
    });
  }

  /** A reopened order comes without its promo code, rewards and typed tip: applies them again, and names what it can't. */
  async restoreExtras(order: Order): Promise<void> {
    const { basket, lastSessionOrder: last, tipIndex } = this.state;
    if (basket?.reopenedOrder !== order.id) return;
    const { coupon, appliedrewards, tip } = (last?.orderResponse?.id === order.id && last.basket) || order;
    const code = coupon?.couponcode;
    // The order holds its rewards until it is replaced.
    const missing = basket.appliedrewards?.length ? [] : (appliedrewards ?? []).map(({ label }) => label);
    const orName = (change: Promise<void>, name: string) =>
      inTime(change, PATIENCE, null).catch(() => missing.push(name)); // the guest waits for the bag
    if (code && !basket.coupon) await orName(this.appStateActions.applyCoupon(code), code);
    if (tip && tipIndex == null && basket.allowstip)
      await orName(this.appStateActions.applyTip(null, tip, false), this.text('Common.Labels.Tip'));
    if (!missing.length) return;
    await this.appStateActions.tellLeftBehind([this.text('Order.reopened_order_lacks', { names: missing.join(', ') })]);
    await this.appStateActions.leftBehindRead(); // the lists of orders close every dialog when the guest is led on
  }

  // --- Favourite orders ---

  /**
   * The heart of an order: forgets the favourite that it is, or has `save` make it one. Gives the favourite's name afterwards,
   * empty when it is none, or null when the guest declines.
   */
  async toggleFavorite(
    order: Order,
    { isFavorite, favoriteName }: { isFavorite: boolean; favoriteName: string },
    save = () => this.favoriteThisOrder(order),
  ): Promise<string | null> {
    if (!isFavorite) return (await save()) || null;
    return (await this.deleteFavoriteOrder(favoriteName, order)) ? '' : null;
  }

  /** Asks for a name and saves the order under it; false when the guest declines. */
  async favoriteThisOrder(order: Order): Promise<string | false> {
    const agreed = await this.appStateActions.ask({
      title: this.text('Alert_Action.open_fav_alert.title'),
      button: this.text('Alert_Action.open_fav_alert.buttonLabel'),
      hasFormField: true,
    });
    return agreed && this.addToFavorite(order);
  }

  /** Saves the order under the name that the alert has put into the state. */
  addToFavorite(order: Order): Promise<string> {
    return this.once(`favorite ${order.id}`, async () => {
      const name = await firstValueFrom(this.appStateSelectors.favoriteName.pipe(filter((text) => !!text)));
      try {
        await this.appStateActions.addFavoriteOrder(order, name!);
        return name!;
      } catch (failure) {
        this.appStateActions.openAlertModalWith(
          this.text('Error.error_setting_fav'),
          failureMessage(failure),
          this.text('Common.Labels.Ok'),
        );
        throw failure;
      }
    });
  }

  /** Asks, then deletes the favourite of this name; true when it is gone. `source` tells those of the same name apart. */
  async deleteFavoriteOrder(name: string, source?: Order | FavoriteOrder | null): Promise<boolean> {
    const favorite = favoriteNamed(name, this.state.favoriteOrders, source);
    if (!favorite) return false;
    const agreed = await this.appStateActions.ask({
      title: this.text('Alert_Action.delete_fav_alert.title'),
      description: this.text('Alert_Action.delete_fav_alert.description'),
      button: this.text('Common.Labels.Remove'),
      closeButton: this.text('Common.Labels.changed_my_mind'),
    });
    if (agreed) await this.appStateActions.deleteFavoriteOrder(favorite);
    return agreed;
  }

  /** The name of the favourite that the order repeats, if any. */
  async findAssociatedFav(order: Order, favorites?: FavoriteOrder[] | null): Promise<string | null> {
    if (!settingsStore.searchForAssociatedFavorite) return null;
    return matchingFavorite(order, favorites ?? this.state.favoriteOrders ?? [])?.name ?? null;
  }

  // --- What order screens say ---

  /** The day an order is ready, or the time of day, to which the order's own ready time is then rounded up. */
  getDateForOrder(order: Order, timeOnly: boolean, store?: Restaurant | null): string {
    const place = store ?? this.state.selectedLocation;
    const ready = readyTimeOf(order, place);
    if (!ready) return '';
    if (timeOnly) {
      order.readytime = roundedUp(ready);
      return order.readytime.format('hh:mma');
    }
    const today = clockNow(clockOffset(place));
    if (today.isSameDay(ready)) return this.text('Common.Labels.Today');
    if (today.add(1, 'day').isSameDay(ready)) return this.text('Common.Labels.Tomorrow');
    return ready.withOffset(today.offset).format('dddd, MMMM Do YYYY');
  }

  /** When the order is ready, or what became of it; with the prefix mostly as a pair of label and value. */
  timeTilReady(order: Order, withPrefix: boolean): string | [label: string, value: string] {
    if (order.status === STATUS_CANCELED) return 'Canceled';
    if (order.status === STATUS_READY) return order.isDispatch() ? 'Delivered' : 'Picked Up';
    const label = this.globalService.getWaitTimeLabel(this.state.selectedLocation, order, true);
    if (!settingsStore.showTimeReadyRange || !settingsStore.countDownReadyTime) return withPrefix ? label : label[1];
    if (order.timemode !== 'asap') {
      return withPrefix ? `scheduled for ${order.isPickup() ? 'pickup' : 'delivery'} ${label[1]}` : label[1];
    }
    const left = minutesLeft(this.getNow(order), this.getReady(order));
    if (left) return `${left.from} - ${left.to} minutes`;
    order.status = 'Completed';
    return order.isPickup() ? 'Ready Now' : 'Complete';
  }

  /** Now on the clock that the order's ready time is told by. */
  getNow(order: Order): OffsetDate {
    return clockNow(this.getReady(order).offset);
  }

  getReady(order: Order): OffsetDate {
    return readyTimeOf(order, this.state.selectedLocation) ?? order.getCurrentTime();
  }

  getHandoffType(order: Order): string {
    const text = HANDOFF_TEXTS[order.deliverymode ?? ''];
    return text ? this.text(`Order.handoff_options.${text}`) : '';
  }

  findHandoffInstructions(order: Order | null | undefined): string | undefined {
    return order ? handoffInstructions(order) : undefined;
  }

  canDisplayArrivalNotificationButton(order: Order, store: Restaurant): boolean {
    const onPhone = !!settingsStore.isMobileApp || this.platform.is('mobileweb');
    return canTellArrival(order, store, onPhone, Date.now());
  }

  getFullAddress(store: Restaurant, basket: Basket): string {
    return fullAddress(store, basket);
  }

  hiddenProduct(line: BasketProduct, store: Restaurant): boolean {
    return isHiddenInOrder(line, store);
  }

  // --- For pages ---

  togglePopover(holder: PopoverHolder | null | undefined, content: unknown): void {
    if (!holder || !content) return;
    if (holder.popover.isOpen()) holder.popover.close();
    else holder.popover.open(content);
  }

  async fetchSelectedMenu(store: Restaurant | null | undefined): Promise<void> {
    if (store) await this.appStateActions.getMenu(store);
  }

  /** Reads the signed-in guest's favourite and recent orders. Never fails. */
  async doRefresh(): Promise<void> {
    if (!this.state.authentication) return;
    const report = (failure: unknown) => this.loggerService.error('err: ', failure);
    await this.appStateActions.getFavoriteOrders().catch(report);
    await this.appStateActions.getRecentOrders().catch(report);
  }

  private get state() {
    return this.appStateSelectors.snapshot;
  }

  private text(key: string, values?: Record<string, unknown>): string {
    return this.translateService.instant(key, values);
  }

  /** A second press while the first is under way gets the first one's outcome: nothing is ordered or cancelled twice. */
  private once<T>(name: string, work: () => Promise<T>): Promise<T> {
    const running = this.underWay.get(name) as Promise<T> | undefined;
    if (running) return running;
    const started = work().finally(() => this.underWay.delete(name));
    this.underWay.set(name, started);
    return started;
  }

  /** The notice also stands in the state's `errors` until the alert is up, for pages that show those. */
  private tellLeftBehind(store: string | null | undefined, names: string[]): void {
    if (!names.length) return;
    const notice = this.text('Error.item_not_added_current_availability', { selectedLocation: store });
    const message = `${notice}${names.join(', ')}`;
    this.appStateActions.appendError(message);
    setTimeout(() => {
      this.noticeService.error(message);
      this.appStateActions.clearErrors();
    });
  }
}

function unavailableLines(source: Order | FavoriteOrder): BasketProduct[] {
  if (source instanceof FavoriteOrder) return source.products.filter((line) => line.disabled);
  return source.unavailableproducts ?? [];
}

function menuId(line: BasketProduct): number | null {
  return line.productId ?? line.productid;
}

/** Lines of an order carry what only its own basket understands. */
function asNewLine(line: BasketProduct) {
  return { ...copiedLine(line), productid: menuId(line) };
}

function nameOf(line: BasketProduct): string {
  return line.name ?? '';
}

async function closeModal(modal: HTMLIonModalElement | undefined): Promise<void> {
  await modal?.dismiss().catch(() => false); // the guest may have closed it
}
