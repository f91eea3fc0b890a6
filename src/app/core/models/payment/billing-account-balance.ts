/*
 * Holds a balance together with a success flag and a message; BillingAccount nests it.
 */
import { BaseModel, type Source } from '../base-model';

export class BillingAccountBalance extends BaseModel {
  balance?: number;
  success?: boolean;
  message?: string;

  constructor(source?: Source<BillingAccountBalance>) {
    super();
    this.initialize(source);
  }
}
