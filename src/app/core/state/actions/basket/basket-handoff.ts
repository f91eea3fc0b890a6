/*
 * Turns the guest's choice of pickup, delivery, address or time into requests to the ordering
 * service. A change pairs `send`, which works on the bag of that moment, with `arrived`, which
 * judges from a bag read later whether a request with a lost answer got through. The methods with
 * a leading underscore ask the service directly and just return the bag, so that work which
 * already has its turn can use them. A new mode or address ends with a reload of the menu, and a
 * new time may also be copied into a custom field.
 */
import { inject } from '@angular/core';
import { OloOrderingService } from '../../../../api/clients/olo-ordering-service';
import type { Basket } from '../../../models/basket/basket';
import { CustomFieldValue } from '../../../models/basket/custom-field-value';
import { DeliveryAddress } from '../../../models/places/delivery-address';
import { TimeWanted } from '../../../models/basket/time-wanted';
import type { OffsetDate } from '../../../util/time/offset-date';
import { isHeldInVain, withoutHold } from './dine-in-hold';
import { OperationGroup } from '../operation-group';

/** How, where and when the guest gets the order. */
export class BasketHandoff extends OperationGroup {
  private readonly oloOrderingService = inject(OloOrderingService);

  async setDeliveryMode(mode: string): Promise<void> {
    await this.change({
      // A bag already in this mode needs no request for the mode, but still goes through
      // `released`.
      send: (basket) => (basket.deliverymode === mode ? this.released(basket) : this._setDeliveryMode(mode, basket)),
      // The mode alone doesn't prove success: a bag that is still held in vain counts as not
      // arrived, so the failure reaches the caller.
      arrived: (now) => now.deliverymode === mode && !isHeldInVain(now),
    });
    this.reloadMenu();
  }

  makePickup(): Promise<void> {
    return this.facade.setDeliveryMode('pickup');
  }

  makeCurbside(): Promise<void> {
    return this.facade.setDeliveryMode('curbside');
  }

  makeDelivery(address: DeliveryAddress): Promise<void> {
    return this.facade.setDeliveryAddress(asNewAddress(address));
  }

  makeDispatch(address: DeliveryAddress): Promise<void> {
    return this.facade.setDispatchAddress(asNewAddress(address));
  }

  setDeliveryAddress(address: DeliveryAddress): Promise<void> {
    return this.deliverTo(address, 'delivery', (basket) => this.oloOrderingService.deliveryAddress(basket, address));
  }

  setDispatchAddress(address: DeliveryAddress): Promise<void> {
    return this.deliverTo(address, 'dispatch', (basket) => this.oloOrderingService.dispatchAddress(basket, address));
  }

  /**
   * Instructions travel as part of the address, so the whole address is sent again by the route of
   * the current mode. In other modes, or without a basket, nothing happens.
   */
  async setDeliveryInstructions(address: DeliveryAddress): Promise<void> {
    const basket = this.state.basket;
    if (basket?.isInHouseDelivery()) await this.facade.setDeliveryAddress(address);
    else if (basket?.isDispatch()) await this.facade.setDispatchAddress(address);
  }

  /**
   * Takes no turn and doesn't show the answer: the caller has to do both.
   */
  async _setDeliveryMode(mode: string, basket = this.basket): Promise<Basket> {
    return this.released(await this.oloOrderingService.deliveryMode(basket, mode));
  }

  async _setDeliveryAddress(address: DeliveryAddress, basket = this.basket): Promise<Basket> {
    return this.released(await this.oloOrderingService.deliveryAddress(basket, asNewAddress(address)));
  }

  async _setDispatchAddress(address: DeliveryAddress, basket = this.basket): Promise<Basket> {
    return this.released(await this.oloOrderingService.dispatchAddress(basket, asNewAddress(address)));
  }

  async setTimeWanted(time: TimeWanted | OffsetDate | null | undefined, manualFire: boolean): Promise<void> {
    // Without a new time, manual fire goes out with the time that the basket has, if any. A
    // `TimeWanted` keeps its own `ismanualfire`, whatever `manualFire` says.
    const wanted = toTimeWanted(time ?? this.state.basket?.getTimeWanted(), manualFire);
    if (!time && !wanted.ismanualfire) return;
    await this.change({
      // A time that the basket already has isn't sent again, whereas manual fire is sent even if
      // the time is the same.
      send: (basket) =>
        !wanted.ismanualfire && isTimeOf(basket, wanted) ? basket : this.oloOrderingService.timeWanted(basket, wanted),
      arrived: (now) => (wanted.ismanualfire ? now.inManualFireMode() : isTimeOf(now, wanted)),
    });
    // This has to follow the change, not be part of its `send`: it reads the new time from the
    // state, and setting the field is a change that waits for its own turn.
    if (time) await this.noteTimeWanted();
  }

