import { ChangeDetectorRef, Directive, type OnDestroy, type OnInit, inject } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { Subscription, combineLatest } from 'rxjs';
import type { Basket } from '../../core/models/basket/basket';
import type { TipOption } from '../../core/models/basket/tip-option';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { failureMessage } from '../../core/util/failures';
import { toUSD } from '../../core/util/numbers';
import { BagService } from '../bag-page/bag-service';
import { TipService } from './tip-service';

/** More than this, and more than the food costs, is a slip of the finger. */
const MOST_TIP = 500;
/** Longer numbers lose digits. */
const MOST_DIGITS = 12;

/** Lets the guest pick one of the tips on offer, or an amount of their own. */
@Directive()
export abstract class TipSelectorBase implements OnInit, OnDestroy {
  protected readonly tipService = inject(TipService);
  protected readonly bagService = inject(BagService);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly changeDetectorRef = inject(ChangeDetectorRef);

  /** Sets the element ids of two pickers on a page apart. */
  readonly id = `_${Math.random().toString(36).slice(2)}`;
  readonly amounts = this.tipService.setAmounts;

  basket: Basket | null = null;
  percentAmounts: TipOption[] = [];
  /** Place of the chosen pill; "Other" comes after the last preset. */
  selectedTip: number | null = null;
  other = false;
  tipError = false;
  /** The guest is typing an amount: changes of the basket leave it alone. */
  private isTyping = false;
  tipForm?: FormGroup<{ tip: FormControl<string>; other: FormControl<boolean>; otherTip: FormControl<string> }>;

  private readonly subscriptions = new Subscription();

  ngOnInit(): void {
    const { basket, tipIndex } = this.appStateSelectors;
    this.subscriptions.add(
      combineLatest([basket, tipIndex, this.tipService.percentAmounts]).subscribe(([current, index, percents]) => {
        this.basket = current ?? null;
        this.percentAmounts = percents;
        this.showTip(index);
        this.changeDetectorRef.markForCheck();
      }),
    );
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  get inDollarMode(): boolean {
    return this.tipService.offersAmounts;
  }

  setValue(amount: number | string): Promise<void> {
    return this.send(this.tipService.setTip(toUSD(Number(amount) || 0), false));
  }

  /** Null: no tip. */
  setIndex(index: number | null): Promise<void> {
    return index == null ? this.setValue('0') : this.send(this.tipService.setTipIndex(index, false));
  }

  async setOther(on: boolean): Promise<void> {
    this.selectedTip = this.presets.length;
    this.other = this.isTyping = on;
    this.tipError = false;
    this.tipForm?.patchValue({ other: on });
    if (!on) await this.setValue('0');
  }

  async applyTip(): Promise<void> {
    const amount = this.tipForm?.value.otherTip ?? '';
    const tip = Number(amount);
    this.tipError = !(tip >= 0 && tip <= Math.max(MOST_TIP, this.basket?.subtotal ?? 0));
    if (!this.tipError) await this.setValue(amount);
  }

  /** The guest types cents: 1, 2, 5 gives "1.25". */
  formatInput({ target }: Event): void {
    if (!settingsStore.autoFormatCurrencyInput) return;
    const field = target as HTMLInputElement;
    field.value = asText(Number(field.value.replace(/\D/g, '').slice(0, MOST_DIGITS)) / 100);
    this.tipForm?.patchValue({ otherTip: field.value });
  }

  checkIfAmountIsAPreset(amount: number): number | TipOption | undefined {
    if (!amount) return amount;
    if (this.inDollarMode) return this.amounts.find((preset) => preset === amount);
    return this.percentAmounts.find(({ value }) => value === amount);
  }

  /** Shows the basket's tip as the pickers have it. */
  protected showTip(index: number | null | undefined): void {
    const tip = this.basket?.tip ?? 0;
    this.other = this.isTyping || (index === null && tip > 0);
    this.selectedTip = this.other ? this.presets.length : (index ?? null);
    const text = asText(tip);
    const otherTip = (this.isTyping && this.tipForm?.value.otherTip) || text;
    if (this.tipForm) this.tipForm.setValue({ tip: text, otherTip, other: this.other });
    else {
      this.tipForm = new FormGroup({
        tip: new FormControl(text, { nonNullable: true }),
        other: new FormControl(this.other, { nonNullable: true }),
        otherTip: new FormControl(text, { nonNullable: true }),
      });
    }
  }

  private get presets(): unknown[] {
    return this.inDollarMode ? this.amounts : this.percentAmounts;
  }

  /** A tip that didn't reach the basket is told, and the pills show the one that counts. */
  private async send(change: Promise<void>): Promise<void> {
    this.isTyping = false;
    try {
      await change;
    } catch (failure) {
      this.bagService.showError(failureMessage(failure));
    } finally {
      this.showTip(this.appStateSelectors.snapshot.tipIndex);
      this.changeDetectorRef.markForCheck();
    }
  }
}

function asText(amount: number): string {
  return amount.toFixed(2);
}
