import { STATUS_ON_THE_WAY, STATUS_PREPPING, STATUS_READY } from '../../core/models/orders/order-status';

/** How far an order has come. */
export interface TrackerProgress {
  /** 0 received, 1 prepping, 2 ready. */
  step: number;
  /** How much of the way to the next step is behind it. */
  onTheWay: number;
}

export function trackerProgress(status: string | null | undefined): TrackerProgress {
  switch (status) {
    case STATUS_ON_THE_WAY:
      return { step: 0, onTheWay: 0.5 };
    case STATUS_PREPPING:
      return { step: 1, onTheWay: 0 };
    case STATUS_READY:
      return { step: 2, onTheWay: 0 };
    default:
      return { step: 0, onTheWay: 0 };
  }
}
