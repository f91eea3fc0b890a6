import { HttpErrorResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { Basket } from '../../../models/basket/basket';
import type { BasketProduct } from '../../../models/basket/basket-product';
import { failureKind } from '../../../util/failures';
import { PATIENCE, inTime } from '../../../util/in-time';
import { AppStateSelectors } from '../../app-state-selectors';
import { StateDispatcher } from '../../state-dispatcher';
import type { AppStateActions } from '../app-state-actions';
import { OrderInDoubt } from './order-in-doubt';
import type { StateAction } from '../state-action';

export interface BasketChange {
  /** Gets the bag as it is when the change has its turn; gives the server's answer, or that bag when there is nothing to do. */
  send(basket: Basket): Promise<Basket> | Basket;
  /** Whether the bag as it was read shows the change, although its answer never came. */
  arrived?(now: Basket, before: Basket): boolean;
  /** Takes out what has arrived more than once. */
  tidy?(now: Basket, before: Basket): Promise<Basket>;
  /** Puts back what had to give way to a change that then failed. */
  undo?(now: Basket, before: Basket): Promise<void>;
}

/**
 * The one way into the state's bag. Every answer is the whole bag, so changes go out one after the other; an answer about a
 * bag that is no longer the guest's changes nothing; and after a failure the bag is read, since the change may have been made.
 *
 * Work that has its turn may read the bag, follow its store and call the ordering client. It must not wait for an operation
 * of the facade that changes the bag, which would wait for it in turn.
 */
export class BasketChanges {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly stateDispatcher = inject(StateDispatcher);

  private last: Promise<unknown> = Promise.resolve();
  /** The bag as shown, and as it was before a change of which neither an answer nor the read afterwards has told. */
  private doubt?: { shown: Basket; before: Basket };
  private orderedId?: string;
  /** The bags whose payment this page has sent, until that has been answered and its outcome looked for. */
  readonly payingIds: Basket['id'][] = [];
  /** Until these looks for an order end, their bag counts as ordered though it may be open. They must not wait for a turn. */
  looks?: Promise<unknown>;
  /** From the ids of lines to those of their copies. */
  private readonly copiedLines = new Map<BasketProduct['id'], BasketProduct['id']>();

  constructor(private readonly facade: AppStateActions) {}

  private get current(): Basket | null {
    return this.appStateSelectors.snapshot.basket ?? null;
  }

  private get isFormerGuests(): boolean {
    return !!this.current?.id && this.current.id === this.appStateSelectors.snapshot.formerGuestsBasket;
  }

  /**
   * Runs work when all that was asked for before is done, with the bag of that moment. For what takes several requests, such
   * as a move or a copy: build the new bag aside, and `show` it once it is whole. A bag that is still a former guest's is
   * copied first, and without that copy nothing is done.
   */
  inTurn<T>(work: (basket: Basket | null) => Promise<T>): Promise<T> {
    const turn = this.last;
    const done = turn.then(async () => {
      if (this.isFormerGuests)
        await inTime(this.facade._takeOverBasket(), PATIENCE, new HttpErrorResponse({ status: 0 }));
      return work(this.current);
    });
    this.last = turn.then(() => settledOrOverdue(done));
    return done;
  }

  /** Makes one change in its turn. Rejects with the failure as it came, unless the change turns out to have arrived. */
  change(change: BasketChange): Promise<StateAction<Basket>> {
    return this.inTurn(async (bag) => {
      if (!bag) throw new Error('There is no open basket');
      const before = this.isInDoubt(bag) ? this.doubt!.before : bag;
      // The guest tries again what seemed to fail: it must not be done twice.
      const read = before !== bag && change.arrived ? await this.facade.getBasket(true) : undefined;
      if (read && change.arrived?.(read.payload!, before)) return this.tidied(read, change, before);
      return this.send(change, read?.payload ?? before);
    });
  }

  /** Whether its last change may have been made. The next one reads the bag first, and tells by its lines from before. */
  isInDoubt(basket: Basket): boolean {
    return basket === this.doubt?.shown;
  }

  /** After a change that may have been made: whoever lists or copies the lines has to read them first. */
  leaveInDoubt(before: Basket): void {
    const shown = new Basket({ ...before, linesUnread: true });
    if (this.show(shown, before)) this.doubt = { shown, before };
  }

  /** Places the order of the bag in its turn; from then on the bag counts as ordered, unless `place` fails. */
  async order<T>(place: (basket: Basket) => Promise<T>): Promise<T> {
    const { isFormerGuests } = this;
    try {
      return await this.inTurn(async (basket) => {
        if (!basket) throw new Error('There is no open basket');
        if (isFormerGuests) throw new Error('The payment was prepared for the bag of a guest who has left');
        return this.asOrdered(basket, () => place(basket));
      });
    } catch (failure) {
      // It may have come too late to change its order: the guest hears of that before they can press again.
      if (!(failure instanceof OrderInDoubt)) await settledOrOverdue(this.facade.detachBasket());
      throw failure;
    }
  }

  /** Counts a bag as ordered while `work` finds out, and ever after unless it fails or gives nothing. */
  async asOrdered<T>(basket: Basket, work: () => Promise<T>): Promise<T> {
    this.orderedId = basket.id;
    let order: T | undefined;
    try {
      return (order = await work());
    } finally {
      if (!order) this.orderedId = undefined;
    }
  }

  /** Whether this page is placing the bag's order or has placed it. Such a bag is never copied or moved. */
  isOrdered(basket: Basket): boolean {
    return !!basket.id && basket.id === this.orderedId;
  }

  /** A change that was asked for before a copy was made still names the lines of the original. */
  noteCopy(original: Basket, copy: Basket): void {
    const copies = [...copy.products];
    for (const { id, productId } of original.products) {
      const place = copies.findIndex((line) => line.productId === productId);
      if (place >= 0) this.copiedLines.set(id, copies.splice(place, 1)[0].id);
    }
  }

  /** The id by which this bag knows a line. */
  lineId({ id }: BasketProduct, basket: Basket): BasketProduct['id'] {
    return basket.products.some((line) => line.id === id) ? id : (this.copiedLines.get(id) ?? id);
  }

  isCurrent(basket: Basket | null): boolean {
    return this.current?.id === basket?.id;
  }

  /**
   * Shows a bag in place of `old`, by default its own earlier form; does nothing and gives nothing when `old` is no longer the
   * guest's. `moved` also notes what it has left behind.
   */
  show(basket: Basket, old: Basket | null = basket, moved = false): StateAction<Basket> | undefined {
    return this.isCurrent(old) ? this.put(basket, moved) : undefined;
  }

  /** Makes a bag the guest's, or none, whatever they had. */
  put<T extends Basket | null>(basket: T, moved = false): StateAction<T> {
    const former = basket && this.isCurrent(basket) ? this.current : null;
    if (basket && former) {
      basket.reopenedOrder ??= former.reopenedOrder; // no answer tells it
      basket.standsInFor ??= former.standsInFor;
    }
    const type = moved ? 'BASKET_TRANSFER' : 'SET_BASKET';
    this.stateDispatcher.dispatch(type, basket);
    if (basket && former && !moved && basket.vendorid !== former.vendorid) this.followElsewhere(basket);
    return { type, payload: basket };
  }

  private async send(change: BasketChange, before: Basket): Promise<StateAction<Basket>> {
    try {
      const answer = await change.send(before);
      return (answer !== before && this.show(answer, before)) || { type: 'SET_BASKET', payload: answer };
    } catch (failure) {
      if (!this.isCurrent(before)) throw failure;
      const mayHaveArrived = failureKind(failure) !== 'refusal';
      const read = await this.facade.getBasket(true);
      if (!read?.payload) {
        if (mayHaveArrived && change.arrived) this.leaveInDoubt(before);
        throw failure;
      }
      if (mayHaveArrived && change.arrived?.(read.payload, before)) return this.tidied(read, change, before);
      await change.undo?.(read.payload, before);
      throw failure;
    }
  }

  /** The bag was moved in another tab, or by a move that seemed to fail. */
  private followElsewhere(basket: Basket): void {
    this.facade._tellMoved().catch(() => undefined); // the bag itself names its store
    void this.facade.followBasket(basket);
  }

  private async tidied(read: StateAction<Basket>, change: BasketChange, before: Basket): Promise<StateAction<Basket>> {
    const tidy = await change.tidy?.(read.payload!, before).catch(() => null);
    return (tidy && this.show(tidy)) || read;
  }
}

function settledOrOverdue(work: Promise<unknown>): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, PATIENCE);
    const settled = () => {
      clearTimeout(timer);
      resolve();
    };
    work.then(settled, settled);
  });
}
