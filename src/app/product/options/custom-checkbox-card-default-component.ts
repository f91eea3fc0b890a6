import { Component } from '@angular/core';
import { StoreCurrencyPipe } from '../../ui/currency/store-currency-pipe';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { CustomQuantitySelectorComponent } from '../quantity/custom-quantity-selector-component';
import { ModifierOptionBase } from './modifier-option-base';

/** An option as a plain row with a check box. */
@Component({
  selector: 'app-custom-checkbox-card-default',
  imports: [CustomQuantitySelectorComponent, StoreCurrencyPipe, SvgIconComponent],
  templateUrl: './custom-checkbox-card-default-component.html',
  styleUrl: './custom-checkbox-card-default-component.scss',
})
export class CustomCheckboxCardDefaultComponent extends ModifierOptionBase {}
