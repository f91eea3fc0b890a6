// Builds the controls of a product's form from the menu's option groups, or anew from the values of other controls.
import { FormArray, FormControl, FormGroup } from '@angular/forms';
import { hasMetadata } from '../../core/models/menu/menu-metadata';
import type { Product } from '../../core/models/menu/product';
import { valueAt } from '../../core/util/outside-data';
import type { GroupErrors, GroupRules, OptionControl } from './form-controls';
import { type ChoiceOrigin, type GroupSource, type OptionSource, firstChoices, orderedQuantity } from './first-choices';
import { isFull } from './group-rules';

export interface TreeOrigin extends ChoiceOrigin {
  /** The sources are values of another form, whose choices count as the guest's. */
  isCopy?: boolean;
  /** Told of every group and option as soon as it is made; those below it come first. */
  register?: (control: OptionControl) => void;
}

const GROUP_FIELDS = ['id', 'product_id', 'hidechoicecost', 'explanationtext', 'description'];
const OPTION_FIELDS = [
  ...['availability', 'name', 'basecalories', 'chainoptionid', 'maxcalories', 'isdefault', 'id'],
  'cost',
];
const RULES: (keyof GroupRules)[] = [
  ...(['mandatory', 'minselects', 'maxselects', 'supportschoicequantities', 'choicequantityincrement'] as const),
  ...(['minchoicequantity', 'maxchoicequantity', 'minaggregatequantity', 'maxaggregatequantity'] as const),
];

/** An option group of the form. While it is written as a whole its options change one by one, and no rule may interfere. */
export class GroupControl extends FormGroup {
  customErrors: GroupErrors | null = null;
  isBeingWritten = false;

  override patchValue(...[value, options]: Parameters<FormGroup['patchValue']>): void {
    this.isBeingWritten = true;
    try {
      super.patchValue(value, options);
    } finally {
      this.isBeingWritten = false;
    }
  }
}

export function productControl(
  product: Product,
  groups: GroupSource[] | null | undefined,
  origin: TreeOrigin,
): OptionControl {
  const { line } = origin;
  return new FormGroup({
    selected: new FormControl(true),
    minchoicequantity: new FormControl(1),
    maxchoicequantity: new FormControl(product.maximumquantity || null),
    recipient: new FormControl(line?.recipient || null),
    specialinstructions: new FormControl(line?.specialinstructions ?? null),
    quantity: new FormControl(line ? line.quantity : product.minimumquantity),
    modifiers: groupControls(groups, origin),
  });
}

/** A copy to edit. The choices in it stay as they are; groups that the guest hasn't come to yet get their defaults. */
export function copyOf(control: OptionControl, register?: TreeOrigin['register']): OptionControl {
  const { options, modifiers, ...fields } = control.value;
  const origin: TreeOrigin = { line: null, isCopy: true, seen: !!fields.selected, defaults: !options, register };
  const copy = options
    ? new GroupControl({ ...controls(fields), options: optionControls({ ...fields, options }, origin) })
    : new FormGroup({ ...controls(fields), modifiers: groupControls(modifiers, origin) });
  register?.(copy);
  return copy;
}

function groupControls(groups: GroupSource[] | null | undefined, origin: TreeOrigin): FormArray<OptionControl> {
  return new FormArray<OptionControl>((groups ?? []).map((group) => groupControl(group, origin)));
}

function groupControl(group: GroupSource, origin: TreeOrigin): GroupControl {
  const metadata = listOf(group.metadata);
  const control = new GroupControl({
    ...controls(fieldsOf(group, [...GROUP_FIELDS, ...RULES])),
    metadata: new FormControl(metadata),
    subText: new FormControl(null),
    quantity: new FormControl(group.quantity || 0),
    upgrades: new FormControl(metadata?.find((entry) => hasMetadata([entry], 'upgrades-available', 'true'))),
    options: optionControls(group, origin),
  });
  origin.register?.(control);
  return control;
}

function optionControls(group: GroupSource, origin: TreeOrigin): FormArray<OptionControl> {
  const choices = firstChoices(group, origin);
  const full = isFull(group, choices);
  return new FormArray(
    (group.options ?? []).map((option, index) => {
      const choice = choices[index];
      const control = new FormGroup({
        ...controls(fieldsOf(option, OPTION_FIELDS)),
        ...controls(fieldsOf(group, RULES)),
        // The menu leaves the group's number out of its options; ids of elements are made of it.
        optiongroup_id: new FormControl(option.optiongroup_id ?? group.id),
        metadata: new FormControl(listOf(option.metadata)),
        images: new FormControl(listOf(option.images)),
        selected: new FormControl(choice.selected),
        quantity: new FormControl(choice.quantity),
        disabled: new FormControl(full && !choice.selected ? true : null),
        modifiers: groupControls(option.modifiers, { ...origin, defaults: true, seen: wasChosen(option, origin) }),
      });
      origin.register?.(control);
      return control;
    }),
  );
}

function wasChosen(option: OptionSource, { line, isCopy }: TreeOrigin): boolean {
  return line ? !!orderedQuantity(line, option.id) : !!isCopy && !!option.selected;
}

function fieldsOf(source: object, names: string[]): Record<string, unknown> {
  return Object.fromEntries(names.map((name) => [name, valueAt(source, name)]));
}

function controls(fields: Record<string, unknown>): Record<string, FormControl> {
  return Object.fromEntries(
    Object.entries(fields).map(([name, value]) => [name, new FormControl(Array.isArray(value) ? [...value] : value)]),
  );
}

/** The API sends a record in place of an empty list here and there. */
function listOf<T>(list: T[] | null | undefined): T[] | null {
  return Array.isArray(list) ? [...list] : null;
}
