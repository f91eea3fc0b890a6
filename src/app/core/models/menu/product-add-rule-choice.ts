/*
 * One choice within an add rule: its numbers and how many of it.
 */
import { BaseModel, type Source } from '../base-model';

export class ProductAddRuleChoice extends BaseModel {
  choiceid?: number;
  chainchoiceid?: number;
  quantity?: number;

  constructor(source?: Source<ProductAddRuleChoice>) {
    super();
    this.initialize(source);
  }
}
