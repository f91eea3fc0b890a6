/*
 * A real input element is edited key by key, and after each edit `formatField` runs as it would
 * for an `input` event. The first table checks text and caret together, written as one string with
 * a bar at the caret. The second fills in a whole value at once, in a field without focus, which
 * takes the other path through `formatField`.
 */
import { FormControl } from '@angular/forms';
import { PhoneFormatterService } from '../../services/phone-formatter-service';
import { type FieldFormat, formatDay, formatDayOfYear, formatExpiry, formatField } from './field-formats';

const formatPhone: FieldFormat = (...parts) => new PhoneFormatterService().format(...parts) ?? '';

/** Types at the caret, the "|" in `start`: "<" is Backspace, ">" is Delete. Answers in the same form. */
function type(format: FieldFormat, start: string, keys: string): string {
  // The field has to be in the document to take the focus; without focus `formatField` treats the
  // change as filled in by the browser and leaves the caret alone.
  const field = document.body.appendChild(document.createElement('input'));
  const control = new FormControl('');
  field.value = start.replace('|', '');
  field.focus();
  field.setSelectionRange(start.indexOf('|'), start.indexOf('|'));
  for (const key of keys) {
    // Read anew for each key, because formatting may have moved the caret past a slash or bracket.
    const caret = field.selectionStart!;
    // Backspace takes the character before the caret and stops at 0, Delete the one behind it; a
    // plain key replaces an empty range, which inserts it.
    const [from, to] = [key === '<' ? Math.max(caret - 1, 0) : caret, key === '>' ? caret + 1 : caret];
    field.setRangeText(/[<>]/.test(key) ? '' : key, from, to, 'end');
    formatField({ target: field, inputType: key === '>' ? 'deleteContentForward' : 'insertText' }, control, format);
  }
  const { value, selectionStart } = field;
  field.remove();
  return `${value.slice(0, selectionStart!)}|${value.slice(selectionStart!)}`;
}

// The row "another month" runs 12|/39, 1|3/9, |39, 0|3/9, 07|/39: digits from behind move up while
// the month is gone and fall back into place. In "short parts" the typed slash ends its part, so
// "5/" turns into "05/".
it.each([
  ['a phone number', formatPhone, '|', '16145550123', '(614) 555 0123|'],
  ['a digit in its middle', formatPhone, '(614) 55|5 0123', '<6', '(614) 56|5 0123'],
  ['its first digit', formatPhone, '(6|14) 555 0123', '<5', '(5|14) 555 0123'],
  ['the three in front of a 0', formatPhone, '(614) 555| 0123', '<<<777', '(614) 777| 0123'],
  ['the same with the Delete key', formatPhone, '(614|) 555 0123', '>>>>777', '(614) 777| 0123'],
  ['a birthday', formatDay, '|', '05171990', '05/17/1990|'],
  ['its slashes, too', formatDay, '|', '01/01/1990', '01/01/1990|'],
  ['short parts', formatDay, '|', '5/7/1990', '05/07/1990|'],
  ['a mended month', formatDay, '05|/17/1990', '<6', '06|/17/1990'],
  ['Backspace through the slashes', formatDay, '05/17/1|', '<<<<<<', '0|'],
  ['a birthday without its year', formatDayOfYear, '|', '5/171', '05/17|'],
  ['an expiry date', formatExpiry, '|', '1239', '12/39|'],
  ['one with the whole year', formatExpiry, '|', '12/2039', '12/39|'],
  ['another month', formatExpiry, '12|/39', '<<07', '07|/39'],
])('follows the digits and keeps the caret: %s', (_, format, start, keys, shown) => {
  expect(type(format, start, keys)).toBe(shown);
});

// The field is never focused, so its whole value counts as standing before the caret. That is what
// lets the patterns for a country code or a year in front match.
it.each([
  [formatPhone, '+16145550123', '(614) 555 0123'],
  [formatDay, '1990-05-17', '05/17/1990'],
  [formatExpiry, '12/2039', '12/39'],
  [formatExpiry, '2039-12', '12/39'],
])('understands what a browser fills in: %s %s', (format, filled, shown) => {
  const control = new FormControl('');
  formatField({ target: Object.assign(document.createElement('input'), { value: filled }) }, control, format);
  expect(control.value).toBe(shown);
});
