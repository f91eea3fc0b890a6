import { Location } from '@angular/common';
import { HttpErrorResponse } from '@angular/common/http';
import { Injector, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { OloOrderingService } from '../../../../api/clients/olo-ordering-service';
import type { Address } from '../../../models/places/address';
import type { Basket } from '../../../models/basket/basket';
import { linesKnown } from '../../../models/basket/lines-known';
import { OrderOrigin } from '../../../models/enumerations';
import type { Restaurant } from '../../../models/stores/restaurant';
import { StartOrderEvent } from '../../../models/events/start-order-event';
import { settingsStore } from '../../../settings/settings-store';
import { failureBody, failureKind, failureMessage, failureNumber, failureStatus } from '../../../util/failures';
import { PATIENCE, inTime } from '../../../util/in-time';
import { LoggerService } from '../../../util/logger-service';
import { EventStateActions } from '../../event-state-actions';
import { withoutHold } from './dine-in-hold';
import { forgetSentPayment, sentPayment } from './sent-payment';
import type { StateAction } from '../state-action';
import { OperationGroup } from '../operation-group';

export const ORDER_PLACED = 209;

/** What an answer says of a bag: "gone" leaves open whether it was ordered, and "unheard" tells nothing. */
export type BagState = 'open' | 'placed' | 'gone' | 'unheard';

const NOT_VALIDATED = 'Unable to validate your basket - please try again later';

/** Beginning, reading and checking the guest's one basket. */
export class BasketOperations extends OperationGroup {
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly injector = inject(Injector);
  private readonly location = inject(Location);
  private readonly logger = inject(LoggerService).for('AppStateActions');

  /** By store. The menu shows before its basket is there, so a product's page or an add may ask for that, too. */
  private readonly firstBaskets = new Map<unknown, Promise<void>>();
  /** Looks for the order of a bag that can't be read any more. */
  private search?: Promise<void>;

  /** For a guest without a basket, who has nothing to give up: their first menu needn't wait for `BagReplacement`. */
  beginFirstBasket(store: Restaurant | number | string): Promise<void> {
    const id = typeof store === 'object' ? store.id : store;
    const begun =
      this.firstBaskets.get(id) ?? this.installFirstBasket(store).finally(() => this.firstBaskets.delete(id));
    this.firstBaskets.set(id, begun);
    return begun;
  }

  private async installFirstBasket(store: Restaurant | number | string): Promise<void> {
    const before = this.state.selectedLocation?.id;
    const basket = await this.beginBasket(store);
    await this.changes.inTurn(async (meanwhile) => {
      const now = this.state.selectedLocation?.id;
      // Whatever the guest has begun or chosen since, here or in another tab, counts.
      if (meanwhile || (now !== before && now !== basket.vendorid)) return;
      this.changes.put(basket);
      await this.facade.followBasket(basket, typeof store === 'object' ? store : null);
      this.eventStateActions.startOrder(new StartOrderEvent({ order: basket, origin: OrderOrigin.NEW }));
    });
  }

  async followBasket(basket: Basket, chosen?: Restaurant | null): Promise<void> {
    const store = chosen ?? basket.restaurant ?? null;
    try {
      await this.facade.setLocation(store ?? Number(basket.vendorid));
    } catch {
      // reported already; the store came with the basket, and its everyday menu serves until the next visit
      if (!store) return;
      this.facade.dispatch('SET_MENU', basket.restaurant?.menu ?? store.menu);
      this.facade.dispatch('SET_LOCATION', store);
    }
  }

  async getBasket(refresh: boolean): Promise<StateAction<Basket> | undefined> {
    const basket = this.state.basket;
    if (!basket) return undefined;
    try {
      const answer = await this.oloOrderingService.getBasket(basket, refresh || !linesKnown(basket));
      if (!answer && !refresh) {
        this.logOutsideProduction('warn', 'getBasket successfully returned undefined, retrying with force');
        return await this.facade.getBasket(true);
      }
      if (answer) return this.changes.show(answer, basket);
      if (this.changes.isCurrent(basket)) this.changes.put(null);
      return undefined;
    } catch (failure) {
      this.logOutsideProduction('error', 'error fetching basket information: ', failure);
      if (this.changes.isCurrent(basket) && !this.changes.isOrdered(basket))
        await this.handleUnreadBasket(failure, basket);
      else await this.search; // until then the bag only looks unread
      return undefined;
    }
  }

  async refreshBasket(): Promise<void> {
    if (!this.state.basket) return;
    await this.facade.getBasket(true);
    const vendorid = this.state.basket?.vendorid;
    if (!vendorid) return;
    // without managing the basket: should the guest move it meanwhile, it must not be moved back
    const store = await this.facade.getLocation(vendorid, false);
    if (!store || this.state.basket?.vendorid !== vendorid) return;
    await this.facade.setLocation(store);
    this.facade.dispatch('SET_REFRESHED', true);
  }

  async validateBasket(validate: boolean): Promise<void> {
    if (!validate) {
      this.changes.put(this.state.basket ?? null);
      return;
    }
    try {
      await this.facade.detachBasket();
      await this.changes.change({
        send: async (basket) => {
          const checked = await this.oloOrderingService.validate(await withoutHold(basket, this.oloOrderingService));
          if (this.changes.isCurrent(basket)) this.facade.dispatch('BASKET_VALIDATED', true);
          return checked;
        },
      });
    } catch (failure) {
      const refusal = refusalOf(failure, NOT_VALIDATED);
      this.facade.handleActionError(refusal);
      throw refusal;
    }
  }

  setBasketWasValidated(validated: boolean): void {
    this.facade.dispatch('BASKET_VALIDATED', validated);
  }

  setBasket(basket: Basket): void {
    this.changes.show(basket);
  }

  clearBasket(): void {
    this.eventStateActions.setRWGToken(null);
    this.changes.put(null);
  }

  clearNonTransferable(): void {
    this.facade.dispatch('CLEAR_NON_TRANSFERABLE', null);
  }

  addGuestAddress(address: Address): void {
    this.facade.dispatch('ADD_GUEST_ADDRESS', address);
  }

  private async beginBasket(store: Restaurant | number | string): Promise<Basket> {
    try {
      // eslint-disable-next-line own/no-bag-by-hand -- the first bag replaces none
      const answer = this.oloOrderingService.createBasket(store, this.state.authentication);
      return await inTime(answer, PATIENCE, new HttpErrorResponse({ status: 0 })); // pages wait for it, and can ask again
    } catch (failure) {
      this.logger.error('**ERROR**', failure);
      throw this.report(failure);
    }
  }

  /** Any refusal takes the basket from the guest, who could order nothing with it; a bad connection doesn't. */
  private async handleUnreadBasket(failure: unknown, basket: Basket): Promise<void> {
    const state = bagStateOf(failure);
    const payment = state === 'unheard' ? null : sentPayment(basket, state === 'placed');
    const isFormerGuests = basket.id === this.state.formerGuestsBasket;
    if (payment && !isFormerGuests) {
      if (this.location.path().startsWith('/order/checkout')) return; // that page leads on to the order
      if (!payment.isAnswered) {
        this.search = this.facade._tellPlaced(basket, failure).catch(() => undefined); // the next read does
        return this.search;
      }
    }
    if (state === 'placed') this.facade.openAlertModalWith('Alert', failureMessage(failure), 'Continue');
    if (state !== 'gone') this.facade.handleActionError(failure);
    if (payment && isFormerGuests) {
      forgetSentPayment(); // else the next guest would be led to that order
      // Whoever signs out before they hear of their payment would order again.
      if (state === 'gone' && !payment.isAnswered) this.tell('order_not_confirmed', 'order_unheard');
    }
    // For who comes back to food that was not ordered. Later on, a change that fails tells.
    const isMissed = !payment && !sentPayment(basket, true) && !linesKnown(basket) && basket.subtotal;
    if (state === 'gone' && isMissed) this.tell('something_wrong', 'bag_gone');
    if (state !== 'unheard') this.facade.clearBasket();
  }

  private tell(...keys: string[]): void {
    this.facade.openAlertModalWith(...keys.map((key) => this.injector.get(TranslateService).instant(`Error.${key}`)));
  }

  private logOutsideProduction(level: 'warn' | 'error', message: string, failure?: unknown): void {
    if (!settingsStore.envName?.includes('prod')) this.logger[level](message, failure);
  }
}

export function bagStateOf(failure: unknown): BagState {
  if (!failure) return 'open';
  if (failureNumber(failure) === ORDER_PLACED) return 'placed';
  return failureKind(failure) === 'refusal' && failureStatus(failure) !== 401 ? 'gone' : 'unheard';
}

/** The server's record that names the reason, always with a text; callers tell refusals apart by its number. */
function refusalOf(failure: unknown, fallback: string): Record<string, unknown> {
  const body = failureBody(failure) as { error?: unknown } | null;
  const isRecord = typeof body === 'object' && !(body instanceof HttpErrorResponse);
  const record = isRecord ? (body?.error && typeof body.error === 'object' ? body.error : body) : null;
  const status = failureStatus(failure) ?? (failureKind(failure) === 'no-answer' ? 0 : null);
  return { ...record, status, message: failureMessage(failure, fallback) };
}
