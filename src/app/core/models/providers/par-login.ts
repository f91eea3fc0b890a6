/*
 * Carries either a code or an email with password; the type requires neither.
 */
import { BaseModel, type Source } from '../base-model';

export class ParLogin extends BaseModel {
  code?: string;
  email?: string;
  password?: string;

  constructor(source?: Source<ParLogin>) {
    super();
    this.initialize(source);
  }
}
