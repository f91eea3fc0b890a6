import { BasketChoice } from '../../core/models/basket/basket-choice';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import type { OptionGroup } from '../../core/models/menu/option-group';
import { type GroupValue, type OptionControl, childrenOf } from '../../product/form/form-controls';
import type { ProductForm } from '../../product/form/product-form';

/** A choice of a single item: the option, and how much of it ("Extra") or its own name. */
export interface SingleChoice {
  optionid: unknown;
  name?: string;
}

/** Choices that say how much of the option before them. */
const LEVELS = ['Regular', 'None', 'Extra', 'Add', 'Sub'];

/** The choices of a form, an option before what is chosen below it: the order of a line in the bag. */
export function buildBasketOptions(groups: GroupValue[]): BasketChoice[] {
  return groups
    .flatMap((group) => group.options.filter(({ selected, quantity }) => selected || quantity))
    .flatMap(({ id, name, modifiers }) => [
      new BasketChoice({ choiceid: id, name }),
      ...buildBasketOptions(modifiers ?? []),
    ]);
}

/** What a line holds, each option with its level; what the guest wants none of is left out. */
export function buildChoicesDisplay({ choices }: Pick<BasketProduct, 'choices'>): SingleChoice[] {
  const idOf = (choice: BasketProduct['choices'][0]) => choice.optionid ?? choice.choiceid;
  if (choices?.length === 1) return [{ optionid: idOf(choices[0]), name: choices[0].name }];
  return (choices ?? []).flatMap((choice, index) => {
    const next = choices[index + 1]?.name ?? '';
    if (LEVELS.includes(choice.name ?? '') || next === 'None') return [];
    return { optionid: idOf(choice), name: LEVELS.includes(next) ? next : choice.name };
  });
}

/** The chain's ids of the chosen options and levels: those are the same in the combo. */
export function chosenOptions(groups: OptionGroup[], choices: SingleChoice[]): Set<unknown> {
  const chosen = new Set<unknown>();
  for (const option of groups.flatMap((group) => group.options ?? [])) {
    const below = option.modifiers ?? [];
    const choice = choices.find(({ optionid }) => String(optionid) === String(option.id));
    if (choice) {
      const level = below.flatMap((group) => group.options ?? []).find(({ name }) => name === choice.name);
      chosen.add(option.chainoptionid).add(level?.chainoptionid);
    }
    for (const id of chosenOptions(below, choices)) chosen.add(id);
  }
  chosen.delete(undefined);
  return chosen;
}

/** Chooses the same options in the groups of a combo. A group that needs a choice and gets none keeps its own. */
export function takeOver(form: ProductForm, groups: OptionControl[], chosen: Set<unknown>): void {
  for (const group of groups.filter((control) => !form.isHidden(control))) {
    const options = childrenOf(group);
    let wanted = options.filter(({ value }) => chosen.has(value.chainoptionid));
    if (!wanted.length && options[0]?.value.name === 'None') wanted = [options[0]];
    if (!wanted.length && form.isRequired(group)) continue;
    const drop = () => {
      for (const option of options)
        if (option.value.selected && !wanted.includes(option)) option.patchValue({ selected: false, quantity: 0 });
    };
    drop(); // first, since a full group takes no more
    for (const option of wanted) if (!option.value.selected) option.patchValue({ selected: true, quantity: 1 });
    drop(); // and again, since a group that needs a choice has kept its last one until now
    for (const option of wanted) takeOver(form, childrenOf(option), chosen);
  }
}
