/*
 * Holds a gift card's balance with a success flag and a message; without a source it stands for a
 * failed lookup with balance 0.
 */
import { BaseModel, type Source } from '../base-model';

export class GiftCardBalance extends BaseModel {
  success = false;
  balance = 0;
  message = '';

  constructor(source?: Source<GiftCardBalance>) {
    super();
    this.initialize(source);
  }
}
