import { DestroyRef, Injectable, inject } from '@angular/core';
import {
  BehaviorSubject,
  type Subscription,
  combineLatest,
  concatMap,
  distinctUntilChanged,
  filter,
  first,
  from,
} from 'rxjs';
import { QuorvaCMSService } from '../../api/clients/quorva-cms-service';
import type { Basket } from '../../core/models/basket/basket';
import { linesKnown } from '../../core/models/basket/lines-known';
import { TipOption } from '../../core/models/basket/tip-option';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { LoggerService } from '../../core/util/logger-service';
import { toUSD } from '../../core/util/numbers';

/**
 * The tips on offer for the basket, and the one that it has: the default until the guest has chosen, a chosen percentage as long
 * as the guest leaves it, whatever the subtotal becomes.
 */
@Injectable({ providedIn: 'root' })
export class TipService {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly quorvaCMSService = inject(QuorvaCMSService);
  private readonly loggerService = inject(LoggerService).for('TipService');

  readonly setAmounts: number[] = settingsStore.tipAmountDollars ?? [];
  readonly setPercentAmounts: number[] = settingsStore.tipAmountPercents ?? [];
  readonly threshold = settingsStore.tipThreshold ?? 0;
  readonly defaultTipKey = settingsStore.tipIndexDefault ?? 0;

  private readonly percents = new BehaviorSubject<TipOption[]>([]);
  /** The percentages with their amounts for the present subtotal. */
  readonly percentAmounts = this.percents.asObservable();

  basket: Basket | null = null;
  /** The store's own percentages, as last read from the managed content. */
  defaultGlobalTips: { key: number | string }[] | null = null;

  private watch?: Subscription;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.watch?.unsubscribe());
    if (settingsStore.tipAuto) {
      this.watchBasket();
      return;
    }
    const { tipIndex, userTip, defaultTip } = this.appStateSelectors;
    this.watch = combineLatest([tipIndex, userTip, defaultTip])
      .pipe(first(([index, byUser, byDefault]) => index != null || !!byUser || !!byDefault))
      .subscribe(() => this.watchBasket());
  }

  get percentAmountsSource(): TipOption[] {
    return this.percents.value;
  }

  /** Amounts are offered in place of percentages. */
  get offersAmounts(): boolean {
    return inDollars(this.appStateSelectors.snapshot.basket);
  }

  /** Once; later calls change nothing. */
  watchBasket(): void {
    if (this.watching) return;
    this.watching = true;
    this.watch?.unsubscribe();
    this.watch = this.appStateSelectors.basket
      .pipe(
        // A basket restored from storage looks empty until it is read: its tip must not be taken away for that.
        filter((basket): basket is Basket => !!basket && linesKnown(basket)),
        distinctUntilChanged(isSameForTips),
        // One after the other: every answer is the whole basket.
        concatMap((basket) => from(this.watchBasketHandleSuccess(basket).catch((failure) => this.logFailure(failure)))),
      )
      .subscribe();
  }
  private watching = false;

  percentage(percent: number, subtotal: number): number {
    return toUSD((subtotal * percent) / 100);
  }

  /** What a preset comes to; nothing for one that isn't offered. */
  getValue(index: number): number | undefined {
    if (this.offersAmounts) return this.setAmounts[index];
    return this.percentAmountsSource[index]?.value ?? undefined;
  }

  /** `isDefault` says who chose: true the store's default, false the guest; without it nobody is noted. */
  setTip(amount: number | string, isDefault?: boolean): Promise<void> {
    return this.appStateActions.applyTip(null, Number(amount) || 0, isDefault);
  }

  setTipIndex(index: number | null, isDefault?: boolean): Promise<void> {
    return this.appStateActions.applyTip(index, index == null ? undefined : this.getValue(index), isDefault);
  }

  setValue(amount: number | string, isDefault?: boolean): Promise<void> {
    return this.setTip(toUSD(Number(amount)), isDefault);
  }

  applyDefaultTip(): Promise<void> {
    return this.setTipIndex(this.defaultTipKey, true);
  }

  private async watchBasketHandleSuccess(basket: Basket): Promise<void> {
    const before = this.basket;
    if (before && settingsStore.tipResetOnThresholdChange && settingsStore.tipThresholdEnabled) {
      const wasFree = before.subtotal === 0 && !!basket.subtotal;
      if (wasFree || inDollars(before) !== inDollars(basket)) await this.appStateActions.applyTip(this.defaultTipKey);
    }
    this.basket = basket;
    if (basket.tip && basket.isEmpty()) return this.setTip(0, false);
    if (!basket.allowstip) return;
    if (settingsStore.supportsDynamicCMSTips) await this.readManagedTips(basket);
    this.publish(basket);
    await this.setTipOnReload(basket);
  }

  private async readManagedTips(basket: Basket): Promise<void> {
    try {
      const { success, data } = await this.quorvaCMSService.getCMSVendorTips(Number(basket.vendorid));
      if (success) this.defaultGlobalTips = (basket.isPickup() ? data?.pickup : data?.delivery) ?? null;
    } catch (failure) {
      this.logFailure(failure);
    }
  }

  private publish(basket: Basket): void {
    const keys = this.defaultGlobalTips?.map(({ key }) => key) ?? this.setPercentAmounts;
    if (!keys.length) return;
    this.percents.next(
      keys.map((key) => new TipOption({ key, value: this.percentage(Number(key), basket.subtotal ?? 0) })),
    );
  }

  private async setTipOnReload({ tip = 0 }: Basket): Promise<void> {
    const { userTip, defaultTip, tipIndex } = this.appStateSelectors.snapshot;
    if (!userTip && !defaultTip && !tip) return this.applyDefaultTip();
    if (tipIndex != null && tip !== this.getValue(tipIndex)) await this.setTipIndex(tipIndex);
  }

  private logFailure(failure: unknown): void {
    this.loggerService.error('error - ', failure);
  }
}

/** Small orders get tips in dollars: a percentage of them would be cents. */
function inDollars(basket: Basket | null | undefined): boolean {
  return !settingsStore.tipThresholdEnabled || (basket?.subtotal ?? 0) < (settingsStore.tipThreshold ?? 0);
}

function isSameForTips(one: Basket, other: Basket): boolean {
  return (['id', 'subtotal', 'deliverymode', 'allowstip'] as const).every((field) => one[field] === other[field]);
}
