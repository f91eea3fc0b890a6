import { BaseModel, type Source } from '../base-model';

/** Running totals of a product while the guest chooses its options. */
export class CostAndCalories extends BaseModel {
  cost = 0;
  baseCalories = 0;
  maxCalories = 0;

  constructor(source?: Source<CostAndCalories>) {
    super();
    this.initialize(source);
  }
}
