/*
 * Holds the outcome of a profile update, filled from the constructor's optional source.
 */
import { BaseModel, type Source } from './base-model';

export class AccountUpdatedEvent extends BaseModel {
  type?: string;
  success?: boolean;
  profile?: any;

  constructor(source?: Source<AccountUpdatedEvent>) {
    super();
    this.initialize(source);
  }
}
