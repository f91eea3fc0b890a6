import { BaseModel, type Source } from '../base-model';

/** An input that a payment method asks for. */
export class BillingFieldDefinition extends BaseModel {
  name?: string;
  type?: string;
  label?: string;
  minlength = 0;
  maxlength = 0;
  isMandatory = true;

  constructor(source?: Source<BillingFieldDefinition>) {
    super();
    this.initialize(source);
  }
}
