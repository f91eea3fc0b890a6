import { HttpErrorResponse } from '@angular/common/http';

/*
 * The server nests its error number and message at different depths, and a failure arrives either as the HTTP failure or
 * as the server's error body. These functions read both.
 */

/** The text to show for a failure; always a text, never the address or the parser's words of a technical failure. */
export function failureMessage(failure: unknown, fallback = 'Something went wrong'): string {
  const levels = levelsOf(failure).reverse();
  const messages = levels.map((level) => level['message']);
  const lists = levels
    .flatMap((level) => [level['errors'], level['unauthorized'], Array.isArray(level) && level])
    .map(firstListed);
  return [...messages, ...levels, ...lists].find(isReadable) ?? fallback;
}

/** The ordering service's error number. */
export function failureNumber(failure: unknown): number | null {
  const numbers = levelsOf(failure).map((level) => level['num']);
  return numbers.find((num): num is number => typeof num === 'number') ?? null;
}

/** The HTTP status; 0 when the server was not reached, null when the failure did not come from a request. */
export function failureStatus(failure: unknown): number | null {
  const status = (failure as { status?: unknown } | null | undefined)?.status;
  return typeof status === 'number' ? status : null;
}

/** What the facade rethrows: the server's error body, or the failure itself when the server sent none. */
export function failureBody(failure: unknown): unknown {
  if (!(failure instanceof HttpErrorResponse)) return failure;
  const body = failure.error;
  // An unreachable server leaves the browser's event or error here, an answer that isn't JSON the parser's complaint.
  const isServerBody =
    body != null && !(body instanceof Event) && !(body instanceof Error) && !(body.error instanceof Error);
  return isServerBody ? body : failure;
}

/** The server's record and those nested in it, from the outside in. */
function levelsOf(failure: unknown): any[] {
  const levels: any[] = [];
  let level: any = failureBody(failure);
  while (level != null && levels.length < 3 && !(level instanceof HttpErrorResponse)) {
    levels.push(level);
    level = level.error;
  }
  return levels;
}

/** Errors come as a bare list of texts or as lists by field: `{ email: ["is taken"] }`. */
function firstListed(errors: unknown): unknown {
  if (Array.isArray(errors)) return errors[0];
  return typeof errors === 'object' && errors ? Object.values(errors).find(Array.isArray)?.[0] : null;
}

/** Texts for guests; a gateway between app and server answers with a whole page of markup. */
function isReadable(value: unknown): value is string {
  return typeof value === 'string' && value.trim() !== '' && !/^\s*<(!doctype|html)/i.test(value);
}
