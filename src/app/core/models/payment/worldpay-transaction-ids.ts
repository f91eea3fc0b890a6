/*
 * Carries a transaction id and an order id as optional texts, with no defaults.
 */
import { BaseModel, type Source } from '../base-model';

export class WorldpayTransactionIds extends BaseModel {
  transactionId?: string;
  orderId?: string;

  constructor(source?: Source<WorldpayTransactionIds>) {
    super();
    this.initialize(source);
  }
}
