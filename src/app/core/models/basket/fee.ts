import { BaseModel, type Source } from '../base-model';

export class Fee extends BaseModel {
  description?: string;
  amount?: number;
  /** What the fee is for, at more length. */
  note?: string;

  constructor(source?: Source<Fee>) {
    super();
    this.initialize(source);
  }
}
