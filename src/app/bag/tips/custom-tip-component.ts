import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import type { TipOption } from '../../core/models/basket/tip-option';
import { StoreCurrencyService } from '../../core/services/store-currency-service';
import { StoreCurrencyPipe } from '../../ui/currency/store-currency-pipe';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { TipSelectorBase } from './tip-selector-base';

/** The tip for the driver, as a row of pills. */
@Component({
  selector: 'app-custom-tip',
  imports: [ReactiveFormsModule, StoreCurrencyPipe, SvgIconComponent],
  templateUrl: './custom-tip-component.html',
  styleUrl: './custom-tip-component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomTipComponent extends TipSelectorBase {
  protected readonly storeCurrencyService = inject(StoreCurrencyService);

  /** The percentage whose pill is pressed; 0 for none. */
  selectedPercent = 0;

  async handlePercentClicked({ key }: TipOption, index: number): Promise<void> {
    this.selectedPercent = Number(key);
    await this.setIndex(index);
  }

  override async applyTip(): Promise<void> {
    this.selectedPercent = 0;
    await super.applyTip();
  }

  /** Clicked again, an amount is taken back. */
  async handleAmountClicked(amount: number, index: number): Promise<void> {
    await this.setIndex(Number(this.tipForm?.value.tip) === amount ? null : index);
  }

  /** The pill is that of the tip which the basket has, not of the one last asked for. */
  protected override showTip(index: number | null | undefined): void {
    super.showTip(index);
    const tip = this.basket?.tip ?? 0;
    const chosen = this.percentAmounts[index ?? -1];
    const option = chosen?.value === tip ? chosen : this.percentAmounts.find(({ value }) => value === tip);
    this.selectedPercent = tip && option ? Number(option.key) : 0;
  }
}
