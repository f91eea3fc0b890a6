/*
 * Carries a sign-up and gives its two marketing consents shorter names.
 */
import { BaseModel, type Source } from './base-model';

export class CognitoSignUp extends BaseModel {
  quorva?: any;
  /** Answer of the check against robots. */
  response?: string;
  optin?: any;
  marketingsms?: any;

  constructor(source?: Source<CognitoSignUp>) {
    super();
    this.optin = source?.['marketing_email_subscription'];
    this.marketingsms = source?.['marketing_pn_subscription'];
    // Runs last, so an `optin` or `marketingsms` in the source itself wins.
    this.initialize(source);
  }
}
