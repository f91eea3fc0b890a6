import { HttpErrorResponse } from '@angular/common/http';

/**
 * Builds the address of a request: apiPath`${base}/orders/${id}/cancel`. A value behind a slash is an id or a name from
 * outside and becomes exactly one segment, whatever it holds. Other values are parts of the address, and stay as they are.
 */
export function apiPath(texts: TemplateStringsArray, ...values: (string | number | null | undefined)[]): string {
  return texts.reduce((address, text, place) => {
    const value = String(values[place - 1]);
    return address + (texts[place - 1].endsWith('/') ? segment(value) : value) + text;
  });
}

/** Dots alone would climb up the path even when they are encoded. They fail like any id that no record has, unsent. */
function segment(text: string): string {
  if (text === '.' || text === '..') throw new HttpErrorResponse({ status: 404 });
  return encodeURIComponent(text);
}
