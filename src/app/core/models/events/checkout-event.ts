/*
 * Gathers the store, the order and the products of a checkout with its payment type. The three
 * nested fields get their model classes through `withModels`; `paymentType` is plain text and
 * passes as given.
 */
import { BaseModel, type Source } from '../base-model';
import { LastSessionOrder } from '../orders/last-session-order';
import { withModels } from '../model-conversion';
import { ProductPair } from '../menu/product-pair';
import { Restaurant } from '../stores/restaurant';

/** An order was placed. */
export class CheckoutEvent extends BaseModel {
  location?: Restaurant;
  lastSessionOrder?: LastSessionOrder;
  products?: ProductPair[];
  paymentType?: string;

  constructor(source?: Source<CheckoutEvent>) {
    super();
    this.initialize(
      withModels(source, { location: Restaurant, lastSessionOrder: LastSessionOrder, products: ProductPair }),
    );
  }
}
