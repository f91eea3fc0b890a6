import { type GroupValue, type OptionControl, childrenOf } from './form-controls';
import type { ProductForm } from './product-form';

/** The groups whose rules are broken, tested anew, each before those below it. Below a sound group nothing is looked at. */
export function brokenGroups(form: ProductForm, groups: OptionControl[]): GroupValue[] {
  return groups
    .filter((group) => !form.isValid(group))
    .flatMap((group) => [group.value as GroupValue, ...brokenGroups(form, groupsBelow(group))]);
}

/**
 * Where the guest still has to choose, as the form's last validation found it. Below a chosen option those groups stand in
 * place of the one that holds it. Hidden groups are left out: the guest can't do anything about them.
 */
export function groupsToMend(form: ProductForm, groups: OptionControl[]): GroupValue[] {
  return groups
    .filter((group) => !form.isHidden(group))
    .flatMap((group) => {
      const below = groupsToMend(form, groupsBelow(group));
      return below.length || !group.customErrors ? below : [group.value as GroupValue];
    });
}

/** Those of the group's chosen options. */
function groupsBelow(group: OptionControl): OptionControl[] {
  return childrenOf(group)
    .filter(({ value }) => value.selected)
    .flatMap(childrenOf);
}
