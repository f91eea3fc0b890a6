import { BaseModel, type Source } from '../base-model';

export class LocationSearchedEvent extends BaseModel {
  /** "delivery" on the delivery tab, else what the guest typed. */
  term?: string;
  /** "delivery" or "pickup". */
  orderType?: string;

  constructor(source?: Source<LocationSearchedEvent>) {
    super();
    this.initialize(source);
  }
}
