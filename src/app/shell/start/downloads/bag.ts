// The bag, and the choice of how and when the order is handed over.
export { CustomBagModule } from '../../../bag/bag-page/custom-bag-module';
export { CustomCurbsideInfoComponent } from '../../../bag/curbside/custom-curbside-info-component';
export { CustomModeSelectionComponent } from '../../../bag/order-setup/custom-mode-selection-component';
export { SharedComponentService } from '../../../bag/order-setup/shared-component-service';
