import { BaseModel, type Source } from '../base-model';
import type { User } from '../guests/user';

export class AccountUpdatedEvent extends BaseModel {
  type?: string;
  success?: boolean;
  profile?: Partial<User> | null;
  /** Where the guest gave their consents, for analytics. */
  origin?: string;

  constructor(source?: Source<AccountUpdatedEvent>) {
    super();
    this.initialize(source);
  }
}
