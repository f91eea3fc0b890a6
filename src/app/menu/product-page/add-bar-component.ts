/*
 * Draws the product's name, quantity selector and add button for a product view that it gets as
 * its layout. It holds no product state of its own: product, form, cost and availability are read
 * from the layout, and a press calls the layout's addToBag. The button says "update" when the
 * layout has a basketProduct, and shows a price only above 0.
 */
import { Component, Input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { ProductDetailBase } from '../../product/form/product-detail-base';
import { CustomQuantitySelectorComponent } from '../../product/quantity/custom-quantity-selector-component';
import { StoreCurrencyPipe } from '../../ui/currency/store-currency-pipe';

/** The foot of the views that stay closed until the form is complete: name, quantity and the button that adds the product. */
@Component({
  selector: 'app-add-bar',
  imports: [CustomQuantitySelectorComponent, StoreCurrencyPipe, TranslatePipe],
  template: `
    @let product = layout.categoryProduct;
    @let form = layout.productForm.productFormGroup;
    @let isAvailable = layout.isAvailable();
    <h2 class="h4 only-wide">{{ product.name }}</h2>
    <app-custom-quantity-selector
      [class.only-wide]="!onPhones"
      [control]="form"
      [delete]="false"
      [min]="product.minimumquantity"
      [max]="product.maximumquantity"
      [value]="form.value.quantity"
    />
    <button
      type="button"
      class="btn--primary"
      id="add_or_update_item"
      [disabled]="isClosed"
      [attr.aria-disabled]="!!layout.addToBasketBusy || null"
      (click)="layout.addToBag()"
    >
      @if (layout.basketProduct) {
        {{ 'Common.Labels.Product.update_item' | translate }}
      } @else if (isAvailable) {
        <span [class.only-wide]="onPhones">{{ 'Common.Labels.Product.add_to_order' | translate }}</span>
        @if (onPhones) {
          <span class="only-narrow">Add</span>
        }
      }
      @if (!isAvailable) {
        {{ 'Common.Labels.Product.item_unavailable' | translate }}
      }
      @if (layout.cost > 0) {
        <span>{{ layout.cost | storeCurrency }}</span>
      }
    </button>
  `,
  styleUrl: './add-bar-component.scss',
})
export class AddBarComponent {
  /**
   * The view itself rather than a copy of its data, so changes to its form or cost show here at
   * the next check.
   */
  @Input({ required: true }) layout!: ProductDetailBase;
  /** Phones have the quantity, too, and for that a shorter label. */
  @Input() onPhones = false;

  /**
   * Closed without a basket, for an unavailable product, or while any nested group of the form has
   * a custom error. A running add is not part of this: it sets only aria-disabled, which leaves
   * the button focusable and its click handler active.
   */
  get isClosed(): boolean {
    const { basket, productForm: form } = this.layout;
    return !basket || !this.layout.isAvailable() || form.hasNestedCustomErrors(form.productFormGroup);
  }
}
