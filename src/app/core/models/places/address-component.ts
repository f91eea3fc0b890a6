import { BaseModel, type Source } from '../base-model';

/** One component of the Google geocoder's answer. */
export class AddressComponent extends BaseModel {
  long_name?: string;
  short_name?: string;
  types?: string[];

  constructor(source?: Source<AddressComponent>) {
    super();
    this.initialize(source);
  }
}
