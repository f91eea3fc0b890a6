import { BaseModel, type Source } from '../base-model';
import { withModels } from '../model-conversion';
import { ProductAddRuleChoice } from './product-add-rule-choice';

/** A product that comes along when another one is ordered. */
export class ProductAddRule extends BaseModel {
  chainproductid?: number;
  /** Filled in once the store's menu is known. */
  productid?: number;
  quantity?: number;
  choices?: ProductAddRuleChoice[];

  constructor(source?: Source<ProductAddRule>) {
    super();
    this.initialize(withModels(source, { choices: ProductAddRuleChoice }));
  }
}
