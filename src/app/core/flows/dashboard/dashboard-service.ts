import { Injectable, inject } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { type Address, onePerPlace } from '../../models/places/address';
import type { Restaurant } from '../../models/stores/restaurant';
import { settingsStore } from '../../settings/settings-store';
import { AppStateActions } from '../../state/actions/app-state-actions';
import { AppStateSelectors } from '../../state/app-state-selectors';
import { formatDay, formatDayOfYear, formatField } from '../../util/forms/field-formats';
import { LoggerService } from '../../util/logger-service';
import { openPage } from '../../util/addresses/web-address';
import { AzureGuardService } from './azure-guard-service';
import { type RankedReward, nextRewardLevel, sortRewards } from './reward-order';

/** Where the guest stands: what they have, and what the next reward costs. Null when unknown, or when there is none. */
export interface PointBalanceInfo {
  userBalance: number | null;
  nextLevel: number | null;
}

type Stores = Restaurant[] | null | undefined;

/** Small services to the pages around a guest's account. */
@Injectable({ providedIn: 'root' })
export class DashboardService {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly azureGuardService = inject(AzureGuardService);
  private readonly translateService = inject(TranslateService);
  private readonly router = inject(Router);
  private readonly loggerService = inject(LoggerService).for('DashboardService');

  /** Signs the guest out once they have confirmed it, and leads them to the start: where they came from was theirs. */
  async handleOnLogout(): Promise<void> {
    if (!(await this.confirm('Logout'))) return;
    const { url } = this.router;
    try {
      await this.appStateActions.userLoggedOut();
    } catch (failure) {
      this.loggerService.error('not signed out', failure);
      return;
    }
    if (settingsStore.azure) await this.azureGuardService.logout();
    else if (this.router.url === url) await this.router.navigateByUrl('/'); // unless they went on while the bag was copied
  }

  /** Asks before a link leads out of the app; without `url`, to where the clicked link points. */
  async externalSite(event: Event, url?: string | null): Promise<void> {
    event.preventDefault();
    const link = (event.currentTarget ?? event.target) as HTMLElement | null; // the event forgets it while the guest reads
    const address = url || link?.closest('a')?.href;
    if (address && (await this.confirm('open_external_site'))) openPage(address);
  }

  getGreeting(): string {
    const hour = new Date().getHours();
    const time = hour < 12 ? 'morning' : hour < 20 ? 'afternoon' : 'evening';
    return this.translateService.instant(`Common.Greeting.${time}`);
  }

  /** Whether the guest has opened this reward before. */
  checkRewardViewed(reward: { getPurchaseId(): unknown }): boolean {
    const viewed: unknown = this.appStateSelectors.snapshot.viewedRewards;
    return Array.isArray(viewed) && viewed.includes(reward.getPurchaseId());
  }

  /** The same answer for every challenge: what is remembered is their tab. */
  checkChallengeTabViewed(_challenge?: unknown): boolean {
    return !!this.appStateSelectors.snapshot.viewedChallengeTab;
  }

  /** "2027-04" becomes "04/27". */
  formatExpiration(expiry: string): string {
    return `${expiry.slice(-2)}/${expiry.slice(2, 5)}`.replace('-', '');
  }

  reformatBday(event: Event, form: FormGroup): void {
    this.reformatDate(event, form, 'birthday');
  }

  /** Sets the slashes while a guest types MM/DD/YYYY, or MM/DD with `noSecondSlash`. For each `input` of the field. */
  reformatDate(event: Event, form: FormGroup, controlName: string, noSecondSlash = false): void {
    formatField(event, form.get(controlName), noSecondSlash ? formatDayOfYear : formatDay);
  }

  /** One entry for each place. */
  filterDuplicateAddresses(addresses?: Address[] | null): Address[] {
    return onePerPlace(addresses);
  }

  /** Whether the store is one of the signed-in guest's favourites. */
  setHeartForFavoriteLocation(store?: Restaurant | null, favorites?: Stores): boolean {
    return !!this.favoriteOf(store, favorites);
  }

  /** False for the favourite that comes from the loyalty profile: it can't be removed here. */
  canEditFavoriteLocation(store?: Restaurant | null, favorites?: Stores): boolean {
    return !this.favoriteOf(store, favorites)?.externalFavorite;
  }

  punchhPointBalanceInfo(rewards: RankedReward[]): PointBalanceInfo {
    const userBalance = this.appStateSelectors.snapshot.loyaltyPoints?.currentPoints ?? null;
    return {
      userBalance,
      nextLevel: userBalance ? nextRewardLevel(this.sortRewards(rewards, true), userBalance) : null,
    };
  }

  parPointBalanceInfo(rewards: RankedReward[]): PointBalanceInfo {
    return this.punchhPointBalanceInfo(rewards);
  }

  /** In the order in which guests read them; `byPrice` is for rewards that points buy. The given list stays as it is. */
  sortRewards<T extends RankedReward>(rewards: T[], byPrice = false): T[] {
    return sortRewards(rewards, byPrice);
  }

  private favoriteOf(store?: Restaurant | null, favorites?: Stores): Restaurant | undefined {
    if (!store || !this.appStateSelectors.snapshot.authentication) return undefined;
    return favorites?.find((favorite) => favorite.id === store.id);
  }

  private confirm(question: 'Logout' | 'open_external_site'): Promise<boolean> {
    const text = (name: string): string => this.translateService.instant(`Alert_Action.${question}.${name}`);
    return this.appStateActions.ask({
      title: text('title'),
      description: text('description'),
      button: text('buttonLabel'),
      closeButton: text('closeButton'),
    });
  }
}
