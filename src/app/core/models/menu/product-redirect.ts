import { BaseModel, type Source } from '../base-model';

/** The product to open once the guest has chosen a store. */
export class ProductRedirect extends BaseModel {
  category_slug: string | null = null;
  product_slug: string | null = null;

  constructor(source?: Source<ProductRedirect>) {
    super();
    this.initialize(source);
  }
}
