/*
 * Carries one discount; the 0 covers an absent amount, while a null replaces it.
 */
import { BaseModel, type Source } from '../base-model';

export class Discount extends BaseModel {
  description: string | null = null;
  amount = 0;
  type: string | null = null;

  constructor(source?: Source<Discount>) {
    super();
    this.initialize(source);
  }
}
