import { HttpErrorResponse } from '@angular/common/http';

/*
 * The one reading of a failure. It arrives as the HTTP failure, as the server's error body that the facade rethrows, or as
 * an exception of the browser or of ours; and the server nests its number and its reason at different depths.
 */

/**
 * - "refusal": the service understood and said no. Nothing was changed, and asking again changes nothing.
 * - "no-answer": nothing came back, or the app itself failed. A change may have been made all the same.
 * - "server-trouble": something answered, but not about the request: broken, overloaded, or the bot defence. Here too a
 *   change may have been made.
 */
export type FailureKind = 'refusal' | 'no-answer' | 'server-trouble';

/** An exception whose message was written for guests. The message of any other exception is never shown. */
export class GuestError extends Error {}

/** What the services behind the platform put into an error body. */
interface ErrorBody {
  message?: unknown;
  errorMessage?: unknown;
  detail?: unknown;
  num?: unknown;
  error?: unknown;
  errors?: unknown;
  unauthorized?: unknown;
}

const TOO_SLOW = 408;
const TOO_MANY = 429;

/** The answer in which each error body came, so that its status is still known after the facade has rethrown it. */
const answers = new WeakMap<object, HttpErrorResponse>();

export function failureKind(failure: unknown): FailureKind {
  const status = failureStatus(failure);
  if (status === null) return failure && !isException(failure) ? 'refusal' : 'no-answer'; // a no inside a good answer
  if (status <= 0) return 'no-answer';
  const saidNo = status >= 400 && status < 500 && status !== TOO_SLOW && status !== TOO_MANY;
  return saidNo && !isBotDefence(failure) ? 'refusal' : 'server-trouble';
}

/** The text to show for a failure: the server's reason or a `GuestError`'s, never a browser's or a program's own words. */
export function failureMessage(failure: unknown, fallback = 'Something went wrong'): string {
  const levels = levelsOf(failure).reverse();
  const messages = levels.flatMap((level) => [level.message, level.errorMessage]);
  const lists = levels
    .flatMap((level) => [level.errors, level.unauthorized, Array.isArray(level) && level])
    .map(firstListed);
  const texts = failureKind(failure) === 'refusal' ? levels : []; // else a gateway's own words
  return [...messages, ...texts, ...lists].find(isReadable) ?? fallback;
}

/** The ordering service's error number, which also comes as text. */
export function failureNumber(failure: unknown): number | null {
  const numbers = levelsOf(failure).map(({ num }) => (typeof num === 'string' && /^\d+$/.test(num) ? +num : num));
  return numbers.find((num): num is number => typeof num === 'number') ?? null;
}

/** The HTTP status; 0 when no answer arrived, null when the failure did not come from a request. */
export function failureStatus(failure: unknown): number | null {
  const status = (answerOf(failure) ?? (failure as { status?: unknown } | null | undefined))?.status;
  return typeof status === 'number' ? status : null;
}

/**
 * What the facade rethrows: the server's error record, or the failure itself when the server sent none. Every function
 * here reads the one like the other.
 */
export function failureBody(failure: unknown): unknown {
  if (!(failure instanceof HttpErrorResponse)) return failure;
  const body: ErrorBody | string | null = failure.error;
  // An unreachable server leaves the browser's event or error here, an answer that isn't JSON the parser's complaint.
  if (!failure.status || !body || typeof body !== 'object' || isException(body) || isException(body.error))
    return failure;
  answers.set(body, failure);
  return body;
}

function answerOf(failure: unknown): HttpErrorResponse | undefined {
  return failure instanceof HttpErrorResponse ? failure : answers.get(failure as object);
}

/** The server's record and those nested in it, from the outside in; the innermost may be a bare text. */
function levelsOf(failure: unknown): ErrorBody[] {
  if (failure instanceof HttpErrorResponse) return failure.status ? levelsOf(failure.error) : [];
  const levels: ErrorBody[] = [];
  let level = failure as ErrorBody | null | undefined;
  while (level != null && levels.length < 3 && !isException(level) && !(level instanceof HttpErrorResponse)) {
    levels.push(level);
    level = level.error as ErrorBody | undefined;
  }
  return levels;
}

function isException(value: unknown): boolean {
  return !(value instanceof GuestError) && [Error, DOMException, Event].some((type) => value instanceof type);
}

/** The defence in front of the API marks its challenges, and turns visitors away with a page of its own. */
function isBotDefence(failure: unknown): boolean {
  const answer = answerOf(failure);
  return !!answer && (answer.headers.has('cf-mitigated') || (answer.status === 403 && isPage(answer.error)));
}

/** Errors come as a list of texts or of records, or as lists by field: `{ email: ["is taken"] }`. */
function firstListed(errors: unknown): unknown {
  const list: unknown = Array.isArray(errors) ? errors : Object.values(errors || {}).find(Array.isArray);
  const first: ErrorBody | undefined = Array.isArray(list) ? list[0] : undefined;
  return isException(first) ? undefined : first?.message || first?.detail || first;
}

function isReadable(value: unknown): value is string {
  return typeof value === 'string' && value.trim() !== '' && !isPage(value);
}

/** A gateway between app and server answers with a whole page of markup. */
function isPage(value: unknown): boolean {
  return typeof value === 'string' && /^\s*<(!doctype|html)/i.test(value);
}
