import { BaseModel, type Source } from '../base-model';

/** Stand-ins for card number and security code. */
export class PciTokens extends BaseModel {
  transactionId?: string;
  aliasCC?: string;
  aliasCVV?: string;

  constructor(source?: Source<PciTokens>) {
    super();
    this.initialize(source);
  }
}
