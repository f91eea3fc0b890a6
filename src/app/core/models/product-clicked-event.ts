/*
 * Describes a click on a product: which product, in which list and at which position. The
 * constants offer names for places that show products, but `list` accepts other texts too.
 * withModels makes the product a Product model.
 */
import { BaseModel, type Source } from './base-model';
import { withModels } from './model-conversion';
import { Product } from './product';

export class ProductClickedEvent extends BaseModel {
  static readonly CAROUSEL = 'Homepage Featured Carousel';
  static readonly MENU = 'Menu Category Page';
  static readonly RECOMMENDED = 'Cart Recommended Additions';
  static readonly FEATURED = 'Featured Item Menu Carousel';
  categoryProduct?: Product;
  list?: string;
  position?: number;

  constructor(source?: Source<ProductClickedEvent>) {
    super();
    this.initialize(withModels(source, { categoryProduct: Product }));
  }
}
