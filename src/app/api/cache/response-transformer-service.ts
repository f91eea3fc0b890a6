import type { HttpResponse } from '@angular/common/http';
import { Injectable } from '@angular/core';

/** Each names the form of the body that it is asked for. */
type Rewrite = (response: HttpResponse<never>) => HttpResponse<unknown>;

/** Rewrites the bodies of some answers before they are kept and turned into models. */
@Injectable({ providedIn: 'root' })
export class ResponseTransformerService {
  protected readonly robotsInDisguise: Record<string, Rewrite> = {
    addToBasket: (response: HttpResponse<{ basket?: object; errors?: unknown }>) => {
      const { basket, errors } = response.body!;
      return response.clone({ body: errors ? { ...basket, errors } : basket });
    },
    // the lines that the new store doesn't sell travel as fields "0", "1" …; the facade collects them again
    transferBasket: (response: HttpResponse<{ basket?: object; itemsnottransferred?: string[] }>) =>
      response.clone({ body: { ...response.body!.basket, ...response.body!.itemsnottransferred } }),
  };

  transform(answer: HttpResponse<unknown>): HttpResponse<unknown> {
    const name = answer.headers.get('ui-response-transformer');
    return name ? this.robotsInDisguise[name](answer as HttpResponse<never>) : answer;
  }
}
