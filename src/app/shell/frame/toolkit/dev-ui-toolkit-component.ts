/*
 * Hands the sample data to the style guide's template and turns each sampled set of option groups
 * into a product form. All of it happens in field initialisers when the component is created: the
 * form service is injected first, then the options are mapped through it. The samples are made
 * once for the module, so every instance of the page shares those objects, while the forms are
 * requested anew for each instance.
 */
import { NgComponentOutlet, NgTemplateOutlet } from '@angular/common';
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AccountFieldComponent } from '../../../account/fields/account-field-component';
import { RewardOfferComponent } from '../../../bag/bag-page/reward-offer-component';
import { CustomBasketCardComponent } from '../../../bag/basket-card/custom-basket-card-component';
import { BillComponent } from '../../../bag/receipt/bill-component';
import { OrderSummaryComponent } from '../../../bag/receipt/order-summary-component';
import { ReceiptComponent } from '../../../bag/receipt/receipt-component';
import { environment } from '../../../core/settings/environment';
import { CustomDeliveryAddressCardComponent } from '../../../location/cards/custom-delivery-address-card-component';
import { CustomLocationCardComponent } from '../../../location/cards/custom-location-card-component';
import { CustomPickupLocationCardComponent } from '../../../location/cards/custom-pickup-location-card-component';
import { FinderMessageComponent } from '../../../location/finder/finder-message-component';
import { CustomPurchasableRewardCardComponent } from '../../../loyalty/rewards/custom-purchasable-reward-card-component';
import { CustomRewardCardComponent } from '../../../loyalty/rewards/custom-reward-card-component';
import { ToggleButtonComponent } from '../../../loyalty/scan-to-pay/toggle-button-component';
import { CustomDefaultProductCardComponent } from '../../../product/tile/custom-default-product-card-component';
import { CustomFavoriteOrderCardComponent } from '../../../orders/history/custom-favorite-order-card-component';
import { CustomRecentOrderCardComponent } from '../../../orders/history/custom-recent-order-card-component';
import { ProductFormService } from '../../../product/form/product-form-service';
import { CustomCheckboxCardBoxComponent } from '../../../product/options/custom-checkbox-card-box-component';
import { CustomPdpFormDefaultComponent } from '../../../product/options/custom-pdp-form-default-component';
import { CustomQuantitySelectorComponent } from '../../../product/quantity/custom-quantity-selector-component';
import { CustomAlertComponent } from '../../../ui/alert/custom-alert-component';
import { CustomDefaultBusyComponent } from '../../../ui/busy/custom-default-busy-component';
import { DefaultBusyComponent } from '../../../ui/busy/default-busy-component';
import { CustomDropdownComponent } from '../../../ui/category-dropdown/custom-dropdown-component';
import { CustomWarningModalComponent } from '../../../ui/catering-warning/custom-warning-modal-component';
import { CustomFooterComponent } from '../../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../../ui/footer/show-footer-directive';
import { SvgIconComponent } from '../../../ui/icon/svg-icon-component';
import { PopoverComponent } from '../../../ui/popover/popover-component';
import * as samples from './samples';

/** The style guide: every shared part in every state, side by side. Nothing on it does anything. */
@Component({
  selector: 'app-dev-ui-toolkit',
  imports: [
    AccountFieldComponent,
    BillComponent,
    CustomAlertComponent,
    CustomBasketCardComponent,
    CustomCheckboxCardBoxComponent,
    CustomDefaultProductCardComponent,
    CustomDeliveryAddressCardComponent,
    CustomDropdownComponent,
    CustomFavoriteOrderCardComponent,
    CustomFooterComponent,
    CustomLocationCardComponent,
    CustomPdpFormDefaultComponent,
    CustomPickupLocationCardComponent,
    CustomPurchasableRewardCardComponent,
    CustomQuantitySelectorComponent,
    CustomRecentOrderCardComponent,
    CustomRewardCardComponent,
    CustomWarningModalComponent,
    DefaultBusyComponent,
    FinderMessageComponent,
    IonContent,
    NgComponentOutlet,
    NgTemplateOutlet,
    OrderSummaryComponent,
    PopoverComponent,
    ReceiptComponent,
    RewardOfferComponent,
    ShowFooterDirective,
    SvgIconComponent,
    ToggleButtonComponent,
  ],
  templateUrl: './dev-ui-toolkit-component.html',
  styleUrl: './dev-ui-toolkit-component.scss',
})
export class DevUiToolkitComponent {
  /**
   * Must stay above the options field: initialisers run in the order they are written, and that
   * one calls this service at once.
   */
  private readonly productFormService = inject(ProductFormService);

  /**
   * A template sees only the members of its component, not the imports of the file, so the
   * constant is passed on as a field.
   */
  protected readonly environment = environment;
  /**
   * The whole namespace is passed on, so a new export of the samples can be used in the template
   * without a change here.
   */
  protected readonly samples = samples;
  /**
   * Takes the groups out and keeps the rest of each sample, so an entry ends up with name,
   * isWarned and form. The two samples give two forms, "At First" with isWarned false and "After A
   * Failed Attempt" with true.
   */
  protected readonly options = samples.OPTIONS.map(({ groups, ...look }) => {
    // The product is the same for each form; only the groups differ.
    const form = this.productFormService.productForm(samples.PRODUCT, groups, true); // its view releases it
    // The result is not used: the call is there for what it does to the form, and it runs on
    // changes only, not when the form is made.
    form.productFormGroup.valueChanges.subscribe(() => form.isAddable()); // as on the product's page
    return { ...look, form };
  });
  /**
   * Holds the class, not an instance, for an outlet to create. It is left out of the imports above
   * because DefaultBusyComponent is listed there, and Angular does not allow two components to
   * match one element.
   */
  protected readonly brandBusy = CustomDefaultBusyComponent; // its element has the name of the platform's own
}
