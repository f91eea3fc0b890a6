import {
  type HttpEvent,
  type HttpHandler,
  HttpHeaders,
  type HttpInterceptor,
  type HttpRequest,
  HttpResponse,
} from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { type Observable, concatMap, of } from 'rxjs';
import { ResponseCacheService } from '../cache/response-cache-service';
import { ApiHelper } from '../request/api-helper';

/** Answers requests from the response cache, or fills it. First in the chain, so that a kept answer costs nothing else. */
@Injectable({ providedIn: 'root' })
export class CachingInterceptor implements HttpInterceptor {
  protected readonly responseCacheService = inject(ResponseCacheService);
  private readonly apiHelper = inject(ApiHelper);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const isChange = !['GET', 'HEAD'].includes(request.method);
    const stored = this.responseCacheService.get(request);
    if (stored) return of(stored.clone());

    if (isChange || request.headers.has('ui-update-cache') || request.headers.has('ui-cache-clear'))
      this.apiHelper.forgetAnswered();
    return next.handle(request).pipe(
      concatMap(async (event) => {
        if (!(event instanceof HttpResponse)) return event;
        const answer = await this.keep(request, event);
        if (isChange) this.apiHelper.forgetAnswered(); // what was read meanwhile may be from before the change
        return answer;
      }),
    );
  }

  /** The caller gets the body as received; under the "ui-cache-key" of the answer lies the model built from it. */
  private async keep(request: HttpRequest<unknown>, response: HttpResponse<unknown>): Promise<HttpResponse<unknown>> {
    let headers = new HttpHeaders();
    for (const name of ['ui-transformer', 'ui-response-transformer']) {
      const value = request.headers.get(name);
      if (value) headers = headers.set(name, value);
    }
    const ttl = Number(request.headers.get('ui-cache-ttl'));
    const key = await this.responseCacheService.set(request, response.clone({ headers }), ttl);
    return response.clone({ headers: headers.set('ui-cache-key', key) });
  }
}
