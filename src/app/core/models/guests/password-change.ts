/*
 * Holds the current and the new password of a password change.
 */
import { BaseModel, type Source } from '../base-model';

export class PasswordChange extends BaseModel {
  currentpassword?: string;
  newpassword?: string;

  constructor(source?: Source<PasswordChange>) {
    super();
    this.initialize(source);
  }
}
