import type { AdminOption } from '../../models/screens/admin-option';
import type { ParPaymentCard } from '../../models/loyalty/par-payment-card';
import type { ScanCodeCache } from '../../models/loyalty/scan-code-cache';
import type { UnifiedReward } from '../../models/loyalty/unified-reward';

/** The brand's own flags: store drawer and flyout, followed orders, admin options, scan-to-pay. */
export interface LocalAppState {
  openLocationDrawer: boolean;
  /** The store whose control gets the focus back when the drawer closes. */
  locationDrawerReturnFocusLocationId: number | string | null;
  showLocationsFlyout: boolean;
  /** Category slugs in the order in which menus list them. */
  categoryOrder: string[];
  /** References of stores that favourites and nearby lists leave out. */
  hiddenFavLocationExrefList: string[];
  /** JSON text of an object from order id to `ActiveOrder`. */
  activeOrders?: string;
  userEnteredGeofence: boolean;
  adminOptions: AdminOption[];
  /** Saved cards of scan-to-pay. */
  parPaymentCards: ParPaymentCard[];
  preferredCard?: ParPaymentCard | null;
  preferredReward?: UnifiedReward | null;
  scanCode?: ScanCodeCache | null;
}

export const initialLocalAppState: LocalAppState = {
  openLocationDrawer: false,
  locationDrawerReturnFocusLocationId: null,
  categoryOrder: [],
  hiddenFavLocationExrefList: [],
  showLocationsFlyout: false,
  userEnteredGeofence: false,
  adminOptions: [],
  parPaymentCards: [],
};
