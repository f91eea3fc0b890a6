/*
 * Describes a view of the cart with its products. `withModels` is told to read `products` as
 * `ProductPair` records.
 */
import { BaseModel, type Source } from '../base-model';
import { withModels } from '../model-conversion';
import { ProductPair } from '../menu/product-pair';

export class CartViewedEvent extends BaseModel {
  products?: ProductPair[];

  constructor(source?: Source<CartViewedEvent>) {
    super();
    this.initialize(withModels(source, { products: ProductPair }));
  }
}
