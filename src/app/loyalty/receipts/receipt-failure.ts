import type { HttpErrorResponse } from '@angular/common/http';

/** What the loyalty service says against a receipt as a whole; nothing when it says it in another way. */
export function receiptRefusal(failure: unknown): string | undefined {
  const reasons: unknown = (failure as HttpErrorResponse | null | undefined)?.error?.errors?.base;
  return Array.isArray(reasons) ? reasons.join('') : undefined;
}
