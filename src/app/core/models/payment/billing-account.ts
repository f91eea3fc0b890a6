/*
 * Models a saved payment account, with its `balance` as a model and the text form of its id
 * preferred.
 */
import { BaseModel, type Source } from '../base-model';
import { BillingAccountBalance } from './billing-account-balance';
import { withAccountId } from './billing-scheme-account';
import { withModels } from '../model-conversion';

/** A card or another payment account that the guest has saved. */
export class BillingAccount extends BaseModel {
  accountid?: string | number;
  accounttype?: string;
  cardtype?: string;
  cardsuffix?: string;
  description?: string;
  removable?: boolean;
  expiration?: string;
  balance?: BillingAccountBalance;
  accountidstring?: string;
  isdefault = false;

  constructor(source?: Source<BillingAccount>) {
    super();
    // `withAccountId` puts a filled `accountidstring` in place of `accountid`: as a number,
    // 9007199254740993 would turn into 9007199254740992.
    this.initialize(withAccountId(withModels(source, { balance: BillingAccountBalance })));
  }
}
