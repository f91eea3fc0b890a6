import { HttpErrorResponse } from '@angular/common/http';
import { Injector, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { OloOrderingService } from '../../../../api/clients/olo-ordering-service';
import type { Basket } from '../../../models/basket/basket';
import type { BasketProduct } from '../../../models/basket/basket-product';
import type { DeliveryAddress } from '../../../models/places/delivery-address';
import { OrderOrigin } from '../../../models/enumerations';
import { FavoriteOrder } from '../../../models/orders/favorite-order';
import { linesKnown } from '../../../models/basket/lines-known';
import { Order } from '../../../models/orders/order';
import type { Restaurant } from '../../../models/stores/restaurant';
import { StartOrderEvent } from '../../../models/events/start-order-event';
import type { TimeWanted } from '../../../models/basket/time-wanted';
import { GlobalService } from '../../../services/global-service';
import { settingsStore } from '../../../settings/settings-store';
import { failureKind, failureMessage, failureStatus } from '../../../util/failures';
import { PATIENCE, inTime } from '../../../util/in-time';
import type { OffsetDate } from '../../../util/time/offset-date';
import { EventStateActions } from '../../event-state-actions';
import { BagKept } from './bag-kept';
import { toTimeWanted } from './basket-handoff';
import { addLines, copiedLine } from './basket-lines';
import { refusedNames } from './basket-renewal';
import { BasketTransfer } from './basket-transfer';
import { OperationGroup } from '../operation-group';
import type { StateAction } from '../state-action';
import type { Question } from '../view-operations';

/** The ordering service's words for a basket whose lines don't fit the new store or its mode. */
const UNFIT_LINES = /Please make a selection|currently unavailable/;

/** How the guest wants their bag at a store. */
export interface BagWish {
  mode?: string | null;
  address?: DeliveryAddress | null;
  time?: TimeWanted | OffsetDate | null;
  /** A scheduled bag that is moved is wanted as soon as possible. */
  asap?: boolean;
  /** Lines that the guest has agreed to go without, and needn't be told of again. */
  givenUp?: BasketProduct[];
  /** What a new bag begins with. */
  lines?: BasketProduct[];
}

/** What the bag is to give way to: a past or favourite order, a placed one that is reopened, or nothing. */
export type Successor = 'order' | 'modify' | 'nothing';

/**
 * The one place where a bag moves to another store or gives way to another bag. Unread lines count as food; the guest is
 * asked before food is given up; the old bag stays until the new one is whole; and what stayed behind is named at once.
 * When the guest says no, an operation fails with `BagKept`.
 */
export class BagReplacement extends OperationGroup {
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly injector = inject(Injector);
  private readonly transfers = new BasketTransfer(this.facade);

  /** The bag as it was when the guest agreed to another order in its place; a changed one is asked about anew. */
  private released?: Basket | null;
  /** Pages that open together ask for the same store, and get one move and one question. */
  private readonly moves = new Map<unknown, Promise<void>>();
  private notice: Promise<unknown> = Promise.resolve();

  /** Asks ahead, for pages that show no sign of work until the guest has agreed. */
  async mayGiveWay(successor: Successor): Promise<boolean> {
    const asksAlways = successor === 'modify' && settingsStore.alwaysNotifyOnModifyOrder;
    const bag = await this.readBag();
    const agreed = !(asksAlways || this.holdsFood(bag)) || (await this.facade.ask(this.questionFor(successor)));
    this.released = agreed ? bag : undefined;
    return agreed;
  }

  /** Moves the bag; where the store takes no moved bags, or refuses this one, a new one begins there. */
  move(store: Restaurant, wish: BagWish): Promise<void> {
    const running = this.moves.get(store.id);
    if (running && !wish.mode) return running;
    const move = this.moveOrBegin(store, wish).finally(() => this.moves.delete(store.id));
    this.moves.set(store.id, move);
    return move;
  }

  /** Begins a new bag. One that has lines of its own is another order; else the guest is asked once the store has agreed. */
  async begin(store: Restaurant | number | string, wish: BagWish): Promise<void> {
    if (wish.lines) await this.requireRelease('order');
    const basket = await this.madeAside(this.build(store, wish));
    const chosen = typeof store === 'object' ? store : basket.restaurant;
    const old = await this.readBag();
    if (!wish.lines && this.holdsFood(old) && !(await this.facade.ask(this.anewQuestion(old, chosen))))
      throw new BagKept();
    if (old && old.vendorid !== basket.vendorid) this.eventStateActions.setRWGToken(null); // the referral was for that store
    await this.install(basket, chosen);
    this.eventStateActions.startOrder(new StartOrderEvent({ order: basket, origin: OrderOrigin.NEW }));
  }

  async reorder(source: Order | FavoriteOrder, ignoreUnavailable: boolean): Promise<StateAction<Basket>> {
    await this.requireRelease('order');
    const begun = this.oloOrderingService.createBasketFromOrder(source, this.state.authentication, ignoreUnavailable);
    const whole = begun.then(async (basket) =>
      this.handedOverLike(source, await this.facade.removeHiddenProducts(basket)),
    );
    const action = await this.install(await this.madeAside(whole));
    const origin = source instanceof FavoriteOrder ? OrderOrigin.FAVORITE : OrderOrigin.REORDER;
    this.eventStateActions.startOrder(new StartOrderEvent({ order: this.state.basket, origin }));
    return action;
  }

  /**
   * Makes a placed order the bag. Gives the step that ends its trial: the order stays the bag, or the former one comes back,
   * which the server still holds.
   */
  async reopen(order: Order, onTrial: boolean): Promise<(isConfirmed: boolean) => void> {
    await this.requireRelease('modify');
    const whole = this.oloOrderingService.modifyOrder(order).then((basket) => this.handedOverLike(order, basket));
    const reopened = await this.reported(whole);
    reopened.reopenedOrder = order.id!;
    if (onTrial) reopened.standsInFor = this.state.basket ?? null;
    await this.install(reopened);
    return (isConfirmed) => {
      if (!this.changes.isCurrent(reopened)) return;
      const { basket } = this;
      const bag = isConfirmed ? basket : (basket.standsInFor ?? null); // a sign-out leaves none to the next guest
      basket.standsInFor = undefined;
      this.changes.put(bag);
      if (bag) void this.facade.followBasket(bag);
    };
  }

  /** Names what the last move or copy has left behind, if anything; `noticeRead` waits for the guest's "Okay". */
  tellLeftBehind(troubles: string[] = []): void {
    const { basket, selectedLocation, itemsnottransferred } = this.state;
    const store = basket?.restaurant ?? selectedLocation;
    if (!store || (!itemsnottransferred?.length && !troubles.length)) return;
    this.facade.clearErrors();
    this.facade.appendErrors(troubles);
    this.injector.get(GlobalService).handleNonTransferrableItems({ snapshot: this.state }, this.facade, store);
    const description: unknown = this.state.errors;
    this.facade.clearErrors();
    const answer = this.facade.ask({
      title: this.text('Common.Labels.heads_up'),
      subTitle: this.text('Common.Labels.the_following_updates_have_been_made'),
      description,
      button: this.text('Common.Labels.Okay'),
    });
    this.notice = Promise.all([this.notice, answer]); // the same notice raised again is answered at once
  }

  /** Not while a move of this page is under way: that one tells by itself. */
  tellMoved(): void {
    const store = this.state.basket?.restaurant;
    if (!this.moves.size && store) this.tellLeftBehind([this.movedNotice(store)]);
  }

  async noticeRead(): Promise<void> {
    await this.notice;
  }

  private async moveOrBegin(store: Restaurant, wish: BagWish): Promise<void> {
    const bag = await this.readBag();
    if (!bag || store.supportsbaskettransfers === false) return this.begin(store, wish);
    // An empty bag has only its mode to take along.
    if (wish.mode && bag.isEmpty()) return this.begin(store, wish);
    if (wish.address) await this.madeAside(this.build(store, wish)); // a bag on trial: a move can't be fully taken back
    try {
      await this.transfer(store, wish);
    } catch (failure) {
      const isRefusal = failureKind(failure) === 'refusal' && failureStatus(failure) !== 401; // that one is about the session
      // A guest who asked for a way of handing over is told why the store says no, unless their lines are the reason.
      if (!isRefusal || (wish.mode && !UNFIT_LINES.test(failureMessage(failure)))) throw failure;
      await this.begin(store, wish);
    }
  }

  private async transfer(store: Restaurant, wish: BagWish): Promise<void> {
    const troubles: string[] = [];
    const from = this.state.basket?.vendorid;
    try {
      await this.reported(this.changes.inTurn(() => this.transfers.transfer(store, wish)));
      if (wish.asap) await this.facade.setAsap().catch((failure) => troubles.push(failureMessage(failure)));
    } catch (failure) {
      if (this.state.basket?.vendorid !== from) troubles.push(this.movedNotice(store)); // it could not be taken back
      throw failure;
    } finally {
      this.tellLeftBehind(troubles);
    }
  }

  private movedNotice({ name: store, streetaddress: street }: Restaurant): string {
    return this.text('Order.bag_moved', { store, street });
  }

  /** A new bag with all that is wanted; the state stays as it is. */
  private async build(store: Restaurant | number | string, { time, mode, address, lines }: BagWish): Promise<Basket> {
    let basket = await this.oloOrderingService.createBasket(store, this.state.authentication);
    if (time) basket = await this.oloOrderingService.timeWanted(basket, toTimeWanted(time, false));
    if (mode && (address || mode !== basket.deliverymode)) basket = await this.transfers.setMode(basket, mode, address);
    if (!lines) return basket;
    basket = await addLines(this.oloOrderingService, basket, lines.map(copiedLine));
    if (basket.isEmpty() && basket.errors?.length) throw basket.errors[0];
    basket.itemsnottransferred = refusedNames(basket.errors, lines);
    return basket;
  }

  private async handedOverLike(source: Order | FavoriteOrder, basket: Basket): Promise<Basket> {
    const toCar = source instanceof Order && source.isCurbside() && basket.restaurant?.supportscurbside;
    return toCar && !basket.isCurbside() ? this.facade._setDeliveryMode('curbside', basket) : basket;
  }

  private install(basket: Basket, store?: Restaurant | null): Promise<StateAction<Basket>> {
    return this.changes.inTurn(async () => {
      this.released = undefined;
      const action = this.changes.put(basket, basket.itemsnottransferred.length > 0);
      await this.facade.followBasket(basket, store);
      this.tellLeftBehind();
      return action;
    });
  }

  private async requireRelease(successor: Successor): Promise<void> {
    const bag = await this.readBag();
    if (!this.holdsFood(bag) || covers(this.released, bag)) return;
    if (!(await this.mayGiveWay(successor))) throw new BagKept();
  }

  /** The bag once the changes under way are made; its lines stay unknown when the server is out of reach. */
  private readBag(): Promise<Basket | null> {
    return this.changes.inTurn(async (bag) => {
      if (bag && !linesKnown(bag)) await this.facade.getBasket(true);
      return this.state.basket ?? null;
    });
  }

  private holdsFood(bag: Basket | null): bag is Basket {
    return !!bag && !bag.isEmpty() && !this.changes.isOrdered(bag);
  }

  private questionFor(successor: Successor): Question {
    if (successor === 'modify') {
      const text = (name: string) => this.text(`Alert_Action.modify_order.${name}`);
      const buttons = { button: text('buttonLabel'), closeButton: text('closeButton') };
      return {
        name: 'modify',
        title: text('title'),
        subTitle: text('subtitle'),
        description: text('description'),
        ...buttons,
      };
    }
    if (successor === 'order') {
      return {
        title: this.text('Alert_Action.order_in_progress.title'),
        description: this.text('Alert_Action.order_in_progress.description'),
        button: this.text('Common.Labels.yes_do_it'),
        closeButton: this.text('Common.Labels.Nevermind'),
      };
    }
    return {
      title: this.text('Error.something_wrong'),
      description: this.text('Error.something_wrong_transferring_basket'),
      button: this.text('Alert_Action.new_bag.empty'),
      closeButton: this.text('Alert_Action.new_bag.keep'),
    };
  }

  private anewQuestion(old: Basket, store: Restaurant | null | undefined): Question {
    const values = { store: store?.name, lines: old.products.map(({ name }) => name).join(', ') };
    return {
      title: this.text('Alert_Action.new_bag.title'),
      description: this.text(`Alert_Action.new_bag.${values.lines ? 'description' : 'description_unread'}`, values),
      button: this.text('Alert_Action.new_bag.begin'),
      closeButton: this.text('Alert_Action.new_bag.keep'),
    };
  }

  /** Pages wait for the new bag. Given up, it does no harm: the guest still has the old one, and can ask again. */
  private madeAside(work: Promise<Basket>): Promise<Basket> {
    return this.reported(inTime(work, PATIENCE, new HttpErrorResponse({ status: 0 })));
  }

  private async reported<T>(work: Promise<T>): Promise<T> {
    try {
      return await work;
    } catch (failure) {
      throw this.report(failure);
    }
  }

  private text(key: string, values?: Record<string, unknown>): string {
    return this.injector.get(TranslateService).instant(key, values);
  }
}

/** A guest who has given up a bag unread has given up whatever it turns out to hold. */
function covers(released: Basket | null | undefined, bag: Basket): boolean {
  const lines = ({ products }: Basket) => products.map(({ id, quantity }) => `${quantity} of ${id}`).join();
  return !!released && released.id === bag.id && (!linesKnown(released) || lines(released) === lines(bag));
}
