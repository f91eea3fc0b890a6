import type { FormArray, FormGroup } from '@angular/forms';

/**
 * An option group, or one option, in the form of a product. Its value has `options` when it is a group and `modifiers`, the
 * groups that open below it, when it is an option.
 */
export type OptionControl = FormGroup & {
  /** The rules that the guest's choice breaks. */
  customErrors?: Record<string, unknown> | null;
};

/** What the dialogs over a product ask of the form that holds its options. */
export interface OptionForm {
  /** A copy to edit; the product's form knows nothing of its changes. */
  copyFormControl(control: OptionControl): OptionControl;
  /** Renews `customErrors` of the control and of what is chosen below it. */
  validateProduct(control: OptionControl): Promise<void>;
  isRequired(control: OptionControl): boolean;
  isHidden(control: OptionControl): boolean;
  hasNestedModifiers(control: OptionControl): boolean;
  hasNestedCustomErrors(control: OptionControl): boolean;
  getModifierImage(control: OptionControl): string | null;
}

/** The groups below an option, or the options of a group. */
export function childrenOf(control: OptionControl): OptionControl[] {
  const children = control.get('modifiers') ?? control.get('options');
  return ((children as FormArray | null)?.controls ?? []) as OptionControl[];
}
