/*
 * Stores two requests between map and store list, each replaced by the next.
 */
import type { LocationState } from './location-state';
import { sliceReducer } from './slice-reducer';

export const locationStateReducer = sliceReducer<LocationState>(
  {},
  {
    REQUEST_FLY_TO_LOCATION: 'requestFlyToLocation',
    SCROLL_LOCATION_TO_VIEW: 'scrollLocationToView',
  },
);
