import { BaseModel, type Source } from '../base-model';

/** Sign-in with e-mail address and password. */
export class Login extends BaseModel {
  login?: string;
  password?: string;

  constructor(source?: Source<Login>) {
    super();
    this.initialize(source);
  }
}
