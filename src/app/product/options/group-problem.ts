import { isHiddenGroup } from '../../core/models/menu/menu-metadata';
import { type GroupValue, type OptionControl, childrenOf } from '../form/form-controls';
import { brokenRules } from '../form/group-rules';

/** Why a group stops the add: a key of the text table, and what fills its placeholders. */
export interface GroupProblem {
  key: string;
  params?: { count?: number; name?: string };
}

/** Null for a group whose rules hold, and for one below an option that isn't chosen. */
export function groupProblem(group: OptionControl): GroupProblem | null {
  const value: GroupValue = group.value;
  const broken = group.parent?.parent?.value.selected ? brokenRules(value) : null;
  if (!broken) return null;
  const problem = (name: string, count?: number) => ({ key: `Common.Labels.${name}`, params: { count } });
  if (broken.minSelects) return problem('choose_at_least', value.minselects);
  if (broken.noSelection) return problem('required_modifier');
  if (broken.minAggregateQuantity) return problem('choose_at_least', value.minaggregatequantity);
  if (broken.maxSelects) return problem('choose_at_most', value.maxselects);
  if (broken.maxAggregateQuantity) return problem('choose_at_most', value.maxaggregatequantity);
  return broken.minChoiceQuantity
    ? problem('choose_at_least_each', value.minchoicequantity)
    : problem('choose_at_most_each', value.maxchoicequantity);
}

/** For a group whose options keep their own choices out of sight: names the chosen one that is incomplete. */
export function problemBelow(group: OptionControl): GroupProblem | null {
  const isIncomplete = (below: OptionControl) =>
    !isHiddenGroup(below.value) && (groupProblem(below) ?? problemBelow(below));
  const option = childrenOf(group).find((each) => each.value.selected && childrenOf(each).some(isIncomplete));
  return option ? { key: 'Common.Labels.choices_missing_for', params: { name: option.value.name } } : null;
}
