import { BaseModel, type Source } from '../base-model';
import { withModels } from '../model-conversion';
import { SavedProductDetails } from './saved-product-details';

/** A product as the guest likes it, saved to be ordered again at any store. */
export class SavedProduct extends BaseModel {
  name: string | null = null;
  datecreated: string | null = null;
  id: number | string | null = null;
  product: SavedProductDetails | null = null;

  constructor(source?: Source<SavedProduct>) {
    super();
    this.initialize(withModels(source, { product: SavedProductDetails }));
  }
}
