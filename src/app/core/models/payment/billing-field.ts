import { BaseModel, type Source } from '../base-model';

/** A named value sent with a payment, such as a gift card's number. */
export class BillingField extends BaseModel {
  name?: string;
  value?: string;

  constructor(source?: Source<BillingField>) {
    super();
    this.initialize(source);
  }
}
