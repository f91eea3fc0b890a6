/*
 * Wraps the new guest's data in a `user` field, with the password next to the profile fields.
 */
import { BaseModel, type Source } from '../base-model';
import type { LoyaltySignUpUser } from './loyalty-sign-up-user';

export class PunchhSignUp extends BaseModel {
  user?: LoyaltySignUpUser;

  constructor(source?: Source<PunchhSignUp>) {
    super();
    this.initialize(source);
  }
}
