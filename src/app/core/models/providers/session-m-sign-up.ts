/*
 * Wraps the new guest's data in a `user` field, as the other loyalty sign-ups do.
 */
import { BaseModel, type Source } from '../base-model';
import type { LoyaltySignUpUser } from './loyalty-sign-up-user';

export class SessionMSignUp extends BaseModel {
  user?: LoyaltySignUpUser;

  constructor(source?: Source<SessionMSignUp>) {
    super();
    this.initialize(source);
  }
}
