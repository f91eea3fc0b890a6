/*
 * Creates the basket on the ordering service, empty or from an earlier order, and keeps the
 * state's basket, store and menu in step with the server. A new basket is put into the state
 * first, then followBasket selects its store, and only then are time, mode and address set, since
 * those steps work on the state's basket. The guest may get another basket while a read or a
 * validation is under way, so both check that theirs is still the current one before they clear it
 * or mark it validated.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { OloOrderingService } from '../../../api/clients/olo-ordering-service';
import type { Address } from '../../models/address';
import type { Basket } from '../../models/basket';
import type { DeliveryAddress } from '../../models/delivery-address';
import { OrderOrigin } from '../../models/enumerations';
import { FavoriteOrder } from '../../models/favorite-order';
import { Order } from '../../models/order';
import type { Restaurant } from '../../models/restaurant';
import { StartOrderEvent } from '../../models/start-order-event';
import type { TimeWanted } from '../../models/time-wanted';
import { settingsStore } from '../../settings/settings-store';
import { failureBody, failureMessage, failureNumber, failureStatus } from '../../util/failures';
import { LoggerService } from '../../util/logger-service';
import type { OffsetDate } from '../../util/offset-date';
import { EventStateActions } from '../event-state-actions';
import { withoutHold } from './dine-in-hold';
import type { StateAction } from './state-action';
import { OperationGroup } from './operation-group';

/**
 * Compared with the number in the failure's body, not with its HTTP status.
 */
export const ORDER_PLACED = 209;
const NOT_VALIDATED = 'Unable to validate your basket - please try again later';

/** Beginning, reading and checking the guest's one basket. */
export class BasketOperations extends OperationGroup {
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly logger = inject(LoggerService).for('AppStateActions');

  /**
   * A failure in a later step rejects when the new basket is already in the state; the basket
   * stays there, and the start event isn't sent.
   */
  async createBasket(
    store: Restaurant | number | string,
    timeWanted?: TimeWanted | OffsetDate | null,
    mode?: string | null,
    address?: DeliveryAddress | null,
  ): Promise<void> {
    const basket = await this.beginBasket(store);
    this.changes.put(basket);
    // Given only an id, followBasket takes the store from the basket itself or else looks it up by
    // vendorid.
    await this.facade.followBasket(basket, typeof store === 'object' ? store : null);
    if (timeWanted) await this.facade.setTimeWanted(timeWanted);
    if (mode && !address) await this.facade.setDeliveryMode(mode);
    if (mode === 'delivery' && address) await this.facade.makeDelivery(address);
    if (mode === 'dispatch' && address) await this.facade.makeDispatch(address);
    this.eventStateActions.startOrder(new StartOrderEvent({ order: basket, origin: OrderOrigin.NEW }));
  }

  async createBasketFromOrder(source: Order | FavoriteOrder, ignoreUnavailable: boolean): Promise<StateAction<Basket>> {
    const user = this.state.authentication;
    let basket: Basket;
    try {
      basket = await this.oloOrderingService.createBasketFromOrder(source, user, ignoreUnavailable);
      // Hidden products are taken out before the basket is put into the state, so the state
      // doesn't hold them in between.
      basket = await this.facade.removeHiddenProducts(basket);
    } catch (failure) {
      throw this.report(failure);
    }
    // This action is what the caller gets, though the basket is read again below; the event is
    // built from the state's basket after that.
    const action = this.changes.put(basket);
    await this.facade.followBasket(basket);
    const curbside = source instanceof Order && source.isCurbside();
    // selectedLocation is the new basket's store only once followBasket is through, so this check
    // can't come earlier.
    if (curbside && this.state.selectedLocation?.supportscurbside) await this.facade.makeCurbside();
    await this.facade.refreshBasket();
    const origin = source instanceof FavoriteOrder ? OrderOrigin.FAVORITE : OrderOrigin.REORDER;
    this.eventStateActions.startOrder(new StartOrderEvent({ order: this.state.basket, origin }));
    return action;
  }

  /**
   * A failing setLocation doesn't fail the caller. If neither the caller nor the basket brought a
   * store, there is nothing to fall back on and nothing is dispatched here.
   */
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

