// Orders that were placed.
export { CustomConfirmationModule } from '../../../orders/confirmation/custom-confirmation-module';
export { CustomOrderDetailsModule } from '../../../orders/history/custom-order-details-module';
