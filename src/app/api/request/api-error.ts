/*
 * Turns whatever a request failed with into one shape for the log: message, status and code drawn
 * from the failure and its body, the headers without cookies, and the ids for tracing. The
 * constructor does this in one pass, with one helper that picks the message and one that flattens
 * the headers. A failure of null counts as an empty one, and defaults fill what is missing.
 */
import type { HttpHeaders } from '@angular/common/http';
import { tabStorage } from '../../core/util/browser-storage';
import { valueAt } from '../../core/util/outside-data';
import { textForLog } from './addresses';

interface Failure {
  status?: number;
  headers?: HttpHeaders | Record<string, string>;
  error?: unknown;
  message?: string;
  incidentId?: string;
}

/** A failed request in the form in which it is logged. Callers never see it: they get the failure as it came. */
export class ApiError {
  readonly error: { message: unknown; statusCode: number; code: number; rawError?: unknown };
  readonly headers: Record<string, string>;
  readonly metadata: { traceId: string; incidentId: string };

  constructor(source: unknown) {
    const failure = (source ?? {}) as Failure;
    const body = failure.error;
    // `||` passes over 0 too: a request that got no answer has status 0 in Angular and is logged
    // as 400, unless its body holds a `statusCode`.
    const described = {
      message: messageOf(failure),
      statusCode: Number(valueAt(body, 'statusCode') || failure.status || 400),
      code: Number(valueAt(body, 'num') || 0),
    };
    this.error = typeof body === 'object' && body ? { ...described, ...body } : { ...described, rawError: body };
    this.headers = headersOf(failure.headers);
    this.metadata = {
      traceId: tabStorage.get('qv_trace_id') || 'not available',
      incidentId: failure.incidentId || 'not available',
    };
  }
}

/** The services behind the platform nest their words differently. */
function messageOf(failure: Failure): unknown {
  const body = failure.error;
  // An empty text doesn't count as found: with a `message` of "" and an `errorMessage` of
  // "Closed", the latter is taken.
  const message = [
    valueAt(body, 'message'),
    valueAt(body, 'errors', 'base', 0),
    valueAt(body, 'errors', 'email', 0),
    valueAt(body, 'errorMessage'),
    failure.message,
    valueAt(body, 'errors', 0, 'message'),
    valueAt(body, 'error', 0, 'message'),
    valueAt(body, 'errors', 0, 'detail'),
    body,
  ].find(Boolean);
  return typeof message === 'string' ? textForLog(message) : (message ?? 'Something went wrong');
}

/** The phone's own HTTP client reports headers as a plain record, cookies included. */
function headersOf(headers: Failure['headers']): Record<string, string> {
  // A header called "keys" in a plain record would be a string, so only the client's own class
  // passes this test.
  const names = typeof headers?.keys === 'function' ? (headers as HttpHeaders).keys() : Object.keys(headers ?? {});
  const valueOf = (name: string) =>
    typeof headers?.keys === 'function'
      ? (headers as HttpHeaders).getAll(name)!.join(', ')
      : (headers as Record<string, string>)[name];
  // Names keep the case in which they came, hence the comparison in lower case.
  return Object.fromEntries(
    names.filter((name) => name.toLowerCase() !== 'set-cookie').map((name) => [name, valueOf(name)]),
  );
}
