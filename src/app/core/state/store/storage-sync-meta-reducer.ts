import { type Action, type ActionReducer, INIT } from '@ngrx/store';
import { deviceStorage, tabStorage } from '../../util/browser-storage';
import { LoggerService } from '../../util/logger-service';
import type { AppState } from './app-state';
import { keptValues, toStoredText, withStoredText } from './kept-state';
import { fromReferenceText } from './reference-text';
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
    if (next.appState.guestsGone !== state?.appState.guestsGone && next.appState.guestsGone) {
      deviceStorage.forgetGuest();
      tabStorage.forgetGuest();
    }
    if (action.type === INIT || action.type.includes('STORAGE_UPDATED')) {
      const restored = restore(next, reducer);
      stored = restored ? keptValues(restored) : [];
      if (restored) return restored;
    }
    rehydrateAppState(next);
    const values = keptValues(next);
    if (values.some((value, index) => value !== stored[index] || isSentAgain(value, action)))
      deviceStorage.set(STORAGE_KEY, toStoredText(next));
    stored = values;
    return next;
  };
}

function restore(root: RootState, reducer: ActionReducer<RootState>): RootState | null {
  try {
    const text = deviceStorage.get(STORAGE_KEY);
    if (!text) return null;
    if (!hasLeft(root.appState, text)) return rehydrateAppState(withStoredText(root, text));
    // Another tab has signed this guest out. It has cleared the device's storage, where the next guest's may lie by now.
    tabStorage.forgetGuest();
    return rehydrateAppState(withStoredText(reducer(root, { type: 'SIGN_OUT' }), text));
  } catch (error) {
    logger.error('error parsing state ', error);
    deviceStorage.remove(STORAGE_KEY);
    return null;
  }
}

/** Whether the text that another tab wrote no longer knows this signed-in guest. */
export function hasLeft(appState: AppState, text: string): boolean {
  try {
    return !!guestOf(appState) && guestOf(appState) !== guestOf(fromReferenceText<RootState>(text).appState);
  } catch {
    return false; // a damaged text signs nobody out
  }
}

function guestOf({ authentication }: AppState): unknown {
  return authentication?.userguid ?? authentication?.emailaddress;
}

/** A record that was changed in place and handed in once more. */
function isSentAgain(value: unknown, action: { payload?: unknown }): boolean {
  return typeof value === 'object' && value !== null && value === action.payload;
}
