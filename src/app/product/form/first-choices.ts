// What is chosen of an option group when a product opens.
import type { BasketProduct } from '../../core/models/basket/basket-product';
import type { MenuImage } from '../../core/models/menu/menu-details';
import { isHiddenGroup } from '../../core/models/menu/menu-metadata';
import type { MetadataEntry } from '../../core/models/menu/metadata-entry';
import type { GroupRules } from './form-controls';
import { type Choice, isRequired } from './group-rules';

/** An option of the menu, which a caller may have marked as chosen, or one that is in a form already. */
export interface OptionSource {
  id?: number;
  isdefault?: boolean;
  selected?: boolean | number;
  quantity?: number;
  metadata?: MetadataEntry[] | null;
  optiongroup_id?: number;
  images?: MenuImage[] | null;
  modifiers?: GroupSource[] | null;
}

export interface GroupSource extends GroupRules {
  id?: number;
  description?: string;
  metadata?: MetadataEntry[] | null;
  quantity?: number;
  options?: OptionSource[];
}

/** Where the choices come from. */
export interface ChoiceOrigin {
  /** The line of the bag that is edited. */
  line: BasketProduct | null;
  /** The guest has chosen what the group belongs to: what they left out there, they left out on purpose. */
  seen: boolean;
  /** Whether the menu's defaults count. */
  defaults: boolean;
}

const NOTHING: Choice = { selected: false, quantity: 0 };

export function firstChoices(group: GroupSource, origin: ChoiceOrigin): Choice[] {
  const { options = [], metadata } = group;
  const hidden =
    isHiddenGroup(group) || (Array.isArray(metadata) && metadata.some(({ value }) => value === 'super-hidden'));
  const leftOut = origin.seen && !isRequired(group) && !hidden;
  const standard = standardChoices(options, origin.defaults && !leftOut);
  const ordered = options.map(({ id }) => orderedQuantity(origin.line, id));
  const kept = options.findIndex((option, index) => ordered[index] !== null || Number(option.quantity) > 0);
  return options.map((_, index) => {
    const quantity = ordered[index];
    if (quantity !== null) return quantity > 0 ? { selected: true, quantity } : NOTHING;
    if (!origin.line || hidden || kept < 0) return standard[index];
    return index === kept ? { selected: true, quantity: 1 } : NOTHING;
  });
}

/** How often the line holds an option; null when it doesn't name it. */
export function orderedQuantity(line: BasketProduct | null, id: unknown): number | null {
  const choice = line?.choices?.find(({ optionid, choiceid }) => String(optionid ?? choiceid) === String(id));
  return choice ? (choice.quantity ?? 1) : null;
}

/** The menu's defaults, unless a caller has marked options as chosen. */
function standardChoices(options: OptionSource[], defaults: boolean): Choice[] {
  const useDefaults = defaults && !options.some(({ selected }) => selected);
  return options.map(({ selected, isdefault, quantity }) =>
    selected || (useDefaults && isdefault) ? { selected: true, quantity: quantity || 1 } : NOTHING,
  );
}