  /**
   * Resolves to undefined without a basket, after an empty forced answer and after a failure, so a
   * caller can't tell these apart by the result. An empty answer to an unforced read leads to one
   * forced read, which can't enter that branch again.
   */
  async getBasket(refresh: boolean): Promise<StateAction<Basket> | undefined> {
    // Kept across the request: by the time the answer comes the guest may have another basket,
    // which must not be cleared on account of this one.
    const basket = this.state.basket;
    if (!basket) return undefined;
    try {
      const answer = await this.oloOrderingService.getBasket(basket, refresh);
      if (!answer && !refresh) {
        this.logOutsideProduction('warn', 'getBasket successfully returned undefined, retrying with force');
        return await this.facade.getBasket(true);
      }
      if (answer) return this.changes.show(answer, basket);
      if (this.changes.isCurrent(basket)) this.changes.put(null);
      return undefined;
    } catch (failure) {
      this.logOutsideProduction('error', 'error fetching basket information: ', failure);
      if (this.changes.isCurrent(basket) && !this.changes.isOrdered(basket)) this.handleUnreadBasket(failure);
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
    // Say the basket was at store 1001 and went to 1003 while 1001 was loading: selecting 1001 now
    // would pull the guest back, so the refresh ends here, without SET_REFRESHED.
    if (!store || this.state.basket?.vendorid !== vendorid) return;
    await this.facade.setLocation(store);
    this.facade.dispatch('SET_REFRESHED', true);
  }

  /**
   * With validate false the server isn't asked; the state's basket is only put again, or null if
   * there is none.
   */
  async validateBasket(validate: boolean): Promise<void> {
    if (!validate) {
      this.changes.put(this.state.basket ?? null);
      return;
    }
    try {
      await this.changes.change({
        send: async (basket) => {
          const checked = await this.oloOrderingService.validate(await withoutHold(basket, this.oloOrderingService));
          if (this.changes.isCurrent(basket)) this.facade.dispatch('BASKET_VALIDATED', true);
          return checked;
        },
      });
    } catch (failure) {
      // Callers catch a plain record here, not an Error, so instanceof tests on it won't match.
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
      return await this.oloOrderingService.createBasket(store, this.state.authentication);
    } catch (failure) {
      this.logger.error('**ERROR**', failure);
      throw this.report(failure);
    }
  }

  /** Only the server's word that the basket is gone takes it from the guest; a bad connection doesn't. */
  private handleUnreadBasket(failure: unknown): void {
    // Number 209 counts as gone whatever the status: the guest gets an alert, the failure is
    // handled and the basket cleared. A plain 404 clears it without an alert, and a 503 is handled
    // but leaves the basket.
    const placed = failureNumber(failure) === ORDER_PLACED;
    const gone = placed || failureStatus(failure) === 404;
    if (placed) this.facade.openAlertModalWith('Alert', failureMessage(failure), 'Continue');
    if (placed || !gone) this.facade.handleActionError(failure);
    if (gone) this.facade.clearBasket();
  }

  private logOutsideProduction(level: 'warn' | 'error', message: string, failure?: unknown): void {
    // Any envName that contains prod, preprod included, keeps this silent; with no envName at all
    // the message is logged.
    if (!settingsStore.envName?.includes('prod')) this.logger[level](message, failure);
  }
}

/** The server's record that names the reason, always with a text; callers tell refusals apart by its number. */
function refusalOf(failure: unknown, fallback: string): Record<string, unknown> {
  const body = failureBody(failure) as { error?: unknown } | null;
  const isRecord = typeof body === 'object' && !(body instanceof HttpErrorResponse);
  // A body of { error: { num: 7 } } gives the inner record and { num: 7 } the body itself; text or
  // an HttpErrorResponse gives null, which spreads to nothing below.
  const record = isRecord ? (body?.error && typeof body.error === 'object' ? body.error : body) : null;
  // status and message come last so that they replace fields of the same name in the record.
  return { ...record, status: failureStatus(failure), message: failureMessage(failure, fallback) };
}
