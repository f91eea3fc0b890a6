import { inject } from '@angular/core';
import type { Basket } from '../../models/basket';
import { failureBody } from '../../util/failures';
import { AppStateSelectors } from '../app-state-selectors';
import type { AppStateActions } from './app-state-actions';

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

  /** Stores a failure for the pages and gives what the operation rejects with. */
  protected report(failure: unknown): unknown {
    this.facade.handleActionError(failure);
    return failureBody(failure);
  }
}
