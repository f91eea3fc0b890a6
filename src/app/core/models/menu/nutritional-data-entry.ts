import { BaseModel, type Source } from '../base-model';

/** One line of a product's nutrition table, as the menu's metadata gives it. */
export class NutritionalDataEntry extends BaseModel {
  constructor(source?: Source<NutritionalDataEntry>) {
    super();
    this.initialize(source);
  }
}
