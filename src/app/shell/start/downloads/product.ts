// A product's page and its dialogs, until the product is in the bag.
export { IonPopover } from '@ionic/core/components/ion-popover.js'; // tells that it was added
export { CustomGlobalMenuProductLayoutComponent } from '../../../menu/chain-menu/custom-global-menu-product-layout-component';
export { CustomDisruptiveUpsellComponent } from '../../../menu/combo/custom-disruptive-upsell-component';
export { CustomProductModule } from '../../../menu/product-page/custom-product-module';
export { ProductFormService } from '../../../product/form/product-form-service';
export { AdditionalSidesComponent } from '../../../product/sides/additional-sides-component';
export { ProductDetailsComponent } from '../../../product/sides/product-details-component';
