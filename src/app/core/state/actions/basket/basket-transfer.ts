import { inject } from '@angular/core';
import { OloOrderingService } from '../../../../api/clients/olo-ordering-service';
import { Basket } from '../../../models/basket/basket';
import type { BasketProduct } from '../../../models/basket/basket-product';
import type { DeliveryAddress } from '../../../models/places/delivery-address';
import { OrderOrigin } from '../../../models/enumerations';
import type { Restaurant } from '../../../models/stores/restaurant';
import { StartOrderEvent } from '../../../models/events/start-order-event';
import { EventStateActions } from '../../event-state-actions';
import type { BagWish } from './bag-replacement';
import { toTimeWanted } from './basket-handoff';
import { addLines, copiedLine, removeLine } from './basket-lines';
import { OperationGroup } from '../operation-group';

const MODES = ['pickup', 'curbside', 'drivethru', 'dinein', 'delivery', 'dispatch'];

/**
 * The requests that move a basket to another store; only `BagReplacement` asks for them. The server moves the very basket,
 * so a move that fails halfway is taken back there.
 */
export class BasketTransfer extends OperationGroup {
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly eventStateActions = inject(EventStateActions);

  /** To be run in the bag's turn. The state changes only when the basket has moved and is handed over as wanted. */
  async transfer(store: Restaurant, { mode, address, givenUp = [] }: BagWish): Promise<void> {
    if (mode && !MODES.includes(mode)) throw new Error(`Unknown handoff mode: ${mode}`);
    const old = this.basket;
    let basket = old;
    let leftBehind: string[] = [];
    try {
      // the new store may not deliver, and would then refuse the basket as it is
      if (mode && Basket.isPickupMode(mode) && !old.isPickup() && old.restaurant?.canpickup) {
        await this.facade._setDeliveryMode('pickup', old);
      }
      for (const line of old.products.filter(({ id }) => givenUp.some((other) => other.id === id))) {
        await removeLine(this.oloOrderingService, old, line);
      }
      if (old.vendorid !== store.id) {
        basket = await this.oloOrderingService.transfer(old, store);
        const listed = basket.itemsnottransferred;
        leftBehind = listed?.length ? listed : this.facade.convertItemsNotTransferred(basket);
      }
      if (mode) basket = await this.setMode(basket, mode, address);
    } catch (failure) {
      await this.takeBack(old, leftBehind);
      throw failure;
    }
    const shown = await this.facade.removeHiddenProducts(basket);
    const wanted = old.products.filter(({ id }) => !givenUp.some((other) => other.id === id));
    await this.show(shown, leftBehind.length || !basket.isEmpty() ? leftBehind : namesOf(wanted), store);
    this.eventStateActions.startOrder(new StartOrderEvent({ order: shown, origin: OrderOrigin.TRANSFER }));
  }

  setMode(basket: Basket, mode: string, address?: DeliveryAddress | null): Promise<Basket> {
    if (mode === 'delivery' && address) return this.facade._setDeliveryAddress(address, basket);
    if (mode === 'dispatch' && address) return this.facade._setDispatchAddress(address, basket);
    return this.facade._setDeliveryMode(mode, basket);
  }

  private async show(basket: Basket, leftBehind: string[], store?: Restaurant): Promise<void> {
    basket.itemsnottransferred = leftBehind;
    if (this.changes.show(basket, basket, true)) await this.facade.followBasket(basket, store);
  }

  /** Undoes on the server what it can of a move, and shows the basket as it is there then, naming what it lacks. */
  private async takeBack(old: Basket, leftBehind: string[]): Promise<void> {
    const service = this.oloOrderingService;
    let basket: Basket | undefined;
    try {
      basket = await service.getBasket(old, true); // it may have moved though no answer came
      if (basket.vendorid !== old.vendorid) {
        // Lines that were never read can't be put back, and at the new store the guest at least reads their names.
        if (!old.products.length) return await this.show(basket, leftBehind);
        basket = await service.transfer(basket, Number(old.vendorid));
      }
      const lines = missingLines(old, basket).map((line) => ({ ...copiedLine(line), recipient: line.recipient }));
      if (lines.length) basket = await addLines(service, basket, lines);
      if (basket.deliverymode !== old.deliverymode || (old.deliveryaddress && !isSameStreet(basket, old))) {
        basket = await this.setMode(basket, old.deliverymode ?? 'pickup', old.deliveryaddress);
      }
      if (old.timewanted && !basket.timewanted) {
        basket = await service.timeWanted(basket, toTimeWanted(old.timewanted, old.inManualFireMode()));
      }
      if (old.coupon?.couponcode && !basket.coupon) basket = await service.applyCoupon(basket, old.coupon.couponcode);
    } catch {
      // the failed move is what the guest hears of
    }
    if (!basket) this.changes.leaveInDoubt(old);
    else await this.show(basket, namesOf(missingLines(old, basket)));
  }
}

/** By name, since lines and products get other ids at each store. */
function missingLines(old: Basket, now: Basket): BasketProduct[] {
  const present = namesOf(now.products);
  const takeOff = (name: string) => present.includes(name) && present.splice(present.indexOf(name), 1);
  return old.products.filter(({ name }) => !takeOff(String(name)));
}

function namesOf(lines: BasketProduct[]): string[] {
  return lines.map(({ name }) => String(name));
}

function isSameStreet(one: Basket, other: Basket): boolean {
  return one.deliveryaddress?.streetaddress === other.deliveryaddress?.streetaddress;
}
