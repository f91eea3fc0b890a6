import { BaseModel, type Source } from '../base-model';
import { withModels } from '../model-conversion';

export class ParCardDetails extends BaseModel {
  /** The last four digits. */
  cc_4?: string;
  expiry_month?: string | number;
  /** In two digits. */
  expiry_year?: string | number;

  constructor(source?: Source<ParCardDetails>) {
    super();
    this.initialize(source);
  }
}

/** A saved card with which a guest pays by scan code. */
export class ParPaymentCard extends BaseModel {
  uuid = '';
  preferred = false;
  card_details = new ParCardDetails();

  constructor(source?: Source<ParPaymentCard>) {
    super();
    this.initialize(withModels(source, { card_details: ParCardDetails }));
    this.card_details ??= new ParCardDetails();
  }

  /** A card can be used through its expiry month. One whose date can't be read is left to the payment service. */
  isExpired(): boolean {
    const now = new Date();
    const thisYear = now.getFullYear() % 100;
    const year = Number(this.card_details.expiry_year || NaN);
    const month = Number(this.card_details.expiry_month || NaN);
    return thisYear > year || (thisYear === year && now.getMonth() + 1 > month);
  }

  getExpiryDescription(): string {
    const { expiry_month, expiry_year } = this.card_details;
    if (!expiry_month || !expiry_year) return '';
    return `${this.isExpired() ? 'Expired' : 'Expires'} ${expiry_month}/${expiry_year}`;
  }
}
