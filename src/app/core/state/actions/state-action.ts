import type { AppStateActionType } from '../store/app-state-reducer';

/** What a dispatching operation resolves: the action as it went to the store. */
export interface StateAction<T = unknown> {
  type: AppStateActionType;
  payload?: T;
}
