import { HttpClient, type HttpEvent, HttpHeaders, HttpParams, HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import {
  EMPTY,
  type Observable,
  ReplaySubject,
  catchError,
  filter,
  finalize,
  firstValueFrom,
  map,
  of,
  share,
  tap,
  timer,
} from 'rxjs';
import { SocialLogin } from '../../core/models/providers/social-login';
import { User } from '../../core/models/guests/user';
import { settingsStore } from '../../core/settings/settings-store';
import { SessionIdentity } from '../../core/state/session-identity';
import { apiPath } from '../../core/util/addresses/api-path';
import { LoggerService } from '../../core/util/logger-service';
import { MemoryCache } from '../cache/memory-cache';
import { withoutApiSegment, textForLog } from './addresses';
import { ApiError } from './api-error';
import type { QuorvaRequestOptions } from './quorva-request-options';

/** How long an answer is handed to further identical calls without asking again. */
const SHARED_AFTER_ANSWER_MS = 3000;

/** What came back, with the model that the cache had built from it at that moment. */
interface Answer {
  event: HttpEvent<unknown>;
  model?: unknown;
}

interface SharedRequest {
  answers: Observable<Answer>;
  answered: boolean;
}

/**
 * The way to the platform API. Identical reads that are under way at the same time cost one request, whoever asks; a
 * failure reaches the caller exactly as it came, after it was written to the log.
 */
@Injectable({ providedIn: 'root' })
export class ApiHelper {
  private readonly httpClient = inject(HttpClient);
  private readonly memoryCache = inject(MemoryCache);
  private readonly sessionIdentity = inject(SessionIdentity);
  private readonly loggerService = inject(LoggerService).for('ApiHelper');
  private readonly pending = new Map<string, SharedRequest>();

  /** Sends one request when it is subscribed to; gives one answer, or fails with the HTTP failure as received. */
  quorvaRequest<T = unknown>(options: QuorvaRequestOptions): Observable<T> {
    const answers = options.share || /get|delete/i.test(options.method) ? this.shared(options) : this.send(options);
    if (options.observe === 'events') return answers.pipe(map((answer) => this.mapped(answer, options) as T));
    return answers.pipe(
      filter(({ event }) => event instanceof HttpResponse),
      map(
        (answer) =>
          (options.observe === 'response'
            ? this.mapped(answer, options)
            : (answer.event as HttpResponse<unknown>).body) as T,
      ),
    );
  }

  /** From now on identical reads ask the server again: something was changed there. Requests under way stay shared. */
  forgetAnswered(): void {
    for (const [key, request] of this.pending) if (request.answered) this.pending.delete(key);
  }

  createHeaders(pairs: [string, string][]): HttpHeaders {
    return pairs.reduce((headers, [name, value]) => headers.append(name, value), new HttpHeaders());
  }

  createParams(pairs: [string, string | number | boolean][]): HttpParams {
    return pairs.reduce((params, [name, value]) => params.append(name, value), new HttpParams());
  }

  /** Posts a line to the platform's log, where that is switched on. Nothing is sent before someone subscribes. */
  apiLogger(level: string, message: string, error?: unknown): Observable<unknown> {
    const body = { level, message: textForLog(message), eventType: 'ui-logging', error: errorText(error) };
    if (!settingsStore.production) this.loggerService.log('This will not be logged in production: ', body);
    if (!settingsStore.supportsApiLogger) return of(undefined);
    return this.quorvaRequest({ method: 'post', url: this.logAddress(), body });
  }

  /** Signs in to the classic account behind a provider's token, which is created when there is none yet. */
  async authenticateWithSocial(login: SocialLogin): Promise<User> {
    const users = `${settingsStore.apiBaseUrl}/users`;
    const account = new SocialLogin(
      await firstValueFrom(this.httpClient.post<SocialLogin>(`${users}/getorcreate`, login)),
    );
    return new User(await firstValueFrom(this.httpClient.get<User>(apiPath`${users}/${account.authtoken}`)));
  }

  userExists(email: string): Promise<unknown> {
    return firstValueFrom(this.httpClient.post(`${settingsStore.apiBaseUrl}/users/exists`, { email }));
  }

  /** Ends a classic session and empties the response cache. */
  logout(user: User): Promise<unknown> {
    const headers = this.createHeaders([['ui-cache-clear', '1']]);
    return firstValueFrom(
      this.httpClient.delete(apiPath`${settingsStore.apiBaseUrl}/users/${user.authtoken}`, { headers }),
    );
  }

  /** Tells the API's host that the guest went to another page of the site. */
  notifyCfUserNavigated(path: string): Observable<HttpResponse<unknown>> {
    const url = settingsStore.apiBaseUrl + path.replace(/^\/?/, '/');
    return this.quorvaRequest({ method: 'head', url, observe: 'response', disableResponseMapping: true });
  }

  private shared(options: QuorvaRequestOptions): Observable<Answer> {
    const key = [
      this.sessionIdentity.current, // the same address means another list for the next guest
      options.url,
      options.method,
      options.params?.toString() ?? '',
      JSON.stringify(options.body || {}),
    ].join('_');
    const running = this.pending.get(key);
    if (running && !options.headers?.get('ui-update-cache')) return running.answers;

    const request: SharedRequest = { answers: EMPTY, answered: false };
    const forget = () => {
      if (this.pending.get(key) === request) this.pending.delete(key);
    };
    const forgetLater = () => timer(SHARED_AFTER_ANSWER_MS).pipe(tap(forget));
    request.answers = this.send(options).pipe(
      tap(({ event }) => (request.answered ||= event instanceof HttpResponse)),
      finalize(() => {
        if (!request.answered) forget(); // failed, or everybody left: the next call asks anew
      }),
      share({
        connector: () => new ReplaySubject<Answer>(),
        resetOnComplete: forgetLater,
        resetOnRefCountZero: () => (request.answered ? forgetLater() : of(null)), // callers leave with their answer
      }),
    );
    this.pending.set(key, request);
    return request.answers;
  }

  private send(options: QuorvaRequestOptions): Observable<Answer> {
    const { method, url, headers, params, body, responseType } = options;
    return this.httpClient
      .request(method, url, { headers, params, body, responseType: responseType as 'json', observe: 'events' })
      .pipe(
        map((event) => ({ event, model: this.modelOf(event) })),
        catchError((failure: unknown) => {
          this.report(failure, options);
          throw failure;
        }),
      );
  }

  private modelOf(event: HttpEvent<unknown>): unknown {
    const key = event instanceof HttpResponse && event.headers.get('ui-cache-key');
    return key ? this.memoryCache.get(key) : undefined;
  }

  private mapped({ event, model }: Answer, options: QuorvaRequestOptions): unknown {
    const hasModel =
      event instanceof HttpResponse && event.headers.has('ui-cache-key') && !options.disableResponseMapping;
    return hasModel ? model : event;
  }

  private report(failure: unknown, { method, url }: QuorvaRequestOptions): void {
    const apiError = new ApiError(failure);
    if (apiError.error.statusCode === 500 && url !== this.logAddress()) {
      const message = `Encountered unknown error in http request. Request info: ${method} to ${url}`;
      this.apiLogger('error', message, failure).subscribe({ error: () => undefined }); // the log's own failure is logged already
    }
    this.loggerService.error('***Error***', apiError);
  }

  private logAddress(): string {
    return `${withoutApiSegment(settingsStore.apiBaseUrl!)}/webhook/log`;
  }
}

function errorText(error: unknown): string | undefined {
  if (error == null) return undefined;
  try {
    if (typeof error !== 'object') return textForLog(String(error));
    const { message, stack, name, status } = error as Error & { status?: number };
    return textForLog(JSON.stringify({ message, stack, name, status }));
  } catch {
    return 'Failed to parse and append error for logger'; // symbols and records with throwing getters
  }
}
