// What the choices in a product's form come to: the line for the bag, and price and calories.
import { BasketProduct } from '../../core/models/basket-product';
import { CostAndCalories } from '../../core/models/cost-and-calories';
import { AddMethod } from '../../core/models/enumerations';
import { hasMetadata } from '../../core/models/menu-metadata';
import type { Product } from '../../core/models/product';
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

/** For one of the product. Where sides come in halves, the menu gives the calories of a whole one. */
export function totalsOf(groups: GroupValue[], product: Product): CostAndCalories {
  let cost = product.cost ?? 0;
  let baseCalories = product.basecalories;
  let maxCalories = product.maxcalories || product.basecalories;
  for (const [option, group] of chosenOptions(groups)) {
    const count = option.quantity || 1;
    const part = hasMetadata(group.metadata, 'sides', 'half-whole') ? count / 2 : count;
    cost += count * (option.cost ?? 0);
    baseCalories += part * (option.basecalories || 0);
    maxCalories += part * (option.maxcalories || option.basecalories || 0);
  }
  return new CostAndCalories({ cost: toUSD(cost), baseCalories, maxCalories });
}
