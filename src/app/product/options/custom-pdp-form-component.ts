import { NgTemplateOutlet } from '@angular/common';
import { Component } from '@angular/core';
import { FormsModule, ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { type OptionControl, childrenOf } from '../form/form-controls';
import { ProductDetailBase } from '../form/product-detail-base';
import { CustomCheckboxCardDefaultComponent } from './custom-checkbox-card-default-component';

/** The options of a product as accordions, a group each. */
@Component({
  selector: 'app-custom-pdp-form',
  imports: [
    CustomCheckboxCardDefaultComponent,
    FormsModule,
    NgTemplateOutlet,
    ReactiveFormsModule,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-pdp-form-component.html',
  styleUrl: './custom-pdp-form-component.scss',
})
export class CustomPdpFormComponent extends ProductDetailBase {
  get groups(): OptionControl[] {
    return this.visibleBelow(this.productForm.productFormGroup);
  }

  /** The groups under the choice of a product with a single group. */
  get nestedGroups(): OptionControl[] {
    const option = this.topTierSelected();
    return option && this.canNestItems(option) ? this.visibleBelow(option) : [];
  }

  optionsOf(group: OptionControl): OptionControl[] {
    return childrenOf(group);
  }

  canBeRemoved(group: OptionControl): boolean {
    return this.modifierHasOptions(group) && !this.productForm.isRequired(group);
  }

  private visibleBelow(parent: OptionControl): OptionControl[] {
    return childrenOf(parent).filter((group) => !this.productForm.isHidden(group));
  }
}
