/*
 * Holds one optional `user` record, which may carry extra fields of any name.
 */
import { BaseModel, type Source } from './base-model';

export class ParSignUp extends BaseModel {
  user?: { email?: string; password?: string; [field: string]: any };

  constructor(source?: Source<ParSignUp>) {
    super();
    this.initialize(source);
  }
}
