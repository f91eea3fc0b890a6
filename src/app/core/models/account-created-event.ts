/*
 * Holds the outcome of creating an account, filled from whatever source the constructor is given.
 */
import { BaseModel, type Source } from './base-model';

export class AccountCreatedEvent extends BaseModel {
  /** "email" or "from_order". */
  type?: string;
  success?: boolean;
  profile?: any;

  constructor(source?: Source<AccountCreatedEvent>) {
    super();
    this.initialize(source);
  }
}
