import type { AdminOption } from '../../core/models/screens/admin-option';
import type { PunchhUser } from '../../core/models/providers/punchh-user';
import { toggle_new_scan, upf0 } from './scan-constants';

export const isTrue = (value: unknown): boolean => String(value).toLowerCase() === 'true';

/** What the restaurant's staff has set; null while it is switched off. */
export function activeOption(options: AdminOption[], name: string): string | null {
  return options.find((option) => option.name === name && option.isActive)?.value ?? null;
}

/** Whether a guest gets the code that pays and redeems: it is there for everybody, or for those who were invited. */
export function getsNewScanPage(options: AdminOption[], guest?: PunchhUser | null): boolean {
  return isTrue(activeOption(options, toggle_new_scan)) || isTrue(guest?.profile_field_answers?.[upf0]);
}
