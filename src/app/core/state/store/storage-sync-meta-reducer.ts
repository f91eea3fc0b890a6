import { type Action, type ActionReducer, INIT } from '@ngrx/store';
import { LoggerService } from '../../util/logger-service';
import { keptValues, toStoredText, withStoredText } from './kept-state';
import { rehydrateAppState } from './rehydrate-app-state';
import type { RootState } from './root-state';

export const STORAGE_KEY = 'reduxStore';

const logger = new LoggerService('StoredState');

/**
 * Keeps part of the state in the browser's storage, takes it back when the store starts, and again on "STORAGE_UPDATED",
 * after another tab has written. Text is written as soon as a kept value was replaced, so nothing is lost when the page
 * goes, and other actions cost a comparison.
 */
export function storageSyncMetaReducer(reducer: ActionReducer<RootState>): ActionReducer<RootState> {
  let stored: unknown[] = [];

  return (state: RootState | undefined, action: Action & { payload?: unknown }): RootState => {
    const next = reducer(state, action);
    if (action.type === INIT || action.type.includes('STORAGE_UPDATED')) {
      const restored = restore(next, reducer);
      stored = restored ? keptValues(restored) : [];
      if (restored) return restored;
    }
    rehydrateAppState(next);
    const values = keptValues(next);
    if (values.some((value, index) => value !== stored[index] || isSentAgain(value, action))) write(next);
    stored = values;
    return next;
  };
}

function restore(root: RootState, reducer: ActionReducer<RootState>): RootState | null {
  try {
    const text = localStorage.getItem(STORAGE_KEY);
    if (!text) return null;
    const restored = rehydrateAppState(withStoredText(root, text));
    const guest = guestOf(root);
    if (!guest || guest === guestOf(restored)) return restored;
    // Another tab has signed this guest out: their cards and orders must not stay in this one.
    return rehydrateAppState(withStoredText(reducer(root, { type: 'CLEAR_GUEST_DATA' }), text));
  } catch (error) {
    logger.error('error parsing state ', error);
    forget();
    return null;
  }
}

function guestOf({ appState: { authentication } }: RootState): unknown {
  return authentication?.userguid ?? authentication?.emailaddress;
}

/** A record that was changed in place and handed in once more. */
function isSentAgain(value: unknown, action: { payload?: unknown }): boolean {
  return typeof value === 'object' && value !== null && value === action.payload;
}

function write(root: RootState): void {
  try {
    localStorage.setItem(STORAGE_KEY, toStoredText(root));
  } catch {
    // Full, or refused in a private window: ordering goes on, and only a reload would know less.
  }
}

function forget(): void {
  try {
    localStorage.removeItem(STORAGE_KEY);
  } catch {
    // nothing can be stored here, so nothing is left behind
  }
}
