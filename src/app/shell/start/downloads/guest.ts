// What a guest with a bag or a session needs on any page.
export { PunchhLoyaltyService } from '../../../api/loyalty/punchh-loyalty-service';
export { AppleNamesService } from '../../../core/flows/apple-names-service';
export { LaterGroups } from '../../../core/state/actions/later-groups';
export { encipher } from '../../../core/util/cipher';
export { QuickOrderComponent } from '../../../orders/quick-order/quick-order-component';
export { StatusBannerComponent } from '../../../orders/status-banner/status-banner-component';
export { StatusBannerService } from '../../../orders/status-banner/status-banner-service';
