import { BaseModel, type Source } from '../base-model';

/** The answer to adding a favourite store. */
export class FavoriteLocation extends BaseModel {
  id: number | null = null;
  name: string | null = null;

  constructor(source?: Source<FavoriteLocation>) {
    super();
    this.initialize(source);
  }
}
