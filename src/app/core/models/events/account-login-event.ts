import { BaseModel, type Source } from '../base-model';

export class AccountLoginEvent extends BaseModel {
  /** How the guest signed in: "email", "sso", or the service's name. */
  type?: string;
  success?: boolean;

  constructor(source?: Source<AccountLoginEvent>) {
    super();
    this.initialize(source);
  }
}
