import { BaseModel, type Source } from './base-model';

/** Marks a sign-in with Apple; analytics tells it apart by this class. */
export class AppleSignIn extends BaseModel {
  constructor(source?: Source<AppleSignIn>) {
    super();
    this.initialize(source);
  }
}
