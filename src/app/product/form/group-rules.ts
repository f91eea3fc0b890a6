// What the ordering service allows a guest to choose of one option group.
import { hasMetadata } from '../../core/models/menu/menu-metadata';
import type { MetadataEntry } from '../../core/models/menu/metadata-entry';
import type { GroupErrors, GroupRules, GroupValue } from './form-controls';

/** The metadata of groups whose choices share the portions out, so that each needs one only. */
const SHARED = [
  ['sides', 'half-whole'],
  ['sides', 'half-side'],
  ['distribute', 'auto'],
] as const;

/** What the guest has chosen of one option. A radio button writes 1 for true. */
export interface Choice {
  selected: boolean | number;
  quantity: number;
}

export const isChosen = ({ selected, quantity }: Choice): boolean => !!selected || quantity > 0;

export const isRequired = ({ mandatory, minselects }: Pick<GroupRules, 'mandatory' | 'minselects'>): boolean =>
  !!mandatory || minselects > 0;

/** One option can be taken several times. */
export const takesQuantities = (rules: GroupRules): boolean => rules.supportschoicequantities > 0;

/** An upper limit of 0, or none, is no limit. */
export const exceeds = (quantity: number, limit: number | null): boolean => !!limit && quantity > limit;

export const totalQuantity = (options: Choice[]): number => options.reduce((sum, { quantity }) => sum + quantity, 0);

/** A new choice takes the place of the one before. */
export function holdsOneChoice(rules: GroupRules): boolean {
  const { mandatory, minselects, maxselects } = rules;
  if (maxselects === 1) return true;
  return !!mandatory && !takesQuantities(rules) && !(minselects > 1 || maxselects > 1);
}

/**
 * Whether nothing more can be chosen before something is given up. Where a new choice replaces the one before and the group
 * needs one, that is never so: the guest could not change their mind.
 */
export function isFull(rules: GroupRules & { metadata?: MetadataEntry[] | null }, options: Choice[]): boolean {
  if (holdsOneChoice(rules) && isRequired(rules)) return false;
  const { metadata, maxselects, maxaggregatequantity, minchoicequantity } = rules;
  const chosen = options.filter(isChosen).length;
  if (exceeds(chosen + 1, maxselects)) return true;
  if (!takesQuantities(rules)) return false;
  const sharesOut = SHARED.some(([key, value]) => hasMetadata(metadata, key, value));
  return exceeds(sharesOut ? chosen + 1 : totalQuantity(options) + (minchoicequantity || 1), maxaggregatequantity);
}

/** Whether no choice can grow, since the portions are used up. Half a side grows at the cost of another one. */
export const isUsedUp = ({ metadata, options, maxaggregatequantity }: GroupValue): boolean =>
  !hasMetadata(metadata, 'sides', 'half-side') && exceeds(totalQuantity(options) + 1, maxaggregatequantity);

/** The rules that the choices break, null when they break none. */
export function brokenRules(group: GroupValue): GroupErrors | null {
  const { minselects, maxselects, options } = group;
  const chosen = options.filter(isChosen).length;
  const errors: GroupErrors = {};
  if (isRequired(group) && !chosen) errors.noSelection = true;
  if (minselects > 1 && chosen < minselects) errors.minSelects = group;
  if (maxselects > 0 && chosen > maxselects) errors.maxSelects = group;
  if (takesQuantities(group)) {
    const total = totalQuantity(options);
    const { minchoicequantity, maxchoicequantity, minaggregatequantity, maxaggregatequantity } = group;
    if (options.some(({ quantity }) => exceeds(quantity, maxchoicequantity))) errors.maxChoiceQuantity = group;
    if (options.some(({ quantity }) => quantity > 0 && quantity < minchoicequantity)) errors.minChoiceQuantity = group;
    if (exceeds(total, maxaggregatequantity)) errors.maxAggregateQuantity = group;
    if (total < minaggregatequantity) errors.minAggregateQuantity = group;
  }
  return Object.keys(errors).length ? errors : null;
}

/** The number that the group's label names. */
export function mostChoices(group: GroupValue): number {
  const { minselects, maxselects, maxaggregatequantity, options } = group;
  if (maxselects > 0) return maxselects;
  if (holdsOneChoice(group) || (isRequired(group) && !(minselects > 0))) return 1;
  return maxaggregatequantity || options.length;
}
