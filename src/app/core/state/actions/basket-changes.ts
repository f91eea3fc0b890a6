import { inject } from '@angular/core';
import type { Basket } from '../../models/basket';
import { failureKind } from '../../util/failures';
import { AppStateSelectors } from '../app-state-selectors';
import { StateDispatcher } from '../state-dispatcher';
import type { AppStateActions } from './app-state-actions';
import type { StateAction } from './state-action';

/** Milliseconds after which a request that hangs no longer holds up those behind it. */
const PATIENCE = 30_000;

export interface BasketChange {
  /** Gets the bag as it is when the change has its turn; gives the server's answer, or that bag when there is nothing to do. */
  send(basket: Basket): Promise<Basket> | Basket;
  /** Whether the bag as it was read shows the change, although its answer never came. */
  arrived?(now: Basket, before: Basket): boolean;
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
  /** The bag as shown, when neither a change of it nor the read afterwards was answered. */
  private inDoubt?: Basket;
  private orderedId?: string;

  constructor(private readonly facade: AppStateActions) {}

  private get current(): Basket | null {
    return this.appStateSelectors.snapshot.basket ?? null;
  }

  /**
   * Runs work when all that was asked for before is done, with the bag of that moment. For what takes several requests, such
   * as a move or a copy: build the new bag aside, and `show` it once it is whole.
   */
  inTurn<T>(work: (basket: Basket | null) => Promise<T>): Promise<T> {
    const turn = this.last;
    const done = turn.then(() => work(this.current));
    this.last = turn.then(() => settledOrOverdue(done));
    return done;
  }

  /** Makes one change in its turn. Rejects with the failure as it came, unless the change turns out to have arrived. */
  change(change: BasketChange): Promise<StateAction<Basket>> {
    return this.inTurn(async (before) => {
      if (!before) throw new Error('There is no open basket');
      // The guest tries again what seemed to fail: it must not be done twice.
      const read = before === this.inDoubt && change.arrived ? await this.facade.getBasket(true) : undefined;
      if (read && change.arrived?.(read.payload!, before)) return read;
      return this.send(change, read?.payload ?? before);
    });
  }

  /** Places the order of the bag in its turn; from then on the bag counts as ordered, unless `place` fails. */
  order<T>(place: (basket: Basket) => Promise<T>): Promise<T> {
    return this.inTurn(async (basket) => {
      if (!basket) throw new Error('There is no open basket');
      this.orderedId = basket.id;
      try {
        return await place(basket);
      } catch (failure) {
        this.orderedId = undefined;
        throw failure;
      }
    });
  }

  /** Whether this page is placing the bag's order or has placed it. Such a bag is never copied or moved. */
  isOrdered(basket: Basket): boolean {
    return !!basket.id && basket.id === this.orderedId;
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
    const type = moved ? 'BASKET_TRANSFER' : 'SET_BASKET';
    this.stateDispatcher.dispatch(type, basket);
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
        if (mayHaveArrived) this.inDoubt = before;
        throw failure;
      }
      if (read.payload.vendorid !== before.vendorid) await this.facade.followBasket(read.payload); // moved in another tab
      if (mayHaveArrived && change.arrived?.(read.payload, before)) return read;
      await change.undo?.(read.payload, before);
      throw failure;
    }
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
