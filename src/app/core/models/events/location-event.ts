import { BaseModel, type Source } from '../base-model';

/** An event at a store, all fields as the API gives them. */
export class LocationEvent extends BaseModel {
  constructor(source?: Source<LocationEvent>) {
    super();
    this.initialize(source);
  }
}
