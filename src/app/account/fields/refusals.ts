import { valueAt } from '../../core/util/outside-data';

/**
 * What the server refused, by field. It may say no more than "has already been taken", which tells a guest nothing without the
 * name of the field.
 */
export function refusals(errors: unknown): Record<string, string> {
  const texts: Record<string, string> = {};
  for (const [name, value] of Object.entries(errors ?? {})) {
    const complaints = [value].flat().filter((text) => text && typeof text === 'string');
    if (!complaints.length) continue;
    const text = complaints.join(', ');
    const sentence = /^[a-z]/.test(text) && name !== 'base' ? `${nameOf(name)} ${text}` : text;
    texts[name] = complaints.length > 1 ? `${sentence} ` : sentence.replace(/\.?$/, '. ');
  }
  return texts;
}

/** The same for a failed change of the profile, in one text; empty when no field was named. */
export function refusalText(failure: unknown): string {
  return Object.values(refusals(valueAt(failure, 'error', 'errors'))).join('');
}

/** "first_name" and "firstName" as "First name". */
function nameOf(field: string): string {
  const words = field.replace(/_/g, ' ').replace(/([A-Z])/g, ' $1');
  return words.charAt(0).toUpperCase() + words.slice(1).toLowerCase();
}
