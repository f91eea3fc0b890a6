/*
 * Does the work that the cards of recent and favourite orders share: saving a favourite,
 * explaining a failed reorder and reporting a catering one. It keeps no data of its own; the
 * basket is read from the state at the moment of a report. A failed reorder takes one of two
 * paths, by its failure number: an alert with two ways on, or the general handling in
 * OrderService. The function for the choices of a line stands apart and needs no service.
 */
import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { OrderService } from '../../core/flows/orders/order-service';
import { AlertContent } from '../../core/models/screens/alert-content';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import type { AddMethod } from '../../core/models/enumerations';
import type { FavoriteOrder } from '../../core/models/orders/favorite-order';
import type { Order } from '../../core/models/orders/order';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { StoreCurrencyService } from '../../core/services/store-currency-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { EventStateActions } from '../../core/state/event-state-actions';
import { failureNumber } from '../../core/util/failures';
import { cateringReorder } from './catering-reorder';

const ITEMS_UNAVAILABLE = 250;

/** What the brand's cards of past and favourite orders have in common. */
@Injectable({ providedIn: 'root' })
export class OrderCardService {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly orderService = inject(OrderService);
  private readonly router = inject(Router);
  private readonly storeCurrencyService = inject(StoreCurrencyService);
  private readonly translateService = inject(TranslateService);

  /** Asks for a name and saves the order under it; false when the guest declines. */
  async nameFavorite(order: Order): Promise<string | false> {
    // Looks the texts up at the moment of the call, so the translations must be loaded by then;
    // instant returns the bare key for one it doesn't have.
    const text = (key: string): string => this.translateService.instant(key);
    const agreed = await this.appStateActions.ask({
      title: text('Alert_Action.open_fav_alert.title'),
      subTitle: text('Alert_Action.open_fav_alert.subtitle'),
      button: text('Alert_Action.open_fav_alert.buttonLabel'),
      closeButton: text('Common.Labels.changed_my_mind'),
      hasFormField: true,
    });
    // A refusal ends the expression, so addToFavorite isn't called and false is the result.
    return agreed && this.orderService.addToFavorite(order);
  }

  /** Tells why a reorder failed. Where its food can't be had there, the store's menu and the other stores are the ways on. */
  async tellReorderFailed(
    failure: unknown,
    source: Order | FavoriteOrder,
    store: Restaurant | null | undefined,
  ): Promise<void> {
    if (failureNumber(failure) !== ITEMS_UNAVAILABLE) {
      // Returns here so that the guest gets one message and not the alert below as well.
      return this.orderService.processCreateBasketError(failure, source);
    }
    // Keyed by the answer of the alert: true for the menu, false for another restaurant. With the
    // slug 'main-street', true leads to '/location/main-street/menu'; without a slug there is no
    // menu path to build, and both answers lead to '/location'.
    const ways = new Map([
      [true, store?.slug ? `/location/${store.slug}/menu` : '/location'],
      [false, '/location'],
    ]);
    // The method doesn't wait for the answer, which arrives later through the callback.
    this.appStateActions.openAlertModal(
      new AlertContent({
        title: 'HEADS UP!',
        description: ["The item you've selected is not available at this restaurant."],
        button: 'Go To Menu',
        closeButton: 'Choose Another Restaurant',
        hasCloseButton: !settingsStore.isKiosk,
        callback: (answer: unknown) => {
          // A Map compares keys without converting them, so undefined finds nothing and the guest
          // stays on the page. A test for truthiness would treat it like false and lead them away.
          const way = ways.get(answer as boolean); // closing the alert in another way is no answer
          if (way) void this.router.navigateByUrl(way);
        },
      }),
    );
  }

  /**
   * Call this only once the reorder has made its bag, because it reports whatever basket the state
   * holds. Without a basket no event is sent.
   */
  reportCateringReorder(store: Restaurant | null | undefined, method: AddMethod): void {
    const { basket } = this.appStateSelectors.snapshot;
    if (!basket) return;
    this.eventStateActions.genericEvent(cateringReorder(basket, store, this.storeCurrencyService.currencyCode, method));
  }
}

/** The choices of a line in one sentence. */
export function choicesText({ displayChoices }: BasketProduct): string {
  // The check for an empty list keeps a line without choices from showing a lone full stop.
  // Choices named Rice and Beans give 'Rice, Beans.'
  return displayChoices.length ? `${displayChoices.map(({ name }) => name).join(', ')}.` : '';
}
