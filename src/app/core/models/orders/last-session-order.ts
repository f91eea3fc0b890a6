import { BaseModel, type Source } from '../base-model';
import { Basket } from '../basket/basket';
import { withModels } from '../model-conversion';
import { Order } from './order';
import { OrderSubmission } from '../payment/order-submission';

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
}
