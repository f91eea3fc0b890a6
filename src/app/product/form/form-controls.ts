import type { FormArray, FormGroup } from '@angular/forms';
import type { MenuAvailability, MenuImage } from '../../core/models/menu/menu-details';
import type { MetadataEntry } from '../../core/models/menu/metadata-entry';

/**
 * An option group, an option or the whole product in the form of a product. The value of a group has `options`; that of an
 * option and of the product has `modifiers`, the groups that open below it.
 */
export type OptionControl = FormGroup & {
  /** The rules that the guest's choice breaks; only groups have any. */
  customErrors?: GroupErrors | null;
};

export type GroupErrors = Partial<
  Record<
    | 'noSelection'
    | 'minSelects'
    | 'maxSelects'
    | 'maxChoiceQuantity'
    | 'minChoiceQuantity'
    | 'maxAggregateQuantity'
    | 'minAggregateQuantity',
    unknown
  >
>;

/** How much may be chosen of a group. Each of its options carries the same rules. A limit of 0 selects is none. */
export interface GroupRules {
  mandatory?: boolean;
  minselects: number;
  maxselects: number;
  /** 1 when one option can be taken several times. */
  supportschoicequantities: number;
  choicequantityincrement: number;
  minchoicequantity: number;
  maxchoicequantity: number;
  minaggregatequantity: number;
  maxaggregatequantity: number;
}

export interface GroupValue extends GroupRules {
  id: number;
  product_id?: number;
  hidechoicecost?: number;
  explanationtext?: string | null;
  description?: string;
  metadata: MetadataEntry[] | null;
  /** What is chosen, as the guest reads it: "Ranch", "2 x Fries". */
  subText: string[] | null;
  quantity: number;
  /** The metadata that announces options at an extra charge. */
  upgrades?: MetadataEntry;
  options: OptionValue[];
}

export interface OptionValue extends GroupRules {
  id: number;
  optiongroup_id?: number;
  chainoptionid?: number;
  name?: string;
  cost?: number;
  basecalories: number;
  maxcalories: number;
  isdefault?: boolean;
  availability?: MenuAvailability;
  metadata: MetadataEntry[] | null;
  images: MenuImage[] | null;
  selected: boolean;
  quantity: number;
  /** True when it can't be chosen now, else null. */
  disabled: true | null;
  modifiers: GroupValue[];
}

export interface ProductFormValue {
  selected: true;
  minchoicequantity: number;
  maxchoicequantity: number | null;
  recipient: string | null;
  specialinstructions: string | null;
  quantity: number;
  modifiers: GroupValue[];
}

/** The groups below an option or the product, or the options of a group. */
export function childrenOf(control: OptionControl): OptionControl[] {
  const children = control.get('modifiers') ?? control.get('options');
  return ((children as FormArray | null)?.controls ?? []) as OptionControl[];
}

/** The chosen options of a group, null when there are none. */
export function selectedOptionsOf(group: OptionControl): OptionValue[] | null {
  const chosen = (group.value as Partial<GroupValue>).options?.filter(({ selected }) => selected);
  return chosen?.length ? chosen : null;
}

/** The group that an option belongs to; none for a copy that stands alone. */
export function groupOf(option: OptionControl): OptionControl | null {
  return (option.parent?.parent as OptionControl | undefined) ?? null;
}
