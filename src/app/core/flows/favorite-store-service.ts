/*
 * Adds a store to the guest's favourites through the state facade, first asking for consent where
 * the settings allow a single favourite. The answer tells the caller whether the store was added;
 * a failure while adding it rejects instead of returning false.
 */
import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { Restaurant } from '../models/stores/restaurant';
import { settingsStore } from '../settings/settings-store';
import { AppStateActions } from '../state/actions/app-state-actions';

@Injectable({ providedIn: 'root' })
export class FavoriteStoreService {
  private readonly appStateActions = inject(AppStateActions);
  private readonly translateService = inject(TranslateService);

  /** Where guests have one favourite store only, another takes its place when they agree; false when they don't. */
  async add(store: Restaurant): Promise<boolean> {
    // The setting is tested first, so guests who may have several favourites are never asked.
    if (settingsStore.singleFavoriteOnly && !(await this.mayReplace(store))) return false;
    await this.appStateActions.addFavoriteLocation(store);
    return true;
  }

  private mayReplace({ name }: Restaurant): Promise<boolean> {
    // `values` fills placeholders in the translated text, here the store's name as `location`.
    const text = (key: string, values?: object): string => this.translateService.instant(key, values);
    return this.appStateActions.ask({
      title: text('Location.favorite_location'),
      description: text('Alert_Action.update_fav_location_single_location', { location: name }),
      button: text('Common.Labels.Confirm'),
      closeButton: text('Common.Labels.Cancel'),
    });
  }
}
