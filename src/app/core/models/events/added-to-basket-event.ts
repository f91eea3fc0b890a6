/*
 * Describes a product put into the basket, both as the menu product and as the basket line. The
 * constructor names the model class of each nested record before the source reaches `initialize`.
 */
import { BaseModel, type Source } from '../base-model';
import { BasketProduct } from '../basket/basket-product';
import type { AddMethod } from '../enumerations';
import { withModels } from '../model-conversion';
import { Product } from '../menu/product';

export class AddedToBasketEvent extends BaseModel {
  categoryProduct?: Product;
  basketProduct?: BasketProduct;
  /** The lines of a re-created order carry its origin here. */
  addMethod?: AddMethod | string;

  constructor(source?: Source<AddedToBasketEvent>) {
    super();
    this.initialize(withModels(source, { categoryProduct: Product, basketProduct: BasketProduct }));
  }
}
