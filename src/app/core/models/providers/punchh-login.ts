/*
 * Carries a code or an email with password, all of them optional.
 */
import { BaseModel, type Source } from '../base-model';

export class PunchhLogin extends BaseModel {
  code?: string;
  email?: string;
  password?: string;

  constructor(source?: Source<PunchhLogin>) {
    super();
    this.initialize(source);
  }
}
