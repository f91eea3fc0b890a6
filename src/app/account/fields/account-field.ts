/** A field of the account forms: how it looks, what password managers may fill in, and what it says when it is wrong. */
export interface AccountField {
  id: string;
  /** A key of the text table; also the field's name for screen readers. */
  label: string;
  /** Shows a star behind the label. */
  required?: boolean;
  type?: 'text' | 'email' | 'tel';
  autocomplete: string;
  errorsId: string;
  /** Errors of the form's control with their messages, which may be keys of the text table. */
  errors: [error: string, message: string][];
  /** What stands below the field at all times. */
  hintId?: string;
  /** For a field that hides its text, the name on the button that shows it: "password". */
  secret?: string;
}
