import { Injectable } from '@angular/core';
import { Order } from '../../core/models/orders/order';
import { settingsStore } from '../../core/settings/settings-store';
import { apiPath } from '../../core/util/addresses/api-path';
import { OloOrderingService } from './olo-ordering-service';
import type { Guest } from './ordering-addresses';
import { type Identified, idOf } from './path-parts';

/** The brand's ordering client: an asked-for refresh of the recent orders also passes the caches between here and the server. */
@Injectable({ providedIn: 'root' })
export class CustomOloOrderingService extends OloOrderingService {
  override async recent(user?: Guest, refresh = false): Promise<Order[]> {
    if (!user || !refresh) return super.recent(user, refresh);
    return this.clientRequests.model({
      ...this.recentRequest(user, refresh),
      headers: [
        ['Cache-Control', 'no-cache, no-store, must-revalidate'],
        ['Pragma', 'no-cache'],
      ],
    });
  }

  /** Places an order that several payment methods share. */
  async splitPayments(basket: Identified<string>, payments: object): Promise<Order> {
    const url = apiPath`${settingsStore.apiBaseUrl}/baskets/${idOf(basket)}/submit/multiplepayments`;
    return new Order(await this.clientRequests.directBody({ method: 'post', url, body: payments }));
  }
}
