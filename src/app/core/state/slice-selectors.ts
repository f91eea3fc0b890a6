import { inject } from '@angular/core';
import { State, Store } from '@ngrx/store';
import type { Observable } from 'rxjs';
import type { RootState } from './store/root-state';

/**
 * Reads one slice of the state. A stream gives a key's present value at once, then each value that is another object or
 * another text; a record that was changed in place is not news.
 */
export abstract class SliceSelectors<S extends keyof RootState> {
  private readonly store = inject<Store<RootState>>(Store);
  private readonly state = inject<State<RootState>>(State);

  protected constructor(private readonly slice: S) {}

  /** The slice right now. */
  get snapshot(): RootState[S] {
    return (this.state.value as RootState)[this.slice];
  }

  getStore(): Store<RootState> {
    return this.store;
  }

  protected select<K extends keyof RootState[S]>(key: K): Observable<RootState[S][K]> {
    return this.store.select((state) => state[this.slice][key]);
  }
}
