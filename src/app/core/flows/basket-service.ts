import { Injectable, inject } from '@angular/core';
import type { TimeWanted } from '../models/basket/time-wanted';
import { AppStateActions } from '../state/actions/app-state-actions';

/** Unused by this brand, whose pages call `setTimeWanted` of the facade themselves. */
@Injectable({ providedIn: 'root' })
export class BasketService {
  private readonly appStateActions = inject(AppStateActions);

  async timeWanted(time: TimeWanted): Promise<void> {
    await this.appStateActions.setTimeWanted(time);
  }
}
