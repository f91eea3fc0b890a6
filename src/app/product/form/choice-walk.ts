// What the choices in a product's form come to: the line for the bag, and price and calories.
import { BasketProduct } from '../../core/models/basket/basket-product';
import { CostAndCalories } from '../../core/models/menu/cost-and-calories';
import { AddMethod } from '../../core/models/enumerations';
import { hasMetadata } from '../../core/models/menu/menu-metadata';
import type { Product } from '../../core/models/menu/product';
import { toUSD } from '../../core/util/numbers';
import type { GroupValue, OptionValue, ProductFormValue } from './form-controls';
import { isChosen } from './group-rules';

/** The chosen options with their groups, each followed by what is chosen below it. */
function* chosenOptions(groups: GroupValue[]): Generator<[OptionValue, GroupValue]> {
  for (const group of groups) {
    for (const option of group.options) {
      if (!isChosen(option)) continue;
      yield [option, group];
      yield* chosenOptions(option.modifiers);
    }
  }
}

/** The line as the ordering service takes it; of an edited one with its own id. */
export function bagLine(
  form: ProductFormValue,
  product: Product,
  line: BasketProduct | null,
  addMethod?: AddMethod,
): BasketProduct {
  return new BasketProduct({
    id: line ? line.id : product.id,
    productid: line ? (line.productId ?? line.productid) : product.id,
    quantity: form.quantity,
    specialinstructions: form.specialinstructions,
    recipient: form.recipient,
    ...(addMethod === AddMethod.CROSS_SELL && { isupsell: true }),
    choices: Array.from(chosenOptions(form.modifiers), ([{ id, quantity }]) => ({
      choiceid: id,
      quantity: Math.max(1, quantity),
    })),
  });
}

/** What the choices in the groups add to one product. Where sides come in halves, the menu gives the calories of a whole one. */
export function choiceTotals(groups: GroupValue[]): { cost: number; baseCalories: number; maxCalories: number } {
  const totals = { cost: 0, baseCalories: 0, maxCalories: 0 };
  for (const [option, group] of chosenOptions(groups)) {
    const count = option.quantity || 1;
    const part = hasMetadata(group.metadata, 'sides', 'half-whole') ? count / 2 : count;
    totals.cost += count * (option.cost ?? 0);
    totals.baseCalories += part * (option.basecalories || 0);
    totals.maxCalories += part * (option.maxcalories || option.basecalories || 0);
  }
  return totals;
}

/** For one of the product with its choices. */
export function totalsOf(groups: GroupValue[], product: Product): CostAndCalories {
  const added = choiceTotals(groups);
  return new CostAndCalories({
    cost: toUSD((product.cost ?? 0) + added.cost),
    baseCalories: product.basecalories + added.baseCalories,
    maxCalories: (product.maxcalories || product.basecalories) + added.maxCalories,
  });
}
