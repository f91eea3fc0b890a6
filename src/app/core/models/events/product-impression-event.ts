/*
 * Describes a product shown to the guest within a list. The static names repeat `ProductList`
 * values for `list`, which is typed as plain text, so the compiler accepts other names there too.
 */
import { BaseModel, type Source } from '../base-model';
import { ProductList } from '../enumerations';
import { withModels } from '../model-conversion';
import { Product } from '../menu/product';

export class ProductImpressionEvent extends BaseModel {
  static readonly CAROUSEL = ProductList.Carousel;
  static readonly MENU = ProductList.Menu;
  static readonly RECOMMENDED = ProductList.Recommended;
  categoryProduct?: Product;
  list?: string;
  /** The list's name where `list` is absent. */
  item_list_name?: string;
  position?: number;

  constructor(source?: Source<ProductImpressionEvent>) {
    super();
    this.initialize(withModels(source, { categoryProduct: Product }));
  }
}