  async setAsap(): Promise<void> {
    await this.change({
      send: (basket) => this.oloOrderingService.asap(basket),
      arrived: (now) => now.timemode === 'asap',
    });
  }

  async setCustomField(field: CustomFieldValue, basketId: string): Promise<void> {
    await this.changes.change({
      // By the time of its turn the guest may have another bag. Giving that bag back unchanged
      // means that nothing is sent or shown.
      send: (basket) => (basket.id === basketId ? this.oloOrderingService.updateCustomField(field, basketId) : basket),
      // A null value matches a missing answer, since both are compared as empty text.
      arrived: (now) => answerTo(field, now) === (field.value ?? ''),
    });
  }

  async deleteCustomField(field: CustomFieldValue, basketId: string): Promise<void> {
    await this.changes.change({
      send: (basket) => (basket.id === basketId ? this.oloOrderingService.deleteCustomField(field, basketId) : basket),
      arrived: (now) => !answerTo(field, now),
    });
  }

  /** Some stores take the time of a held order from a question of theirs, as ISO 8601 text with the store's offset. */
  private async noteTimeWanted(): Promise<void> {
    const basket = this.state.basket;
    const field = basket?.customfields?.find(({ label }: CustomFieldValue) => label === 'timewanted');
    if (!basket || !field || !basket.timewanted) return;
    const value = basket.timewanted.format('YYYY-MM-DDTHH:mm:ss.SSSZ');
    // An equal value is left alone, which saves a request when the same time is chosen again.
    if (field.value !== value)
      await this.facade.setCustomField(new CustomFieldValue({ ...field, value }), String(basket.id));
  }

  private async deliverTo(address: DeliveryAddress, mode: string, send: (basket: Basket) => Promise<Basket>) {
    await this.change({
      // The state is filled in last, because `released` may give another basket than the answer to
      // `send`.
      send: async (basket) => withState(await this.released(await send(basket)), address),
      arrived: (now) => now.deliverymode === mode && isAddressOf(now, address) && !isHeldInVain(now),
    });
    this.reloadMenu();
  }

  private released(basket: Basket): Promise<Basket> {
    return withoutHold(basket, this.oloOrderingService);
  }

  /** Prices and products depend on the mode; the guest needn't wait for them. */
  private reloadMenu(): void {
    const store = this.state.basket?.restaurant;
    if (!store) return;
    this.facade.getMenu(store).catch(() => {
      // reported already; the menu shown stays
    });
  }
}

/** A saved address is sent as a new one: its id belongs to the guest's list, not to the basket. */
function asNewAddress(address: DeliveryAddress): DeliveryAddress {
  // A copy is changed, so the caller's address keeps its id.
  return new DeliveryAddress({ ...address, id: 0 });
}

/** The ordering service may leave out the state that it was sent. */
function withState(basket: Basket, { state, statename }: DeliveryAddress): Basket {
  const address = basket.deliveryaddress;
  if (address) {
    // Only empty values are filled; what the service did answer wins.
    address.state ||= state;
    address.statename ||= statename;
  }
  return basket;
}

function isAddressOf({ deliveryaddress }: Basket, address: DeliveryAddress): boolean {
  // The instructions are among these so that a change to them alone isn't taken for arrived while
  // the old ones still stand. The state is left out, as the answer may lack it.
  const fields = ['streetaddress', 'building', 'zipcode', 'specialinstructions'] as const;
  // Null, missing and empty count as the same: an address without `building` matches one where it
  // is ''.
  return fields.every((field) => (deliveryaddress?.[field] ?? '') === (address[field] ?? ''));
}

function answerTo(question: CustomFieldValue, basket: Basket): unknown {
  return basket.customfields?.find(({ id }) => id === question.id)?.value ?? '';
}

export function toTimeWanted(time: TimeWanted | OffsetDate | null | undefined, ismanualfire: boolean): TimeWanted {
  if (!time) return new TimeWanted({ ismanualfire });
  if (time instanceof TimeWanted) return time;
  // Months are counted from 0 in `time` but from 1 here, so 0 becomes 1 and 11 becomes 12.
  return new TimeWanted({
    year: time.get('year'),
    month: time.get('month') + 1,
    day: time.get('date'),
    hour: time.get('hour'),
    minute: time.get('minute'),
    ismanualfire,
  });
}

function isTimeOf(basket: Basket | null | undefined, wanted: TimeWanted): boolean {
  const offset = basket?.restaurant?.utcoffset;
  // Both sides are compared as instants, the wanted one read at the store's offset. An offset of 0
  // is valid; with none known the answer is false, and so the time is sent.
  return offset != null && basket?.timewanted?.valueOf() === wanted.getDateObject(offset).valueOf();
}
