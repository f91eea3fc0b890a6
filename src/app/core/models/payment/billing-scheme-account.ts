import { BaseModel, type Source } from '../base-model';
import { GiftCardBalance } from './gift-card-balance';
import { withModels } from '../model-conversion';

/** A saved account listed under a payment method. */
export class BillingSchemeAccount extends BaseModel {
  accountid?: string | number;
  accounttype?: string;
  cardtype?: string;
  cardsuffix?: string;
  description?: string;
  expiration?: string;
  removable = true;
  isdefault = true;
  balance?: GiftCardBalance;
  accountidstring?: string;

  constructor(source?: Source<BillingSchemeAccount>) {
    super();
    this.initialize(withAccountId(withModels(source, { balance: GiftCardBalance })));
  }
}

/** Long account numbers keep all their digits only as text. */
export function withAccountId(source: { accountidstring?: string } | null): object | null {
  return source?.accountidstring ? { ...source, accountid: source.accountidstring } : source;
}
