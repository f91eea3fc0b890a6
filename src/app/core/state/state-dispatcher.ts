import { Injectable, inject } from '@angular/core';
import { Store } from '@ngrx/store';

/** The only place that sends an action to the store. */
@Injectable({ providedIn: 'root' })
export class StateDispatcher {
  private readonly store = inject(Store);

  /** Returns when the state has changed and every listener has heard of it; from inside a listener, it is queued. */
  dispatch(type: string, payload?: unknown): void {
    this.store.dispatch({ type, payload } as { type: string });
  }
}
