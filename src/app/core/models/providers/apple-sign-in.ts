import { BaseModel, type Source } from '../base-model';

/** Marks a sign-in with Apple; analytics tells it apart by this class. */
export class AppleSignIn extends BaseModel {
  /** Names come with the guest's first sign-in only. */
  user?: {
    first_name?: string | null;
    last_name?: string | null;
    external_source?: string;
    external_source_id?: string;
    authorization_code?: string;
  };
  /** What the app gave Apple to hand back. */
  state?: string;

  constructor(source?: Source<AppleSignIn>) {
    super();
    this.initialize(source);
  }
}
