import { BaseModel, type Source } from '../base-model';

/** What guests read about a product that must be ordered alone. */
export class ExclusiveInfo extends BaseModel {
  description?: string;
  timeInfo?: string;

  constructor(source?: Source<ExclusiveInfo>) {
    super();
    this.initialize(source);
  }
}
