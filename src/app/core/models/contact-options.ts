/*
 * Copies the guest's contact choices, turning flags sent as text into booleans.
 */
import { BaseModel, type Source } from './base-model';

/** How the guest wants to be written to. */
export class ContactOptions extends BaseModel {
  followups = true;
  upsell = true;
  emailreceipts = true;
  optin?: boolean;
  sms_opt_in?: any;

  constructor(source?: Source<ContactOptions>) {
    super();
    if (!source) return;
    const copy: Record<string, any> = { ...source };
    // The text "false" would count as true in a condition; other values pass unchanged.
    for (const name of ['emailreceipts', 'optin']) {
      if (copy[name] === 'true' || copy[name] === 'false') copy[name] = copy[name] === 'true';
    }
    this.initialize(copy);
  }
}
