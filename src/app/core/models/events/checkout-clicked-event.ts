/*
 * Describes a press on checkout with the products concerned. `ProductPair` is named as the model
 * for `products`.
 */
import { BaseModel, type Source } from '../base-model';
import { withModels } from '../model-conversion';
import { ProductPair } from '../menu/product-pair';

export class CheckoutClickedEvent extends BaseModel {
  products?: ProductPair[];

  constructor(source?: Source<CheckoutClickedEvent>) {
    super();
    this.initialize(withModels(source, { products: ProductPair }));
  }
}
