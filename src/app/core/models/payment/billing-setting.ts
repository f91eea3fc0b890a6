/*
 * Holds one name and its value; BillingScheme builds its `billingsettings` from these.
 */
import { BaseModel, type Source } from '../base-model';

export class BillingSetting extends BaseModel {
  name?: string;
  value?: string;

  constructor(source?: Source<BillingSetting>) {
    super();
    this.initialize(source);
  }
}
