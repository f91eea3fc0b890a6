/*
 * Keeps the name, recipient, instructions and quantity of a saved product, with a quantity of one
 * to start from. The constructor rebuilds `choices` as SavedProductChoice models, which convert
 * the choices nested below them in the same way.
 */
import { BaseModel, type Source } from '../base-model';
import { withModels } from '../model-conversion';
import { SavedProductChoice } from './saved-product-choice';

export class SavedProductDetails extends BaseModel {
  name: string | null = null;
  chainproductid: number | null = null;
  recipient: string | null = null;
  specialinstructions: string | null = null;
  quantity = 1;
  choices: SavedProductChoice[] | null = null;

  constructor(source?: Source<SavedProductDetails>) {
    super();
    this.initialize(withModels(source, { choices: SavedProductChoice }));
  }
}
