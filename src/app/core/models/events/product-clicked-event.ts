/*
 * Describes a click on a product, with the list it stood in and its position there. The static
 * names repeat `ProductList` values, so that callers can fill `list` from this class.
 */
import { BaseModel, type Source } from '../base-model';
import { ProductList } from '../enumerations';
import { withModels } from '../model-conversion';
import { Product } from '../menu/product';

export class ProductClickedEvent extends BaseModel {
  static readonly CAROUSEL = ProductList.Carousel;
  static readonly MENU = ProductList.Menu;
  static readonly RECOMMENDED = ProductList.Recommended;
  static readonly FEATURED = ProductList.Featured;
  categoryProduct?: Product;
  list?: string;
  position?: number;

  constructor(source?: Source<ProductClickedEvent>) {
    super();
    this.initialize(withModels(source, { categoryProduct: Product }));
  }
}
