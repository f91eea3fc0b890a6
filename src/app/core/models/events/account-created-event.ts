import { BaseModel, type Source } from '../base-model';
import type { User } from '../guests/user';

export class AccountCreatedEvent extends BaseModel {
  /** "email" or "from_order". */
  type?: string;
  success?: boolean;
  profile?: Partial<User> | null;
  /** Where the guest gave their consents, for analytics. */
  origin?: string;

  constructor(source?: Source<AccountCreatedEvent>) {
    super();
    this.initialize(source);
  }
}
