// A store's menu. Its first tile waits for all of this.
export { CustomLocationModule } from '../../frame/custom-location-module';
export { getDefaultMenuSeoSchema } from '../../../menu/menu-schema';
export { CustomMenuModule } from '../../../menu/store-menu/custom-menu-module';
