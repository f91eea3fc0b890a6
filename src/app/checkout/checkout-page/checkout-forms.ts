/*
 * Builds the two checkout forms, prefilled from what is known of the guest and the address. The
 * page asks for the contact form to be valid before it orders, and for the instructions form too
 * where there is one.
 */
import { FormControl, FormGroup, type ValidatorFn, Validators } from '@angular/forms';
import type { DeliveryAddress } from '../../core/models/places/delivery-address';
import type { User } from '../../core/models/guests/user';
import { emailValidator, invalidCharValidator } from '../../core/util/forms/form-validators';

/** "(555) 234 5678" */
const PHONE_LENGTH = 14;

/**
 * Spaces alone count as missing: "   " trims to an empty string and gives the required error.
 */
const notBlank: ValidatorFn = ({ value }) => (value?.trim() ? null : { required: true });

/** Who the order is for. `phone` is as the phone formatter writes it. */
export function contactForm(user: User | null, phone: string, emailCheck: ValidatorFn): FormGroup {
  const field = (value: string | null | undefined, max: number, ...more: ValidatorFn[]) =>
    new FormControl(value ?? null, [notBlank, Validators.maxLength(max), invalidCharValidator(), ...more]);
  // Equal minimum and maximum lengths admit only a fully formatted number. The required check is
  // still needed, since minLength lets an empty value pass. The opt-in starts ticked for guests
  // without an account and unticked for signed-in ones.
  return new FormGroup({
    firstName: field(user?.firstname, 30),
    lastName: field(user?.lastname, 30),
    email: field(user?.emailaddress, 60, emailValidator(), emailCheck),
    phone: new FormControl(phone, [
      Validators.required,
      Validators.minLength(PHONE_LENGTH),
      Validators.maxLength(PHONE_LENGTH),
    ]),
    save: new FormControl(false),
    guestoptin: new FormControl(!user),
  });
}

/** What the driver has to know. */
export function instructionsForm(
  address: DeliveryAddress | null | undefined,
  max: { building: number; specialInstructions: number },
  ...textChecks: ValidatorFn[]
): FormGroup {
  // Both fields may stay empty; the extra text checks apply to the special instructions only.
  return new FormGroup({
    building: new FormControl(address?.building ?? null, Validators.maxLength(max.building)),
    specialInstructions: new FormControl(address?.specialinstructions ?? null, [
      Validators.maxLength(max.specialInstructions),
      ...textChecks,
    ]),
  });
}
