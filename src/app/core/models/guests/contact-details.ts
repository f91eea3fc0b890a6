/*
 * Holds a guest's contact details as one optional text field.
 */
import { BaseModel, type Source } from '../base-model';

export class ContactDetails extends BaseModel {
  /** The phone number. */
  contactdetails?: string;

  constructor(source?: Source<ContactDetails>) {
    super();
    this.initialize(source);
  }
}
