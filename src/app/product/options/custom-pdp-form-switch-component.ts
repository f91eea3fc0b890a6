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
          [productForm]="productForm"
          [selectedLocation]="selectedLocation"
          [selectedMenu]="selectedMenu"
          [selectedCategory]="selectedCategory"
          [categoryProduct]="categoryProduct"
          [selectedProductModifiers]="selectedProductModifiers"
          [cost]="cost"
          [baseCalories]="baseCalories"
          [maxCalories]="maxCalories"
          [basketProduct]="basketProduct"
          [formType]="formType"
          [stamp]="stamp"
          [requiredWarning]="requiredWarning"
          (scrollToPoint)="handleNestedScroll($event)"
        />
      } @else if (categoryProduct) {
        <app-custom-pdp-form
          [productForm]="productForm"
          [selectedLocation]="selectedLocation"
          [selectedMenu]="selectedMenu"
          [selectedCategory]="selectedCategory"
          [categoryProduct]="categoryProduct"
          [selectedProductModifiers]="selectedProductModifiers"
          [cost]="cost"
          [baseCalories]="baseCalories"
          [maxCalories]="maxCalories"
          [basketProduct]="basketProduct"
          [formType]="formType"
          [stamp]="stamp"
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
