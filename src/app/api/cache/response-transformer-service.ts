import type { HttpResponse } from '@angular/common/http';
import { Injectable } from '@angular/core';

type Rewrite = (response: HttpResponse<any>) => HttpResponse<unknown>;

/** Rewrites the bodies of some answers before they are kept and turned into models. */
@Injectable({ providedIn: 'root' })
export class ResponseTransformerService {
  protected readonly robotsInDisguise: Record<string, Rewrite> = {
    addToBasket: (response) => {
      const { basket, errors } = response.body;
      return response.clone({ body: errors ? { ...basket, errors } : basket });
    },
    // the lines that the new store doesn't sell travel as fields "0", "1" …; the facade collects them again
    transferBasket: (response) =>
      response.clone({ body: { ...response.body.basket, ...response.body.itemsnottransferred } }),
  };

  transform(answer: HttpResponse<unknown>): HttpResponse<unknown> {
    const name = answer.headers.get('ui-response-transformer');
    return name ? this.robotsInDisguise[name](answer) : answer;
  }
}
