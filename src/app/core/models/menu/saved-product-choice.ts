import { BaseModel, type Source } from '../base-model';
import { withModels } from '../model-conversion';

/** One choice of a saved product, with the choices made below it. */
export class SavedProductChoice extends BaseModel {
  name: string | null = null;
  chainchoiceid: number | null = null;
  choices: SavedProductChoice[] | null = null;

  constructor(source?: Source<SavedProductChoice>) {
    super();
    this.initialize(withModels(source, { choices: SavedProductChoice }));
  }
}
