import { BaseModel, type Source } from '../base-model';

/** One tip on offer: its percentage (or label) and what that is of the basket's subtotal. */
export class TipOption extends BaseModel {
  key: number | string | null = null;
  value: number | null = null;

  constructor(source?: Source<TipOption>) {
    super();
    this.initialize(source);
  }
}
