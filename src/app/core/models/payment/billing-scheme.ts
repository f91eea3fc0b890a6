/*
 * Describes a payment method together with its settings, inputs and saved accounts, whose entries
 * the constructor rebuilds as models.
 */
import { BaseModel, type Source } from '../base-model';
import { BillingFieldDefinition } from './billing-field-definition';
import { BillingSchemeAccount } from './billing-scheme-account';
import { BillingSetting } from './billing-setting';
import { withModels } from '../model-conversion';

/** A payment method that a store accepts for a basket. */
export class BillingScheme extends BaseModel {
  id?: number;
  name?: string;
  /** "creditcard", "giftcard", "payinstore" and others. */
  type?: string;
  cancheckbalance = true;
  supportsfulladdresscollection = true;
  supportssaveonfile = true;
  billingsettings: BillingSetting[] = [];
  fields: BillingFieldDefinition[] = [];
  accounts: BillingSchemeAccount[] = [];

  constructor(source?: Source<BillingScheme>) {
    super();
    // Each account goes through the constructor of BillingSchemeAccount, which prefers the text
    // form of its id. `withModels` leaves a null list null and doesn't turn it into an empty one.
    this.initialize(
      withModels(source, {
        billingsettings: BillingSetting,
        fields: BillingFieldDefinition,
        accounts: BillingSchemeAccount,
      }),
    );
  }
}
