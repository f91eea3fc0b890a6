import { BaseModel, type Source } from '../base-model';

/** Marketing choices; they travel in a profile's `quorva` block. */
export class SalesForceProfile extends BaseModel {
  emailOptIn?: boolean;
  smsOptIn?: boolean;
  /** "YYYY-MM-DD". */
  dob?: string;
  zipcode?: string;

  constructor(source?: Source<SalesForceProfile>) {
    super();
    this.initialize(source);
  }
}
