/*
 * Carries a sign-up whose fields, email and password included, sit under `user`.
 */
import { BaseModel, type Source } from './base-model';

export class SessionMSignUp extends BaseModel {
  user?: { email?: string; password?: string; [field: string]: any };

  constructor(source?: Source<SessionMSignUp>) {
    super();
    this.initialize(source);
  }
}
