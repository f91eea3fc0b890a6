import type { HttpHeaders, HttpParams } from '@angular/common/http';

/**
 * One request to the platform API. Caching wishes travel as headers, which the response cache reads:
 *
 * - `ui-cache-ttl`: seconds for which the answer may be served again; without it every call reaches the server
 * - `ui-cache-key`: under which key the model built from the answer is kept, and by which answers are dropped together
 * - `ui-update-cache` "1": always ask the server, and drop what is kept under the key
 * - `ui-cache-clear` "1" drops every kept answer, a comma-separated list those under its keys
 * - `ui-transformer`, `ui-response-transformer`: what turns the answer into a model, and what rewrites its body before
 */
export interface QuorvaRequestOptions {
  /** In lower case: "get", "post", "put", "delete" or "head". */
  method: string;
  /** The whole address; the query goes into `params`. */
  url: string;
  headers?: HttpHeaders;
  params?: HttpParams;
  /**
   * "body" (when absent) gives the decoded body; "response" gives the model that the cache built from the answer, or the
   * whole response with `disableResponseMapping`; "events" gives progress as well.
   */
  observe?: 'body' | 'response' | 'events';
  body?: unknown;
  responseType?: 'json' | 'text' | 'blob' | 'arraybuffer';
  /** Identical calls share one request even though it is neither a read nor a deletion. */
  share?: boolean;
  disableResponseMapping?: boolean;
}
