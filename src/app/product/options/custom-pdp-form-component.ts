import { NgTemplateOutlet } from '@angular/common';
import { Component, Input } from '@angular/core';
import { FormsModule, ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { type OptionControl, childrenOf } from '../form/form-controls';
import { ProductDetailBase } from '../form/product-detail-base';
import { CustomCheckboxCardDefaultComponent } from './custom-checkbox-card-default-component';
import { isOptionDisabled } from './group-layout';
import { groupProblem } from './group-problem';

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
  styleUrls: ['./group-problem.scss', './custom-pdp-form-component.scss'],
})
export class CustomPdpFormComponent extends ProductDetailBase {
  /** The guest tried to add the product while a choice was missing. */
  @Input() requiredWarning = false;

  protected readonly groupProblem = groupProblem;

  get groups(): OptionControl[] {
    return this.visibleBelow(this.productForm.productFormGroup);
  }

  /** The groups under the choice of a product with a single group. */
  get nestedGroups(): OptionControl[] {
    const option = this.topTierSelected();
    return option && this.canNestItems(option) ? this.visibleBelow(option) : [];
  }

  /** The groups under a chosen option that have no accordion of their own. */
  groupsWithin(option: OptionControl): OptionControl[] {
    return option.value.selected && option !== this.topTierSelected() ? this.visibleBelow(option) : [];
  }

  isDisabled(option: OptionControl): boolean {
    return isOptionDisabled(option, this.basket);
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
