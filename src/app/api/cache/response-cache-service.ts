import type { HttpRequest, HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import type { Basket } from '../../core/models/basket/basket';
import { SessionIdentity } from '../../core/state/session-identity';
import { MemoryCache } from './memory-cache';
import { ResponseTransformerService } from './response-transformer-service';
import { TransformerService } from './transformer-service';

/** Models without a key of the request's are named after their answer. */
const OWN_KEY = 'answer-';

/** Models of answers that are not kept, or no longer, are read at once or never; of these, so many stay at hand. */
const PASSING_MODELS = 100;

/**
 * Keeps answers of reads for as long as the request allows, by address, and the models built from them by cache key.
 *
 * Answers come back in another order than the requests left. A read tells how things stood when it was sent, a change how
 * they stand when it is answered: what is older than the model at hand never replaces it.
 */
@Injectable({ providedIn: 'root' })
export class ResponseCacheService {
  protected readonly memoryCache = inject(MemoryCache);
  protected readonly sessionIdentity = inject(SessionIdentity);
  protected readonly transformerService = inject(TransformerService);
  protected readonly responseTransformerService = inject(ResponseTransformerService);

  /** Address with query: when the answer gets stale, and the answer. */
  protected readonly cache = new Map<string, [number, HttpResponse<unknown>]>();
  private readonly departures = new WeakMap<HttpRequest<unknown>, { moment: number; guest: number }>();
  private readonly newest = new Map<string, number>();
  private readonly passingKeys: string[] = [];
  private moment = 0;

  /** The stored answer, or nothing when the request has to be sent. Drops first what the request wants dropped. */
  get(request: HttpRequest<unknown>): HttpResponse<unknown> | undefined {
    this.dropUnwanted(request);
    this.departures.set(request, { moment: ++this.moment, guest: this.sessionIdentity.current });

    const stored = request.method === 'GET' ? this.cache.get(request.urlWithParams) : undefined;
    if (!stored) return undefined;
    const [expiry, answer] = stored;
    if (expiry >= Date.now() && isFlag(request, 'ui-cache-ttl') && !isFlag(request, 'ui-update-cache')) return answer;
    this.cache.delete(request.urlWithParams);
    this.memoryCache.delete(answer.headers.get('ui-cache-key')!);
    return undefined;
  }

  /** Builds the model and keeps it with the answer. Gives the key under which the caller finds the model. */
  async set(request: HttpRequest<unknown>, answer: HttpResponse<unknown>, ttl: number): Promise<string> {
    const isRead = request.method === 'GET';
    if (!isRead) this.dropUnwanted(request); // again: what was read while the change was under way
    const departure = this.departures.get(request)!;
    const moment = isRead ? departure.moment : ++this.moment;
    const rewritten = this.transformResponse(answer);
    const model = await this.transform(rewritten, request);

    const key = request.headers.get('ui-cache-key');
    const isKept = isRead && ttl > 0 && !this.transformerService.incomplete.has(model as object);
    if (departure.guest !== this.sessionIdentity.current || (!key && !isKept)) return this.pass(model);
    if (key && moment < (this.newest.get(key) ?? 0)) {
      // who read the bag too early gets it as it is known by now, unless that is another bag
      const known = key === 'basket' && this.memoryCache.get<Basket>(key);
      return known && known.id === (model as Basket).id ? key : this.pass(model);
    }
    if (key) {
      this.drop([key]); // other addresses under this key would lead to the new model
      this.newest.set(key, moment);
    }
    const modelKey = key ?? this.newKey();
    this.memoryCache.set(modelKey, model);
    if (isKept) {
      const headers = rewritten.headers.set('ui-cache-key', modelKey);
      this.cache.set(request.urlWithParams, [Date.now() + ttl * 1000, rewritten.clone({ headers })]);
    }
    return modelKey;
  }

  transform(answer: HttpResponse<unknown>, request: HttpRequest<unknown>): Promise<unknown> {
    return this.transformerService.transform(answer, request);
  }

  transformResponse(answer: HttpResponse<unknown>): HttpResponse<unknown> {
    return this.responseTransformerService.transform(answer);
  }

  /** For a change that didn't come through here, such as an order that the checkout script places. */
  forgetAll(): void {
    this.drop();
  }

  /** Keeps a model for its own caller only. */
  private pass(model: unknown): string {
    const key = this.newKey();
    this.memoryCache.set(key, model);
    this.letGo(key);
    return key;
  }

  private letGo(key: string): void {
    this.passingKeys.push(key);
    if (this.passingKeys.length > PASSING_MODELS) this.memoryCache.delete(this.passingKeys.shift()!);
  }

  private newKey(): string {
    return `${OWN_KEY}${++this.moment}`;
  }

  private dropUnwanted(request: HttpRequest<unknown>): void {
    if (isFlag(request, 'ui-cache-clear')) this.drop();
    const clear = request.headers.get('ui-cache-clear');
    const named = clear && Number.isNaN(Number(clear)) ? clear.split(',').map((key) => key.trim()) : [];
    if (!named.length && !isFlag(request, 'ui-update-cache')) return;
    this.drop([request.headers.get('ui-cache-key') ?? '', ...named]);
  }

  /** Forgets the kept answers under these keys, or all. */
  protected drop(keys?: string[]): void {
    for (const [address, [, answer]] of this.cache) {
      const key = answer.headers.get('ui-cache-key')!;
      if (keys && !keys.includes(key)) continue;
      this.cache.delete(address);
      if (key.startsWith(OWN_KEY)) this.letGo(key);
    }
  }
}

/** An option header counts as set when it holds a number other than 0. */
function isFlag(request: HttpRequest<unknown>, name: string): boolean {
  return Boolean(Number(request.headers.get(name)));
}
