/*
 * Carries a code or an email with password; nothing here checks which was given.
 */
import { BaseModel, type Source } from '../base-model';

export class SessionMLogin extends BaseModel {
  code?: string;
  email?: string;
  password?: string;

  constructor(source?: Source<SessionMLogin>) {
    super();
    this.initialize(source);
  }
}
