import { BaseModel, type Source } from '../base-model';

/** A new account, as the sign-up form asks for it. */
export class SignUp extends BaseModel {
  contactnumber?: string;
  emailaddress?: string;
  firstname?: string;
  lastname?: string;
  marketing_email_subscription = false;
  terms_and_conditions = false;
  password?: string;

  constructor(source?: Source<SignUp>) {
    super();
    this.initialize(source);
  }
}
