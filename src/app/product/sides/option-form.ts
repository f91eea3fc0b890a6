import type { OptionControl } from '../form/form-controls';
import type { ProductForm } from '../form/product-form';

/** What the dialogs over a product ask of the form that holds its options. */
export type OptionForm = Pick<
  ProductForm,
  | 'copyFormControl'
  | 'validateProduct'
  | 'isRequired'
  | 'isHidden'
  | 'hasNestedModifiers'
  | 'hasNestedCustomErrors'
  | 'getModifierImage'
>;

/** Hands the choices of one control to another for the same options. */
export function copyChoices(from: OptionControl, to: OptionControl): void {
  to.patchValue(structuredClone(from.value)); // the two must share no list
}
