import { Injector, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { OloOrderingService } from '../../../../api/clients/olo-ordering-service';
import type { Basket } from '../../../models/basket/basket';
import type { BasketProduct } from '../../../models/basket/basket-product';
import { CustomFieldValue } from '../../../models/basket/custom-field-value';
import { OrderOrigin } from '../../../models/enumerations';
import { linesKnown } from '../../../models/basket/lines-known';
import { pickupModeAt } from '../../../models/basket/pickup-modes';
import { STATUS_CANCELED, STATUS_PREPPING, STATUS_READY } from '../../../models/orders/order-status';
import { StartOrderEvent } from '../../../models/events/start-order-event';
import { failureKind, failureMessage } from '../../../util/failures';
import { EventStateActions } from '../../event-state-actions';
import { toTimeWanted } from './basket-handoff';
import { addLines, copiedLine } from './basket-lines';
import { OperationGroup } from '../operation-group';
import { sentPayment } from './sent-payment';

/**
 * How far a placed order is when no bag can change it any longer. Its `iseditable` doesn't tell: it may be false just because
 * the order is open for change.
 */
const OUT_OF_REACH: unknown[] = [STATUS_CANCELED, STATUS_PREPPING, STATUS_READY];

/** A basket belongs to whoever began it: a guest who signs in or out goes on with a copy. */
export class BasketRenewal extends OperationGroup {
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly injector = inject(Injector);

  private refusedId?: string;

  initializeBasket(keepCoupon: boolean): Promise<void> {
    return this.changes.inTurn(() => this.renew(keepCoupon));
  }

  /** Every step waits for this copy, so a bag that the store refuses a second time is given up: it would block them for good. */
  async takeOver(): Promise<void> {
    const id = this.state.basket?.id;
    try {
      await this.renew(false);
    } catch (failure) {
      if (failureKind(failure) === 'refusal') {
        if (this.refusedId === id && this.state.basket?.id === id) this.facade.clearBasket();
        this.refusedId = id;
      }
      throw failure;
    }
  }

  /**
   * A bag that changes a placed order is refused once that order is canceled or in the kitchen: then, or when it was emptied,
   * the guest goes on with a copy that changes nothing, and is told.
   */
  detach(): Promise<void> {
    return this.changes.inTurn(async (bag) => {
      if (!bag?.reopenedOrder) return;
      const isEmptied = linesKnown(bag) && bag.getTotalProducts() === 0;
      const status = isEmptied ? null : await this.statusOf(bag.reopenedOrder);
      if (!isEmptied && !OUT_OF_REACH.includes(status)) return;
      // The order is canceled as well when its changed form was placed, be it in another tab: such a bag can't be read.
      if (await this.facade.getBasket(true)) await this.renew(true, status === STATUS_CANCELED);
    });
  }

  private async statusOf(id: string): Promise<string | null | undefined> {
    const read = this.oloOrderingService.order({ id }, this.state.authentication, { fresh: true });
    return (await read.catch(() => null))?.status;
  }

  private async renew(keepCoupon: boolean, orderIsCanceled = false): Promise<void> {
    const { basket } = this.state;
    if (!this.changes.payingIds.includes(basket?.id)) await this.changes.looks; // else an open bag would be given up
    if (!this.changes.isCurrent(basket ?? null)) return; // the guest has begun another one
    if (basket && this.changes.isOrdered(basket)) return this.facade.clearBasket(); // a copy would be paid for a second time
    const old = await this.basketWithLines();
    if (!old) return;
    try {
      const begun = await this.oloOrderingService.createBasket(Number(old.vendorid), this.state.authentication);
      const copy = await this.copyInto(begun, old, keepCoupon);
      if (!this.changes.show(copy, old, copy.itemsnottransferred.length > 0)) return; // the guest has begun another one
      this.changes.noteCopy(old, copy);
      await this.facade.followBasket(copy);
      const notices = old.reopenedOrder == null ? [] : [this.detachedNotice(orderIsCanceled)];
      if (copy.itemsnottransferred.length || notices.length) await this.facade.tellLeftBehind(notices);
      this.eventStateActions.startOrder(new StartOrderEvent({ order: begun, origin: OrderOrigin.NEW }));
    } catch (failure) {
      throw this.report(failure);
    }
  }

  private detachedNotice(orderIsCanceled: boolean): string {
    const key = orderIsCanceled ? 'reopened_order_canceled' : 'reopened_order_stays';
    return this.injector.get(TranslateService).instant(`Order.${key}`);
  }

  /** After a reload the basket only looks empty until it was read; and one that was paid for may be ordered. */
  private async basketWithLines(): Promise<Basket | null | undefined> {
    const basket = this.state.basket;
    if (!basket) return basket;
    const isOpen = !sentPayment(basket, true) || (await this.facade._isUnpaid(basket));
    if (isOpen && linesKnown(basket)) return basket;
    const read = await this.facade.getBasket(true);
    if (!read && this.state.basket) throw new Error('The basket could not be read');
    return this.state.basket;
  }

  private async copyInto(begun: Basket, old: Basket, keepCoupon: boolean): Promise<Basket> {
    // Where and how a guest who has left wanted it is nothing to the next one.
    let basket = old.id === this.state.formerGuestsBasket ? begun : await this.copyHandoff(begun, old);
    const refused: string[] = [];
    if (old.products.length) {
      basket = await addLines(this.oloOrderingService, basket, old.products.map(copiedLine));
      refused.push(...refusedNames(basket.errors, old.products));
    }
    const code = keepCoupon && old.coupon?.couponcode;
    if (code) basket = await this.orWithout(this.oloOrderingService.applyCoupon(basket, code), basket);
    basket.itemsnottransferred = refused;
    return basket;
  }

  private async copyHandoff(begun: Basket, old: Basket): Promise<Basket> {
    let basket = begun;
    const mode = renewedMode(old);
    const address = old.deliveryaddress;
    if (address && mode === 'delivery') basket = await this.facade._setDeliveryAddress(address, basket);
    else if (address && mode === 'dispatch') basket = await this.facade._setDispatchAddress(address, basket);
    else if (mode !== basket.deliverymode) basket = await this.facade._setDeliveryMode(mode, basket);

    if (old.timewanted || old.inManualFireMode()) {
      const time = toTimeWanted(old.timewanted, old.inManualFireMode());
      basket = await this.orWithout(this.oloOrderingService.timeWanted(basket, time), basket); // it may have passed
    }
    return old.isCurbside() ? this.copyCarDetails(basket, old) : basket;
  }

  private async copyCarDetails(begun: Basket, old: Basket): Promise<Basket> {
    let basket = begun;
    for (const { label, scope, value } of old.customfields ?? []) {
      const field = basket.customfields?.find((candidate) => candidate.label === label);
      if (!field || !value || !scope?.includes('curbside')) continue;
      basket = await this.oloOrderingService.updateCustomField(
        new CustomFieldValue({ ...field, value }),
        String(basket.id),
      );
    }
    return basket;
  }

  /** For what may no longer hold: the bag matters more than its coupon or its time. */
  private async orWithout(change: Promise<Basket>, basket: Basket): Promise<Basket> {
    try {
      return await change;
    } catch (failure) {
      this.report(failure);
      return basket;
    }
  }
}

/** The handoff mode of the copy: the old one where the store still offers it. */
export function renewedMode(basket: Basket): string {
  const { deliverymode: mode = 'pickup', restaurant: store } = basket;
  if (!store) return mode;
  if (basket.deliveryaddress) return store.getDeliveryMode();
  return pickupModeAt(store, { current: mode, wanted: mode, dineInByChoiceOnly: true });
}

/** The lines that a basket's `errors` speak of. */
export function refusedNames(errors: { productid?: number }[] | undefined, lines: BasketProduct[]): string[] {
  return (errors ?? []).map((error) => {
    const line = lines.find(({ productId }) => productId === error.productid);
    return line?.name ?? failureMessage(error);
  });
}
