import { BaseModel, type Source } from '../base-model';
import { BasketProduct } from '../basket/basket-product';
import { copyOf } from '../model-conversion';
import { Product } from './product';

/** A line of the bag beside the product of the menu that it came from; an empty product when the menu no longer has it. */
export class ProductPair extends BaseModel {
  categoryProduct: Product;
  basketProduct: BasketProduct;

  constructor(source?: Source<ProductPair>) {
    super();
    const { categoryProduct, basketProduct } = copyOf(source);
    this.categoryProduct = categoryProduct instanceof Product ? categoryProduct : new Product(categoryProduct);
    this.basketProduct = basketProduct instanceof BasketProduct ? basketProduct : new BasketProduct(basketProduct);
  }
}
