/*
 * Holds the guest's contact choices, three of them on by default.
 */
import { BaseModel, type Source } from '../base-model';

/** How the guest wants to be written to. */
export class ContactOptions extends BaseModel {
  followups = true;
  upsell = true;
  emailreceipts = true;
  optin?: boolean;
  sms_opt_in?: boolean;

  constructor(source?: Source<ContactOptions>) {
    super();
    if (!source) return;
    const copy = { ...source };
    // These two may come as text, and 'false' as text would count as true. Other values stay as
    // they are.
    for (const name of ['emailreceipts', 'optin'] as const) {
      if (copy[name] === 'true' || copy[name] === 'false') copy[name] = copy[name] === 'true';
    }
    this.initialize(copy);
  }
}
