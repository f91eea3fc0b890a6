import { BaseModel, type Source } from '../base-model';

export class CognitoLogin extends BaseModel {
  code?: string;
  email?: string;
  password?: string;
  /** Answer of the check against robots. */
  response?: string;

  constructor(source?: Source<CognitoLogin>) {
    super();
    this.initialize(source);
  }
}
