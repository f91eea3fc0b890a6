/*
 * Describes the visible sign-up inputs as data: label, autofill hint, element ids and the message
 * for each validation error. The record keys equal the control names that `SignUpFormBase` builds,
 * and the first item of each error pair is the key under which a validator reports. Renaming a
 * control or an error key on one side therefore silently loses its message.
 */
import type { AccountField } from '../fields/account-field';

/**
 * Shared by an absent and a too short number. With nine digits, "(555) 123-456" has 13 characters,
 * and the form's control wants 14.
 */
const PHONE = 'Please enter a valid Phone Number.';

/**
 * `satisfies` checks every entry against `AccountField` yet keeps the exact keys for callers. The
 * ids matter beyond the markup: the form base looks up "password" and "confirm-password" by those
 * names to pick up autofilled values.
 */
export const signUpFields = {
  first_name: {
    id: 'first-name',
    label: 'Placeholders.first_name',
    required: true,
    autocomplete: 'given-name',
    errorsId: 'sign-up-name-errors',
    errors: [
      ['required', 'First Name is required.'],
      ['maxlength', 'First Name must be no more than 30 characters.'],
      ['invalidChar', 'Error.name_invalid_char'],
    ],
  },
  last_name: {
    id: 'last-name',
    label: 'Placeholders.last_name',
    required: true,
    autocomplete: 'family-name',
    errorsId: 'sign-up-surname-errors',
    errors: [
      ['required', 'Last Name is required.'],
      ['maxlength', 'Last Name must be no more than 30 characters.'],
      ['invalidChar', 'Error.name_invalid_char'],
    ],
  },
  email: {
    id: 'email',
    label: 'Placeholders.email',
    required: true,
    type: 'email',
    autocomplete: 'section-account email',
    errorsId: 'sign-up-email-errors',
    errors: [
      ['required', 'Email is required.'],
      ['email', 'Email must be valid.'],
      ['maxlength', 'Email must be no more than 60 characters.'],
    ],
  },
  phone: {
    id: 'phone',
    label: 'Placeholders.phone_number',
    required: true,
    type: 'tel',
    autocomplete: 'section-contact tel',
    errorsId: 'sign-up-phone-errors',
    errors: [
      ['required', PHONE],
      ['minlength', PHONE],
      ['maxlength', 'Phone must be no more than 10 numbers.'],
    ],
  },
  password: {
    id: 'password',
    label: 'Placeholders.password',
    required: true,
    autocomplete: 'new-password',
    errorsId: 'sign-up-password-errors',
    errors: [
      ['required', 'Password is required.'],
      ['maxlength', 'Password must be no more than 25 characters.'],
      [
        'pattern',
        'Password requirements: minimum of 8 alphanumeric characters, at least one uppercase letter, at least one number, at least one special character.',
      ],
    ],
    hintId: 'sign-up-password-rule',
    secret: 'password',
  },
  password_confirmation: {
    id: 'confirm-password',
    label: 'Placeholders.confirm_password',
    required: true,
    autocomplete: 'new-password',
    errorsId: 'sign-up-confirm-password-errors',
    errors: [
      ['required', 'Confirm Password is required.'],
      ['matchField', 'Passwords do not match.'],
    ],
    secret: 'confirm password',
  },
} satisfies Record<string, AccountField>;
