/*
 * Describes a view of one product and the list it belongs to. `categoryProduct` is named as a
 * `Product` for `withModels`.
 */
import { BaseModel, type Source } from '../base-model';
import { withModels } from '../model-conversion';
import { Product } from '../menu/product';

export class ProductViewedEvent extends BaseModel {
  categoryProduct?: Product;
  list?: string;

  constructor(source?: Source<ProductViewedEvent>) {
    super();
    this.initialize(withModels(source, { categoryProduct: Product }));
  }
}
