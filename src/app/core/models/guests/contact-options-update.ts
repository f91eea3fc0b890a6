import { BaseModel, type Source } from '../base-model';

/** Contact choices as the settings form sends them. */
export class ContactOptionsUpdate extends BaseModel {
  followups = true;
  upsell = true;
  emailreceipts = true;
  optin?: boolean;

  constructor(source?: Source<ContactOptionsUpdate>) {
    super();
    this.initialize(source);
  }
}
