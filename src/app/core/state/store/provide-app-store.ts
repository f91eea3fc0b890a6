import type { EnvironmentProviders } from '@angular/core';
import { type Action, type ActionReducer, type ActionReducerMap, provideStore } from '@ngrx/store';
import { LoggerService } from '../../util/logger-service';
import { appStateReducer } from './app-state-reducer';
import { eventStateReducer } from './event-state-reducer';
import { localAppStateReducer } from './local-app-state-reducer';
import { locationStateReducer } from './location-state-reducer';
import type { RootState } from './root-state';
import { storageSyncMetaReducer } from './storage-sync-meta-reducer';

export const rootReducers: ActionReducerMap<RootState> = {
  appState: appStateReducer,
  eventState: eventStateReducer,
  locationState: locationStateReducer,
  localAppState: localAppStateReducer,
};

/** The store with the four slices, kept in the browser's storage. */
export function provideAppStore(): EnvironmentProviders {
  return provideStore(rootReducers, {
    metaReducers: [guarded, storageSyncMetaReducer],
    // State holds models with methods and links to each other, and some are completed in place.
    runtimeChecks: { strictStateImmutability: false, strictActionImmutability: false, strictActionWithinNgZone: false },
  });
}

const logger = new LoggerService('AppStore');

/** One exception in a reducer would end the store for good: every later action were lost without a word. */
function guarded(reducer: ActionReducer<RootState>): ActionReducer<RootState> {
  return (state: RootState | undefined, action: Action): RootState => {
    if (!state) return reducer(state, action);
    try {
      return reducer(state, action);
    } catch (error) {
      logger.error(action.type, error);
      return state;
    }
  };
}
