import type { AccountField } from '../fields/account-field';

/** What guests can change about themselves. */
export const settingsFields = {
  firstname: {
    id: 'firstname',
    label: 'Placeholders.first_name',
    autocomplete: 'given-name',
    errorsId: 'firstname-error',
    errors: [
      ['required', 'First Name is required.'],
      ['whitespace', 'First Name cannot contain only whitespace.'],
      ['maxlength', 'First Name must be no more than 30 characters.'],
    ],
  },
  lastname: {
    id: 'lastname',
    label: 'Placeholders.last_name',
    autocomplete: 'family-name',
    errorsId: 'lastname-error',
    errors: [
      ['required', 'Last Name is required.'],
      ['whitespace', 'Last Name cannot contain only whitespace.'],
      ['maxlength', 'Last Name must be no more than 30 characters.'],
    ],
  },
  contactdetails: {
    id: 'contactdetails',
    label: 'Phone Number',
    type: 'tel',
    autocomplete: 'tel',
    errorsId: 'contactdetails-error',
    errors: [
      ['required', 'Phone is required.'],
      ['minlength', 'Phone must be 10 numbers.'],
      ['maxlength', 'Phone must be no more than 10 numbers.'],
    ],
  },
} satisfies Record<string, AccountField>;

/** What the account is known by: shown, but not to be changed here. */
export const lockedFields = [
  { name: 'emailaddress', type: 'email', label: 'Common.Labels.Email' },
  { name: 'birthday', type: 'text', label: 'Birthday (MM/DD/YYYY)' },
];
