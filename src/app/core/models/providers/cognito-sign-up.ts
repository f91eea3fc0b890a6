/*
 * Holds the data of a new account and translates two marketing choices from the names that sign-up
 * forms of the loyalty kind use.
 */
import { BaseModel, type Source } from '../base-model';
import type { SalesForceProfile } from './sales-force-profile';

interface MarketingChoices {
  marketing_email_subscription: boolean;
  marketing_pn_subscription: boolean;
}

export class CognitoSignUp extends BaseModel {
  quorva?: SalesForceProfile;
  /** Answer of the check against robots. */
  response?: string;
  optin?: boolean;
  marketingsms?: boolean;

  constructor(source?: Source<CognitoSignUp> & Partial<MarketingChoices>) {
    super();
    // Both are set before initialize, so that optin or marketingsms in the source itself has the
    // last word.
    this.optin = source?.marketing_email_subscription;
    this.marketingsms = source?.marketing_pn_subscription;
    this.initialize(source);
  }
}
