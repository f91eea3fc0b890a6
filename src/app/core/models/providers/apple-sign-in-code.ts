import { BaseModel, type Source } from '../base-model';

/** Marks a sign-in with an Apple authorisation code. */
export class AppleSignInCode extends BaseModel {
  constructor(source?: Source<AppleSignInCode>) {
    super();
    this.initialize(source);
  }
}
