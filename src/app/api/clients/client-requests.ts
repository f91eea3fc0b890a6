import { HttpClient, type HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { firstValueFrom, map } from 'rxjs';
import { MemoryCache } from '../cache/memory-cache';
import { ApiHelper } from '../request/api-helper';
import type { QuorvaRequestOptions } from '../request/quorva-request-options';

/** What a request asks of the response cache; `QuorvaRequestOptions` tells the effect of each. */
export interface CacheWishes {
  ttl?: number | string;
  key?: string;
  transformer?: string;
  responseTransformer?: string;
  update?: boolean;
  clear?: string;
}

export type Query = [string, string | number | boolean][];

export interface ClientRequest {
  method: 'get' | 'post' | 'put' | 'delete';
  url: string;
  query?: Query;
  headers?: [string, string][];
  cache?: CacheWishes;
  body?: unknown;
}

/**
 * How the API clients send a request and take its answer: as the plain body, or as the model that the response cache
 * built from it. Reads and deletions through the request core are shared between callers that ask at the same time, and
 * their failures are logged. The `direct` ways do neither: each call is sent. All reject with the HTTP failure as received.
 */
@Injectable({ providedIn: 'root' })
export class ClientRequests {
  private readonly httpClient = inject(HttpClient);
  private readonly memoryCache = inject(MemoryCache);
  private readonly apiHelper = inject(ApiHelper);

  body<T = any>(request: ClientRequest): Promise<T> {
    return firstValueFrom(this.apiHelper.quorvaRequest<T>(this.options(request)));
  }

  model<T>(request: ClientRequest): Promise<T> {
    return firstValueFrom(this.apiHelper.quorvaRequest<T>({ ...this.options(request), observe: 'response' }));
  }

  /** The whole response, for callers that must look at the body before they take the model with `modelOf`. */
  response<T = any>(request: ClientRequest): Promise<HttpResponse<T>> {
    const options: QuorvaRequestOptions = {
      ...this.options(request),
      observe: 'response',
      disableResponseMapping: true,
    };
    return firstValueFrom(this.apiHelper.quorvaRequest<HttpResponse<T>>(options));
  }

  directBody<T = any>(request: ClientRequest): Promise<T> {
    return this.directResponse<T, T>(request, (response) => response.body as T);
  }

  directModel<T>(request: ClientRequest): Promise<T> {
    return this.directResponse(request, (response) => this.modelOf<T>(response) as T);
  }

  directResponse<T = any, R = HttpResponse<T>>(
    request: ClientRequest,
    take = (response: HttpResponse<T>) => response as R,
  ): Promise<R> {
    const { method, url, ...options } = this.options(request);
    // taken at once: a later answer under the same key would replace the model
    return firstValueFrom(
      this.httpClient
        .request<T>(method, url, { ...options, responseType: 'json', observe: 'response' })
        .pipe(map(take)),
    );
  }

  /** The model that the cache built from this answer. */
  modelOf<T>(response: HttpResponse<unknown>): T | undefined {
    return this.memoryCache.get<T>(response.headers.get('ui-cache-key') ?? '');
  }

  private options({ method, url, query, headers = [], cache = {}, body }: ClientRequest): QuorvaRequestOptions {
    return {
      method,
      url,
      headers: this.apiHelper.createHeaders([...wishHeaders(cache), ...headers]),
      params: this.apiHelper.createParams(query ?? []),
      body,
    };
  }
}

function wishHeaders({ responseTransformer, ttl, transformer, key, update, clear }: CacheWishes): [string, string][] {
  const headers: [string, string | number | undefined][] = [
    ['ui-response-transformer', responseTransformer],
    ['ui-cache-ttl', ttl],
    ['ui-transformer', transformer],
    ['ui-cache-key', key],
    ['ui-update-cache', update ? '1' : undefined],
    ['ui-cache-clear', clear],
  ];
  return headers.filter(([, value]) => value !== undefined).map(([name, value]) => [name, String(value)]);
}
