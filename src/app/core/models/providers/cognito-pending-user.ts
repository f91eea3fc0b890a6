import { BaseModel, type Source } from '../base-model';

/** A sign-up that still awaits its confirmation code. */
export class CognitoPendingUser extends BaseModel {
  confirmationCodeDestination?: string;

  constructor(source?: Source<CognitoPendingUser>) {
    super();
    this.initialize(source);
  }
}
