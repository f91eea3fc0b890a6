/*
 * Sends the guest's choice of mode, address, time and custom fields to the ordering service and
 * puts the basket that comes back into the state. Changes of mode and address go through show,
 * which waits for the answer before it dispatches, and are followed by a menu reload that isn't
 * awaited. The make methods go through the facade's setters, with a saved address first turned
 * into a new one. The underscored methods send the same kind of request but only return the
 * basket, so the state stays as it was.
 */
import { inject } from '@angular/core';
import { OloOrderingService } from '../../../api/clients/olo-ordering-service';
import type { Basket } from '../../models/basket';
import { CustomFieldValue } from '../../models/custom-field-value';
import { DeliveryAddress } from '../../models/delivery-address';
import { TimeWanted } from '../../models/time-wanted';
import type { OffsetDate } from '../../util/offset-date';
import { OperationGroup } from './operation-group';

/** How, where and when the guest gets the order. */
export class BasketHandoff extends OperationGroup {
  private readonly oloOrderingService = inject(OloOrderingService);

  /**
   * Asking for the mode the basket already has, say pickup on a pickup basket, sends no request;
   * the same basket is dispatched again and the menu is still reloaded.
   */
  async setDeliveryMode(mode: string): Promise<void> {
    await this.show(async () => (this.basket.deliverymode === mode ? this.basket : this._setDeliveryMode(mode)));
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

  /**
   * The address goes out with the id it carries: makeDelivery has set that to 0 before, while
   * setDeliveryInstructions passes its address on unchanged.
   */
  async setDeliveryAddress(address: DeliveryAddress): Promise<void> {
    await this.show(async () =>
      withState(await this.oloOrderingService.deliveryAddress(this.basket, address), address),
    );
    this.reloadMenu();
  }

  async setDispatchAddress(address: DeliveryAddress): Promise<void> {
    await this.show(async () =>
      withState(await this.oloOrderingService.dispatchAddress(this.basket, address), address),
    );
    this.reloadMenu();
  }

  async setDeliveryInstructions(address: DeliveryAddress): Promise<void> {
    const basket = this.state.basket;
    if (basket?.isInHouseDelivery()) await this.facade.setDeliveryAddress(address);
    else if (basket?.isDispatch()) await this.facade.setDispatchAddress(address);
  }

  /**
   * The basket may be one that the state doesn't hold, as when a transfer passes the one it is
   * moving. Failures reach the caller without a report from here.
   */
  _setDeliveryMode(mode: string, basket = this.basket): Promise<Basket> {
    return this.oloOrderingService.deliveryMode(basket, mode);
  }

  _setDeliveryAddress(address: DeliveryAddress, basket = this.basket): Promise<Basket> {
    return this.oloOrderingService.deliveryAddress(basket, asNewAddress(address));
  }

  _setDispatchAddress(address: DeliveryAddress, basket = this.basket): Promise<Basket> {
    return this.oloOrderingService.dispatchAddress(basket, asNewAddress(address));
  }

  async setTimeWanted(time: TimeWanted | OffsetDate | null | undefined, manualFire: boolean): Promise<void> {
    const basket = this.state.basket;
    const wanted = toTimeWanted(time ?? basket?.getTimeWanted(), manualFire);
    // The request is saved when ismanualfire is false and either no time was given or the basket
    // already has that time. With ismanualfire true it goes out even for the same time.
    const unchanged = !wanted.ismanualfire && (!time || isTimeOf(basket, wanted));
    if (!unchanged) await this.show(() => this.oloOrderingService.timeWanted(this.basket, wanted));
    // Runs also when no request was needed, since the custom field may still lack the time.
    if (time) await this.noteTimeWanted();
  }

  setAsap(): Promise<void> {
    return this.show(() => this.oloOrderingService.asap(this.basket));
  }

  async setCustomField(value: CustomFieldValue, basketId: string): Promise<void> {
    this.facade.dispatch('SET_BASKET', await this.oloOrderingService.updateCustomField(value, basketId));
  }

  async deleteCustomField(field: CustomFieldValue, basketId: string): Promise<void> {
    this.facade.dispatch('SET_BASKET', await this.oloOrderingService.deleteCustomField(field, basketId));
  }

  /** Some stores take the time of a held order from a question of theirs, as ISO 8601 text with the store's offset. */
  private async noteTimeWanted(): Promise<void> {
    const basket = this.state.basket;
    const field = basket?.customfields?.find(({ label }: CustomFieldValue) => label === 'timewanted');
    if (!basket || !field || !basket.timewanted) return;
    const value = basket.timewanted.format('YYYY-MM-DDTHH:mm:ss.SSSZ');
    if (field.value !== value)
      await this.facade.setCustomField(new CustomFieldValue({ ...field, value }), String(basket.id));
  }

  /**
   * A failed request leaves the state's basket alone, because the dispatch waits for the answer.
   * The caller gets what report returns, and the setters above then skip their menu reload.
   */
  private async show(change: () => Promise<Basket>): Promise<void> {
    try {
      this.facade.dispatch('SET_BASKET', await change());
    } catch (failure) {
      throw this.report(failure);
    }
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
  return new DeliveryAddress({ ...address, id: 0 });
}

/** The ordering service may leave out the state that it was sent. */
function withState(basket: Basket, { state, statename }: DeliveryAddress): Basket {
  const address = basket.deliveryaddress;
  if (address) {
    // Only gaps are filled, empty text included; a state that the service did send is kept.
    address.state ||= state;
    address.statename ||= statename;
  }
  return basket;
}

export function toTimeWanted(time: TimeWanted | OffsetDate | null | undefined, ismanualfire: boolean): TimeWanted {
  if (!time) return new TimeWanted({ ismanualfire });
  // A TimeWanted keeps its own ismanualfire; the argument counts only in the other two cases.
  if (time instanceof TimeWanted) return time;
  // The month is read counting from 0 and sent counting from 1, so March goes from 2 to 3.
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
  // An offset of 0 is a real one, hence the test against null. Without an offset or a basket time
  // the result is false, and the time is sent.
  const offset = basket?.restaurant?.utcoffset;
  return offset != null && basket?.timewanted?.valueOf() === wanted.getDateObject(offset).valueOf();
}
