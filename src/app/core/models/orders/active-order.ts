import { BaseModel, type Source } from '../base-model';

/** An order that the app follows after checkout. */
export class ActiveOrder extends BaseModel {
  orderId?: string;
  deliveryMode?: string;
  timeMode?: string;
  status?: string;
  /** Loyalty id of the guest who ordered. */
  authId?: string;
  isBannerVisible = false;
  userIsOnTheWay = false;
  bannerTimerId: ReturnType<typeof setTimeout> | null = null;
  bannerEndTimeMs = 0;

  constructor(source?: Source<ActiveOrder>) {
    super();
    this.initialize(source);
  }
}
