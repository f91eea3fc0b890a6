import { Injectable, inject } from '@angular/core';
import { StateDispatcher } from './state-dispatcher';

@Injectable({ providedIn: 'root' })
export class LocationStateActions {
  private readonly stateDispatcher = inject(StateDispatcher);

  /** True asks the map to fly to the next store that is selected; the map sets it back. */
  requestFlyToLocation(fly: boolean): void {
    this.stateDispatcher.dispatch('REQUEST_FLY_TO_LOCATION', fly);
  }

  /** Asks the list once it has drawn what the same tap changed. */
  scrollLocationToView(id: number | string): void {
    setTimeout(() => this.stateDispatcher.dispatch('SCROLL_LOCATION_TO_VIEW', id));
  }
}
