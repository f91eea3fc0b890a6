import { Component, Input, type OnInit } from '@angular/core';
import { ProductDetailBase } from '../form/product-detail-base';
import { CustomPdpFormComponent } from './custom-pdp-form-component';
import { CustomPdpFormDefaultComponent } from './custom-pdp-form-default-component';

/** The form for a product's options that its menu asks for. */
@Component({
  selector: 'app-custom-pdp-form-switch',
  imports: [CustomPdpFormComponent, CustomPdpFormDefaultComponent],
  template: `
    @if (formType && productForm) {
      @if (formType !== pdpFormTypes.ACCORDION) {
        <app-custom-pdp-form-default
          [shown]="shown"
          [requiredWarning]="requiredWarning"
          (scrollToPoint)="handleNestedScroll($event)"
        />
      } @else if (categoryProduct) {
        <app-custom-pdp-form
          [shown]="shown"
          [requiredWarning]="requiredWarning"
          (scrollToPoint)="handleNestedScroll($event)"
        />
      }
    }
  `,
})
export class CustomPdpFormSwitchComponent extends ProductDetailBase implements OnInit {
  /** The guest tried to add the product while a choice was missing. */
  @Input() requiredWarning = false;

  override ngOnInit(): void {
    this.takeOver();
  }
}
