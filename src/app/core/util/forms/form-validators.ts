import type { AbstractControl, ValidationErrors, ValidatorFn } from '@angular/forms';
import { isoDay } from '../time/typed-day';

/** The value must equal that of another control of the form, also when the other one changes. For one control only. */
export function matchFieldValidator(siblingName: string): ValidatorFn {
  let sibling: AbstractControl | null = null;
  return (control) => {
    if (!control.parent) return null;
    if (!sibling) {
      sibling = control.parent.get(siblingName);
      if (!sibling) throw new Error('matchFieldValidator(): other control is not found in parent group');
      sibling.valueChanges.subscribe(() => control.updateValueAndValidity());
    }
    return control.value === sibling.value ? null : { matchField: true };
  };
}

/** A birthday without its year, month first: "2/29". */
export function birthdayValidator(control: AbstractControl): ValidationErrors | null {
  if (control.value == null || control.value === '') return null;
  return isoDay(`${control.value}/2000`) ? null : { dateInvalid: true }; // 2000 has a 29th of February
}

/** Refuses what could open markup or quote it. */
export function forbiddenCharactersValidator(): ValidatorFn {
  return (control) => (/[<>＜＞«»]/.test(control.value ?? '') ? { invalidChar: true } : null);
}

/** The same check under the name that the checkout's forms know it by. */
export const invalidCharValidator = forbiddenCharactersValidator;

const EMAIL = /^[A-Za-z0-9._%+-]+@([A-Za-z0-9]([A-Za-z0-9-]*[A-Za-z0-9])?\.)+[A-Za-z]{2,63}$/;

export function emailValidator(): ValidatorFn {
  return (control) => {
    if (control.value == null || control.value === '') return null;
    const address = String(control.value);
    return !address.includes('..') && EMAIL.test(address) ? null : { email: true };
  };
}
