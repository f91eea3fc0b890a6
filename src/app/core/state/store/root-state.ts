/*
 * The whole state: provideAppStore fills each slice from the reducer that stands under the same
 * key.
 */
import type { AppState } from './app-state';
import type { EventState } from './event-state';
import type { LocalAppState } from './local-app-state';
import type { LocationState } from './location-state';

export interface RootState {
  appState: AppState;
  eventState: EventState;
  locationState: LocationState;
  localAppState: LocalAppState;
}
