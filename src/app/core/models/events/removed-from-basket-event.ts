/*
 * Describes a product taken out of the basket, as the menu product and as the basket line. Both
 * nested records get their model classes before `initialize` receives them.
 */
import { BaseModel, type Source } from '../base-model';
import { BasketProduct } from '../basket/basket-product';
import { withModels } from '../model-conversion';
import { Product } from '../menu/product';

export class RemovedFromBasketEvent extends BaseModel {
  categoryProduct?: Product;
  basketProduct?: BasketProduct;
  /** Set when the whole line was removed. */
  cost?: number;

  constructor(source?: Source<RemovedFromBasketEvent>) {
    super();
    this.initialize(withModels(source, { categoryProduct: Product, basketProduct: BasketProduct }));
  }
}
