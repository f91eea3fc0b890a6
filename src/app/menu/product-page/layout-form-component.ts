import { Component, Input } from '@angular/core';
import type { ProductDetailBase } from '../../product/form/product-detail-base';
import { CustomPdpFormSwitchComponent } from '../../product/options/custom-pdp-form-switch-component';

/** The form for the options of the product that a layout shows. */
@Component({
  selector: 'app-layout-form',
  imports: [CustomPdpFormSwitchComponent],
  template: `
    @if (layout.formType) {
      <app-custom-pdp-form-switch
        [shown]="layout.shown"
        [requiredWarning]="requiredWarning"
        (scrollToPoint)="layout.handleNestedScroll($event)"
      />
    }
  `,
})
export class LayoutFormComponent {
  @Input({ required: true }) layout!: ProductDetailBase;
  /** The guest tried to add the product while a choice was missing. */
  @Input() requiredWarning = false;
}
