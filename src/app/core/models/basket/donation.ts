/*
 * Carries one donation, whose amount stays undefined if the source has none.
 */
import { BaseModel, type Source } from '../base-model';

export class Donation extends BaseModel {
  amount?: number;

  constructor(source?: Source<Donation>) {
    super();
    this.initialize(source);
  }
}
