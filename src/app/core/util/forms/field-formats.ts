import type { AbstractControl } from '@angular/forms';

/**
 * How a field writes its digits. What stands before the caret is read for what the guest or their browser means by it, such as a
 * country code; of the rest every digit stays, whatever is being mended in front of it.
 */
export type FieldFormat = (before: string, behind: string) => string;

/** Brings a field into its form, for each `input`. The caret stays at its digit. */
export function formatField(
  { target, inputType }: { target: EventTarget | null; inputType?: string },
  control: AbstractControl | null | undefined,
  format: FieldFormat,
): void {
  const field = target as HTMLInputElement;
  const { value } = field;
  const isTyping = document.activeElement === field; // a browser also fills in fields that the guest isn't in
  const caret = isTyping ? field.selectionStart! : value.length;
  const [before, behind] = [value.slice(0, caret), value.slice(caret)];
  const text = format(before, behind);
  if (text === value) return;
  field.value = text;
  control?.setValue(text);
  if (!isTyping) return;
  const count = format(before, '').replace(/\W/g, '').length;
  const gap = inputType === 'deleteContentForward' ? '\\W*' : ''; // the Delete key would else never get past it
  const upToCaret = behind ? new RegExp(`^(\\W*\\w){${count}}${gap}`).exec(text)?.[0] : null;
  const place = (upToCaret ?? text).length;
  field.setSelectionRange(place, place);
}

export const digitsIn = (text: string): string => text.replace(/\D/g, '');

/** "05/17/1990" */
export const formatDay: FieldFormat = (before, behind) =>
  withSlashes(before.replace(/^(\d{4})-(\d\d)-(\d\d)$/, '$2/$3/$1'), behind, 2).slice(0, 10);

/** "05/17" */
export const formatDayOfYear: FieldFormat = (before, behind) => withSlashes(before, behind, 1).slice(0, 5);

/** "12/39", also when the year comes with four digits. */
export const formatExpiry: FieldFormat = (before, behind) => {
  const date = withSlashes(before.replace(/^(\d{4})-(\d\d)$/, '$2/$1'), behind, 1).replace(/\/20(?=\d\d)/, '/');
  return /^\d\d\/20\d$/.test(date) ? date : date.slice(0, 5); // the fourth digit of the year is still to come
};

/** The slashes follow from the digits; one that is typed ends its part, so that "5/" is the fifth month. */
function withSlashes(before: string, behind: string, slashes: number): string {
  const typed = before.replace(/\b\d(?=\D)/g, '0$&');
  const digits = digitsIn(typed + behind);
  const parts = [digits.slice(0, 2), slashes > 1 ? digits.slice(2, 4) : '', digits.slice(slashes * 2)];
  const isEnded = !behind && /\d\D+$/.test(typed) && digits.length <= slashes * 2;
  return parts.filter(Boolean).join('/') + (isEnded ? '/' : '');
}
