import { BasketChoice } from '../../core/models/basket/basket-choice';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import type { Category } from '../../core/models/menu/category';
import { COMBOS, comboOf } from '../../core/models/menu/combo-twin';
import type { Menu } from '../../core/models/menu/menu';
import { hasMetadata } from '../../core/models/menu/menu-metadata';
import type { OptionGroup } from '../../core/models/menu/option-group';
import type { Product } from '../../core/models/menu/product';
import type { Restaurant } from '../../core/models/stores/restaurant';

/** What the card shows of a line besides the line itself. */
export interface BasketRowView {
  menuProduct: Product | null;
  menuCategory: Category | null;
  choiceSlots: BasketChoice[];
  /** The line on its product's page. */
  editLink: string[] | null;
  /** The same sandwich as a meal. */
  showCombo: boolean;
  comboProduct: Product | null;
  comboLink: string[] | null;
}

/** Amounts that belong to the choice before them. */
const AMOUNTS = ['Regular', 'None', 'Extra', 'Add', 'Sub'];
const EXTRA_CHILI = 'Add Chili';

/** Ids of the options that the menu chooses by itself, for the kitchen or the till. */
export function unseenOptions(groups: OptionGroup[]): string[] {
  return groups.flatMap((group) =>
    group.options.flatMap(({ id, modifiers }) => [
      ...(group.isHidden() ? [String(id)] : []),
      ...unseenOptions(modifiers ?? []),
    ]),
  );
}

/** The choices in the words of a guest: an amount joins the choice that it belongs to, and what they left out isn't named. */
export function shownChoices(line: BasketProduct, unseen: string[] = []): BasketChoice[] {
  const isCombo = [COMBOS, 'kids-combos'].includes(line.categoryProduct?.category_slug ?? '');
  const choices = (line.choices ?? [])
    .slice(isCombo ? 1 : 0) // the first choice of a combo is the combo itself
    .filter(({ optionid }) => !unseen.includes(String(optionid)));
  if (choices.length === 1 && choices[0].name) return choices;

  const shown: BasketChoice[] = [];
  for (let index = 0; index < choices.length; index++) {
    const choice = choices[index];
    const { name = '' } = choice;
    const next = choices[index + 1]?.name;
    if (!name || AMOUNTS.includes(name)) continue;
    if (name === EXTRA_CHILI && next === EXTRA_CHILI) {
      shown.push(renamed(choice, `${EXTRA_CHILI} (Extra)`));
      index++;
    } else if (name.toLowerCase() === 'chili' && next?.toLowerCase() === 'extra') {
      shown.push(choice);
      index++;
    } else if (next === 'Extra') {
      shown.push(renamed(choice, `${name} Extra`));
    } else if (next !== 'None') {
      shown.push(choice);
    }
  }
  return shown;
}

/** Utensils are chosen apart from the food and aren't listed; but what costs money always is. */
export function isHiddenInBag(line: BasketProduct, category: Category | null): boolean {
  if (line.totalcost) return false;
  const name = line.name ?? '';
  return hasMetadata(category?.metadata, 'display', 'hidden') || name.includes('cutlery') || name.includes('green');
}

export function rowView(
  line: BasketProduct,
  menuProduct: Product | null,
  menuCategory: Category | null,
  menu: Menu | null,
  store: Restaurant | null,
  unseen?: string[],
): BasketRowView {
  const link = (...path: (string | number | null | undefined)[]) =>
    store?.slug && path.every(Boolean) ? ['/location', store.slug, 'menu', ...path.map(String)] : null;
  const comboProduct = (store?.slug && comboOf(menuProduct, menuCategory, menu)) || null;
  return {
    menuProduct,
    menuCategory,
    choiceSlots: shownChoices(line, unseen),
    editLink: link(menuCategory?.slug, menuProduct?.slug, line.id),
    showCombo: !!comboProduct,
    comboProduct,
    comboLink: comboProduct && link(COMBOS, comboProduct.slug),
  };
}

function renamed(choice: BasketChoice, name: string): BasketChoice {
  return new BasketChoice({ ...choice, name });
}
