// The ways to a restaurant. The map's library comes with the first map.
export { Geocoders } from '../../../api/clients/geocoders';
export { CustomLocationFinderModule } from '../../../location/custom-location-finder-module';
export { CustomConfirmDeliveryComponent } from '../../../location/delivery/custom-confirm-delivery-component';
export { CustomLocationListComponent } from '../../../location/directory/custom-location-list-component';
export { CustomLightweightLocationFinderComponent } from '../../../location/finder/custom-lightweight-location-finder-component';
export { CustomLocationFinderComponent } from '../../../location/finder/custom-location-finder-component';
export { LocationsFlyoutComponent } from '../../../location/flyout/locations-flyout-component';
export { CustomLocationItemDetailComponent } from '../../../location/store-page/custom-location-item-detail-component';
