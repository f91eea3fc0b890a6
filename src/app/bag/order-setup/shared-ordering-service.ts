import { Injectable, inject } from '@angular/core';
import type { Basket } from '../../core/models/basket/basket';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { GlobalService } from '../../core/services/global-service';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { onCateringSite } from '../../core/util/addresses/catering-site';

const WEEKDAY = /^(?:Sun|Mon|Tues|Wednes|Thurs|Fri|Satur)day, (\w+ \d+) at /;

/** The time of a later order, in a few words. */
@Injectable({ providedIn: 'root' })
export class SharedOrderingService {
  private readonly globalService = inject(GlobalService);
  private readonly appStateSelectors = inject(AppStateSelectors);

  /** With its day, unless that is today at the store; on the catering site always. */
  getLaterTime(store: Restaurant | null | undefined, basket: Basket): string {
    if (!onCateringSite())
      return this.formatTime(this.globalService.getWaitTimeLabel(store, basket)).replace(/^today at /, '');
    const current = this.appStateSelectors.snapshot.basket;
    if (!current) return '';
    const [, time] = this.globalService.getWaitTimeLabel(store, store ? current.atStore(store) : current, true);
    const year = current.getTimeWanted().get('year');
    return time.replace(WEEKDAY, (_match, day: string) => `${day}, ${year} at `);
  }

  /** What stands in the brackets of a ready-time label. */
  formatTime(label: string): string {
    return /\(([^)]*)\)/.exec(label)?.[1].replace('.', '') ?? '';
  }
}
