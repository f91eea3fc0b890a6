/*
 * Describes the cancelling of an order. `orderResponse` is named as an `Order` for `withModels`
 * before the fields are set.
 */
import { BaseModel, type Source } from '../base-model';
import { withModels } from '../model-conversion';
import { Order } from '../orders/order';

export class OrderCancelledEvent extends BaseModel {
  orderResponse?: Order;

  constructor(source?: Source<OrderCancelledEvent>) {
    super();
    this.initialize(withModels(source, { orderResponse: Order }));
  }
}
