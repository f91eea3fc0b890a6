import { BaseModel, type Source } from '../base-model';

/** A question that a store asks with an order. */
export class RestaurantCustomField extends BaseModel {
  id = 0;
  label: string | null = null;
  validationregex: string | null = null;
  qualificationcriteria: string | null = null;
  required = false;

  constructor(source?: Source<RestaurantCustomField>) {
    super();
    this.initialize(source);
  }
}
