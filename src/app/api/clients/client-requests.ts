import { HttpClient, type HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { type Observable, firstValueFrom, map } from 'rxjs';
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
 * The type that a caller names is its word on what the endpoint answers; without one, the answer is `unknown`.
 */
@Injectable({ providedIn: 'root' })
export class ClientRequests {
  private readonly httpClient = inject(HttpClient);
  private readonly memoryCache = inject(MemoryCache);
  private readonly apiHelper = inject(ApiHelper);

  body<T = unknown>(request: ClientRequest): Promise<T> {
    return firstValueFrom(this.apiHelper.quorvaRequest<T>(this.options(request)));
  }

  model<T>(request: ClientRequest): Promise<T> {
    return firstValueFrom(this.apiHelper.quorvaRequest<T>({ ...this.options(request), observe: 'response' }));
  }

  directResponse<T = unknown>(request: ClientRequest): Promise<HttpResponse<T>> {
    return firstValueFrom(this.direct<T>(request));
  }

  directBody<T = unknown>(request: ClientRequest): Promise<T> {
    return firstValueFrom(this.direct<T>(request).pipe(map(({ body }) => body as T)));
  }

  directModel<T>(request: ClientRequest): Promise<T> {
    // taken as the answer arrives: a later one under the same key would replace the model
    const models = this.direct(request).pipe(
      map(({ headers }) => this.memoryCache.get<T>(headers.get('ui-cache-key')!)),
    );
    return firstValueFrom(models as Observable<T>);
  }

  private direct<T>(request: ClientRequest): Observable<HttpResponse<T>> {
    const { method, url, ...options } = this.options(request);
    return this.httpClient.request<T>(method, url, { ...options, responseType: 'json', observe: 'response' });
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
