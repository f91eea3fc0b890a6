/*
 * Wraps the new guest's data in a `user` field, named as LoyaltySignUpUser has it.
 */
import { BaseModel, type Source } from '../base-model';
import type { LoyaltySignUpUser } from './loyalty-sign-up-user';

export class ParSignUp extends BaseModel {
  user?: LoyaltySignUpUser;

  constructor(source?: Source<ParSignUp>) {
    super();
    this.initialize(source);
  }
}
