import { Component, Input } from '@angular/core';
import { ModifierOptionBase } from './modifier-option-base';

/** A choice in a box, such as "ASAP". What belongs to it can stand inside. */
@Component({
  selector: 'app-custom-checkbox-card-box',
  templateUrl: './custom-checkbox-card-box-component.html',
  styleUrl: './custom-checkbox-card-box-component.scss',
})
export class CustomCheckboxCardBoxComponent extends ModifierOptionBase {
  @Input() image?: string | null;

  /** The price where no other text is given. */
  get secondLine(): string {
    const cost: number = this.control?.value.cost ?? 0;
    if (this.sublabel || !cost) return this.sublabel ?? '';
    return `${cost > 0 ? '+' : '-'}${Math.abs(cost)}`;
  }
}
