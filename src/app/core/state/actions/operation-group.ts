import { inject } from '@angular/core';
import type { Basket } from '../../models/basket/basket';
import { failureBody } from '../../util/failures';
import { AppStateSelectors } from '../app-state-selectors';
import type { AppStateActions } from './app-state-actions';
import type { BasketChange } from './basket/basket-changes';
import type { StateAction } from './state-action';

/** What the groups of the action facade have in common; other groups are reached through the facade. */
export abstract class OperationGroup {
  private readonly appStateSelectors = inject(AppStateSelectors);

  constructor(protected readonly facade: AppStateActions) {}

  /** The state right now: read it anew after every wait. */
  protected get state() {
    return this.appStateSelectors.snapshot;
  }

  /** The basket to change; fails where there is none. */
  protected get basket(): Basket {
    const basket = this.state.basket;
    if (!basket) throw new Error('There is no open basket');
    return basket;
  }

  protected get changes() {
    return this.facade.basketChanges;
  }

  /** Makes one change of the basket, and reports its failure. */
  protected async change(change: BasketChange): Promise<StateAction<Basket>> {
    try {
      return await this.changes.change(change);
    } catch (failure) {
      throw this.report(failure);
    }
  }

  /** Stores a failure for the pages and gives what the operation rejects with. */
  protected report(failure: unknown): unknown {
    this.facade.handleActionError(failure);
    return failureBody(failure);
  }
}
