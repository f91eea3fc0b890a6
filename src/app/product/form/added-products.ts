/*
 * Tops the basket up to the quantity that a rule asks for. The rule's chain ids are first
 * translated into the product and option ids of the given menu, then matching lines are counted,
 * and only the shortfall is added.
 */
import type { Basket } from '../../core/models/basket/basket';
import type { Menu } from '../../core/models/menu/menu';
import { findOptionByProperty, findProductByProperty } from '../../core/models/menu/menu-search';
import type { ProductAddRule } from '../../core/models/menu/product-add-rule';
import type { ProductService } from '../../core/services/product-service';
import type { AppStateActions } from '../../core/state/actions/app-state-actions';

/** Adds a product that comes along with another, such as crackers with a chili, unless the bag holds enough of it already. */
export async function addAlong(
  rule: ProductAddRule,
  basket: Basket,
  menu: Menu,
  appStateActions: AppStateActions,
  productService: ProductService,
): Promise<void> {
  const product = findProductByProperty('chainproductid', rule.chainproductid, menu);
  if (!product) return;
  const groups = await appStateActions.getModifiers(basket.restaurant ?? menu.restaurant!, product, false);
  const choices = (rule.choices ?? []).flatMap(({ chainchoiceid, quantity }) => {
    const option = findOptionByProperty('chainoptionid', chainchoiceid, groups);
    return option ? [{ choiceid: option.id, quantity }] : []; // this store doesn't offer it
  });
  // A line counts when it has all the rule's choices, even with others besides; without choices to
  // match, every line of the product counts. Ids are compared as strings, so 5 and "5" are equal.
  const held = productService
    .findProductInstancesInBasket(product, basket)
    .filter((line) =>
      choices.every(({ choiceid }) => line.choices.some((choice) => String(choice.choiceid) === String(choiceid))),
    )
    .reduce((sum, { quantity }) => sum + Number(quantity), 0);
  // With 3 asked for and 2 held, 1 is added; with 4 held the result is -1 and the basket stays as
  // it is.
  const quantity = rule.quantity! - held;
  if (quantity > 0) await appStateActions.addToBasket([{ productid: product.id, quantity, choices }]);
}
