import { BaseModel, type Source } from '../base-model';

/**
 * What the guest answered to a question of the store, such as the colour of their car. The field labelled "timewanted" is
 * the app's own: it carries the scheduled time of a manual-fire order as ISO 8601 text.
 */
export class CustomFieldValue extends BaseModel {
  id = 0;
  label: string | null = null;
  value: string | null = null;
  isrequired = true;
  /** Where the field applies; the fields of curbside details contain "curbside". */
  scope: string | null = null;
  validationregex: string | null = null;

  constructor(source?: Source<CustomFieldValue>) {
    super();
    this.initialize(source);
  }
}
