import {
  type AbstractControl,
  FormControl,
  FormGroup,
  type ValidationErrors,
  type ValidatorFn,
  Validators,
} from '@angular/forms';

// Each form has `selected` and `amount`, which the checkout shares out between the payments of an order.

/** Saved cards, saved gift cards and paying at the restaurant: there is nothing to type. */
export function plainForm(amount = 0): FormGroup {
  return new FormGroup({
    selected: new FormControl(false),
    amount: new FormControl(amount),
    tipportion: new FormControl(0),
  });
}

export function walletForm(amount: number): FormGroup {
  return new FormGroup({ selected: new FormControl(false), amount: new FormControl(amount) });
}

export function prepaidForm(amount: number): FormGroup {
  return new FormGroup({
    selected: new FormControl(false),
    payment: new FormControl<Record<string, unknown> | null>(null),
    prepaiddescription: new FormControl<string | null>(null),
    amount: new FormControl(amount),
  });
}

export function giftCardForm(needsPin: boolean): FormGroup {
  return new FormGroup({
    cardNumber: new FormControl<string | null>(null, [
      Validators.required,
      Validators.minLength(1),
      Validators.maxLength(24),
    ]),
    pin: new FormControl<string | null>(null, needsPin ? Validators.required : null),
    selected: new FormControl(false),
    amount: new FormControl(0),
    saveonfile: new FormControl(false),
    tipportion: new FormControl(0),
    recaptchaReactive: new FormControl<string | null>(null),
  });
}

/** Month and year as they stand on a card: "12/28". */
export const EXPIRY = /^(0[1-9]|1[0-2])\/?(\d{2})$/;

/** A card is good until the last day of its month. */
function notExpiredValidator({ value }: AbstractControl): ValidationErrors | null {
  const [, month, year] = EXPIRY.exec(value ?? '') ?? [];
  return year && new Date(2000 + Number(year), Number(month)) <= new Date() ? { expired: true } : null;
}

export interface NewCardFields {
  zipPattern: RegExp;
  /** Olo Pay's elements take the expiry date too; only the postal code is left. */
  zipOnly: boolean;
  fullAddress: boolean;
  /** For street and city, beside being required. */
  textValidators?: ValidatorFn[];
}

export function newCardForm({ zipPattern, zipOnly, fullAddress, textValidators = [] }: NewCardFields): FormGroup {
  const required = (...more: ValidatorFn[]) => new FormControl<string | null>(null, [Validators.required, ...more]);
  return new FormGroup({
    // Number and code stay in the hosted fields: these two only receive the errors which those report.
    ...(!zipOnly && {
      cardNumber: new FormControl<null>(null),
      expiration: required(Validators.pattern(EXPIRY), notExpiredValidator),
      cvv: new FormControl<null>(null),
    }),
    ...(!zipOnly &&
      fullAddress && {
        streetaddress: required(...textValidators),
        city: required(...textValidators),
        state: required(),
      }),
    zip: new FormControl('', [Validators.required, Validators.pattern(zipPattern)]),
    selected: new FormControl(false),
    amount: new FormControl(0),
    saveonfile: new FormControl(false),
    tipportion: new FormControl(0),
    country: new FormControl<string | null>(null),
  });
}

/**
 * Whether the guest has filled in our own fields of a new card. We don't hear of what they mend in the hosted ones, so an
 * error there must not keep them from trying again.
 */
export function isCardFilledIn(form: FormGroup): boolean {
  return Object.entries(form.controls).every(([name, { valid }]) => valid || name === 'cardNumber' || name === 'cvv');
}
