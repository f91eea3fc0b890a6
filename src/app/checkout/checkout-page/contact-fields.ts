/*
 * Describes the inputs of the contact and delivery forms as data, so that a template can draw them
 * in a loop. Each entry joins a control's name with its label, element ids and messages, and the
 * keys of the messages are the names of the validators' errors.
 */
import type { AccountField } from '../../account/fields/account-field';

interface CheckoutField extends AccountField {
  /** Its name in the form. */
  name: string;
}

/**
 * Derives the ids from the name: 'email' gives 'checkout-email' for the input and 'email-errors'
 * for its messages. The messages become pairs in the order they are written.
 */
function field(
  name: string,
  label: string,
  errors: Record<string, string>,
  more: Partial<AccountField> = {},
): CheckoutField {
  const ids = { id: `checkout-${name}`, errorsId: `${name}-errors` };
  // The extras are spread last, so an entry's own autocomplete replaces 'off'.
  return { name, ...ids, label, autocomplete: 'off', errors: Object.entries(errors), ...more };
}

const invalidChar = 'Please leave out special characters.';

/**
 * These names have to match the controls of the checkout form, where the page looks them up by
 * name.
 */
export const CONTACT_FIELDS = [
  field(
    'firstName',
    'First Name',
    { required: 'First name is required.', maxlength: 'First name must be no more than 30 characters.', invalidChar },
    { required: true, autocomplete: 'given-name' },
  ),
  field(
    'lastName',
    'Last Name',
    { required: 'Last Name is required.', maxlength: 'Last Name must be no more than 30 characters.', invalidChar },
    { required: true, autocomplete: 'family-name' },
  ),
  field(
    'email',
    'Email',
    {
      required: 'Email is required.',
      email: 'Email must be valid.',
      maxlength: 'Email must be no more than 60 characters.',
      invalidChar,
    },
    { required: true, type: 'email', autocomplete: 'email' },
  ),
  field(
    'phone',
    'Phone Number',
    {
      required: 'Mobile Phone is required.',
      minlength: 'Mobile Phone must be 10 numbers.',
      maxlength: 'Mobile Phone must be no more than 10 numbers.',
    },
    { required: true, type: 'tel', autocomplete: 'tel-national' },
  ),
];

/** What the driver has to know beside the address. */
export const INSTRUCTION_FIELDS = [
  field('building', 'Building/Suite/Apt', { maxlength: 'Building must be no more than 128 characters.' }),
  field(
    'specialInstructions',
    'Special Instructions',
    { maxlength: 'Special Instructions must be no more than 128 characters.' },
    { hintId: 'specialInstructions-hint' },
  ),
];
