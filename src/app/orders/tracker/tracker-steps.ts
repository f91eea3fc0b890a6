import type { Order } from '../../core/models/order';

/** How far an order has come. */
export interface TrackerProgress {
  /** 0 received, 1 prepping, 2 ready. */
  step: number;
  /** How much of the way to the next step is behind it. */
  onTheWay: number;
}

export const RECEIVED: TrackerProgress = { step: 0, onTheWay: 0 };

export function trackerProgress(status: string | null | undefined): TrackerProgress {
  switch (status) {
    case 'On The Way':
      return { step: 0, onTheWay: 0.5 };
    case 'In Progress':
      return { step: 1, onTheWay: 0 };
    case 'Completed':
      return { step: 2, onTheWay: 0 };
    default:
      return RECEIVED;
  }
}

/** What the confirmation page knows of the order and the guest at this moment. */
export interface GuestOrderState {
  orderResponse?: Order | null;
  userOnTheWay: boolean;
  userEnteredGeofence: boolean;
  hardPreppingOrder: boolean;
  hardCompleteOrder: boolean;
}

/** For guests without an account, whose orders aren't followed anywhere else. */
export function guestOrderStatus(guest: GuestOrderState): string | null | undefined {
  if (guest.hardCompleteOrder) return 'Completed';
  if (guest.hardPreppingOrder) return 'In Progress';
  if (guest.userEnteredGeofence || guest.userOnTheWay) return 'On The Way';
  return guest.orderResponse?.status;
}
