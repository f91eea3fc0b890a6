/*
 * Pairs a tax with its label; both are null until a source gives them.
 */
import { BaseModel, type Source } from '../base-model';

export class TaxLine extends BaseModel {
  label: string | null = null;
  tax: number | null = null;

  constructor(source?: Source<TaxLine>) {
    super();
    this.initialize(source);
  }
}
