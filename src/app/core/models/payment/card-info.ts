/*
 * Describes a payment card by optional texts such as brand, issuer and country.
 */
import { BaseModel, type Source } from '../base-model';

export class CardInfo extends BaseModel {
  brand?: string;
  issuer?: string;
  type?: string;
  distinction?: string;
  country?: string;

  constructor(source?: Source<CardInfo>) {
    super();
    this.initialize(source);
  }
}
