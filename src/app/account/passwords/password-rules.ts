/*
 * Defines what a new password must satisfy, and the texts and field settings that go with it. The
 * pattern asks for an uppercase letter, a lowercase letter, a digit and one of #?!@$%^&*-, so
 * "Abcdef1!" passes while "Abcdef1_" fails for want of a listed sign.
 */
import { Validators } from '@angular/forms';
import type { AccountField } from '../fields/account-field';

/** What every new password must keep. */
export const newPasswordRules = [
  Validators.required,
  Validators.minLength(8),
  Validators.maxLength(25),
  Validators.pattern(/^(?=.*[A-Z])(?=.*[a-z])(?=.*\d)(?=.*[#?!@$%^&*-]).{8,}$/),
];

/**
 * Plain text that isn't derived from the rules: a changed limit has to be changed here and in the
 * pattern's message as well.
 */
export const PASSWORD_HINT =
  'Password must be a minimum of 8 alphanumeric characters, at least one uppercase letter, at least one lowercase letter, at least one number, at least one special character.';

/**
 * There is no text for minlength, because a password that is too short breaks the pattern, too:
 * "Abcde1!" has seven characters and fails both.
 */
export const passwordFields = {
  current: {
    id: 'currentpassword',
    label: 'Account.current_password',
    required: true,
    autocomplete: 'current-password',
    errorsId: 'currentpassword-errors',
    errors: [['required', 'Password is required.']],
    secret: 'current password',
  },
  next: {
    id: 'newpassword',
    label: 'Account.new_password',
    required: true,
    autocomplete: 'new-password',
    errorsId: 'newpassword-errors',
    errors: [
      ['required', 'New Password is required.'],
      ['maxlength', 'New Password must be no more than 25 characters.'],
      [
        'pattern',
        'New Password must be a minimum of 8 alphanumeric characters with at least 1 uppercase letter, 1 lowercase letter, 1 number and 1 special character.',
      ],
    ],
    hintId: 'password-requirements',
    secret: 'new password',
  },
  confirmation: {
    id: 'newpasswordconfirm',
    label: 'Confirm New Password',
    required: true,
    autocomplete: 'new-password',
    errorsId: 'newpasswordconfirm-errors',
    errors: [
      ['required', 'Confirm New Password is required.'],
      ['matchField', 'Passwords do not match.'],
    ],
    secret: 'confirm new password',
  },
} satisfies Record<string, AccountField>;
