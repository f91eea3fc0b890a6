import type { Action } from '@ngrx/store';

/** Each names the type of its own payload. */
export type StateChange<S> = (state: S, payload: never) => Partial<S>;

/**
 * A slice's reducer from its table of action types: the key that takes the payload as it is, or a function that gives the
 * keys to change. A type that the table lacks leaves the very same record, so that no listener hears of it.
 */
export function sliceReducer<S extends object>(initial: S, changes: Record<string, keyof S | StateChange<S>>) {
  const table = new Map(Object.entries(changes));
  return (state: S = initial, action: Action & { payload?: unknown }): S => {
    const change = table.get(action.type);
    if (change === undefined) return state;
    return {
      ...state,
      ...(typeof change === 'function' ? change(state, action.payload as never) : { [change]: action.payload }),
    };
  };
}
