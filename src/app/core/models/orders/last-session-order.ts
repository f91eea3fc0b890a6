import { BaseModel, type Source } from '../base-model';
import { Basket } from '../basket/basket';
import { withModels } from '../model-conversion';
import { Order } from './order';
import { STATUS_RECEIVED } from './order-status';
import { OrderSubmission } from '../payment/order-submission';
import { clockOffset } from '../stores/store-clock';
import { OffsetDate } from '../../util/time/offset-date';
import { serverNow } from '../../util/time/server-time';

/** Milliseconds after an order's time for which the guest may come back to it. */
const KEPT = 6 * 3_600_000;
/** The same for an order whose kitchen waits until the guest is there. */
const KEPT_WAITING = 24 * 3_600_000;

/** The order just placed in this session, for the confirmation page. */
export class LastSessionOrder extends BaseModel {
  basket: Basket | null = null;
  paymentData: OrderSubmission | null = null;
  orderResponse: Order | null = null;
  /** The signed-in guest who has paid: the order may outlive their session, but isn't for another guest. */
  guest?: string;

  constructor(source?: Source<LastSessionOrder>) {
    super();
    this.initialize(withModels(source, { basket: Basket, paymentData: OrderSubmission, orderResponse: Order }));
  }

  /** A guest without account has no "Log Out" to press: the next person at the device mustn't read where they live. */
  isLongOver(): boolean {
    const { timeplaced, readytime, restaurant, status } = this.orderResponse ?? {};
    const offset = clockOffset(restaurant ?? this.basket?.restaurant); // the answer to a payment names no store
    const times = [timeplaced, readytime].map((time) => OffsetDate.from(time, offset)?.valueOf() ?? 0);
    const due = Math.max(...times);
    return due > 0 && serverNow() - due > (status === STATUS_RECEIVED ? KEPT_WAITING : KEPT);
  }
}
