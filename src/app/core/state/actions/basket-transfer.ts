import { inject } from '@angular/core';
import { OloOrderingService } from '../../../api/clients/olo-ordering-service';
import { Basket } from '../../models/basket';
import type { BasketProduct } from '../../models/basket-product';
import type { DeliveryAddress } from '../../models/delivery-address';
import { OrderOrigin } from '../../models/enumerations';
import type { Restaurant } from '../../models/restaurant';
import { StartOrderEvent } from '../../models/start-order-event';
import { failureKind, failureMessage, failureStatus } from '../../util/failures';
import { EventStateActions } from '../event-state-actions';
import type { StateAction } from './state-action';
import { copiedLine } from './basket-lines';
import { OperationGroup } from './operation-group';

const MODES = ['pickup', 'curbside', 'drivethru', 'dinein', 'delivery', 'dispatch'];
/** The ordering service's words for a basket whose lines don't fit the new store or its mode. */
const UNFIT_LINES = /Please make a selection|currently unavailable/;

/** Where the guest wants the basket, and how far it has come. */
interface Move {
  store: Restaurant;
  mode?: string | null;
  address?: DeliveryAddress | null;
  basket: Basket;
  leftBehind: string[];
  /** Lines taken out of the basket so that it could move. */
  deleted: BasketProduct[];
}

/** Moving the basket to another store. The state changes only when the server's basket has moved. */
export class BasketTransfer extends OperationGroup {
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly eventStateActions = inject(EventStateActions);

  async transferBasket(
    store: Restaurant,
    mode?: string | null,
    address?: DeliveryAddress | null,
  ): Promise<StateAction<Basket>> {
    try {
      return await this.changes.inTurn(() => this.transfer(store, mode, address));
    } catch (failure) {
      throw this.report(failure);
    }
  }

  async bringBasket(store: Restaurant): Promise<void> {
    if (store.supportsbaskettransfers) {
      try {
        await this.changes.inTurn(() => this.transfer(store));
        return;
      } catch (failure) {
        if (!isRefusal(failure)) throw this.report(failure);
      }
    }
    this.eventStateActions.setRWGToken(null);
    await this.facade.createBasket(store);
  }

  private async transfer(
    store: Restaurant,
    mode?: string | null,
    address?: DeliveryAddress | null,
  ): Promise<StateAction<Basket>> {
    if (mode && !MODES.includes(mode)) throw new Error(`Unknown handoff mode: ${mode}`);
    const old = this.basket;
    const move: Move = { store, mode, address, basket: old, leftBehind: [], deleted: [] };
    try {
      // the new store may not deliver, and would then refuse the basket as it is
      if (mode && Basket.isPickupMode(mode) && !old.isPickup() && old.restaurant?.canpickup) {
        await this.facade._setDeliveryMode('pickup', old);
      }
      await this.advance(move).catch((failure) => this.advanceWithoutLines(move, failure));
    } catch (failure) {
      if (move.basket === old) await this.stay(old, move.deleted);
      else await this.show(move); // at the new store, though not in the wanted mode
      throw failure;
    }
    const action = await this.show(move);
    this.eventStateActions.startOrder(new StartOrderEvent({ order: action.payload, origin: OrderOrigin.TRANSFER }));
    return action;
  }

  private async advance(move: Move): Promise<void> {
    if (move.basket.vendorid !== move.store.id) {
      const moved = await this.oloOrderingService.transfer(move.basket, move.store);
      const listed = moved.itemsnottransferred;
      move.leftBehind.push(...(listed?.length ? listed : this.facade.convertItemsNotTransferred(moved)));
      move.basket = moved;
    }
    if (move.mode) move.basket = await this.setMode(move.basket, move.mode, move.address);
  }

  /** A second and last try without the lines; the guest then reads which ones are gone. */
  private async advanceWithoutLines(move: Move, failure: unknown): Promise<void> {
    if (!UNFIT_LINES.test(failureMessage(failure))) throw failure;
    const { products } = await this.oloOrderingService.getBasket(move.basket, true);
    for (const line of products) {
      await this.oloOrderingService.deleteFromBasket(move.basket, line);
      move.deleted.push(line);
    }
    await this.advance(move);
  }

  private setMode(basket: Basket, mode: string, address?: DeliveryAddress | null): Promise<Basket> {
    if (mode === 'delivery' && address) return this.facade._setDeliveryAddress(address, basket);
    if (mode === 'dispatch' && address) return this.facade._setDispatchAddress(address, basket);
    return this.facade._setDeliveryMode(mode, basket);
  }

  private async show({ basket, leftBehind, deleted, store }: Move): Promise<StateAction<Basket>> {
    const shown = await this.facade.removeHiddenProducts(basket);
    shown.itemsnottransferred = [...leftBehind, ...deleted.map((line) => String(line.name))];
    const action = this.changes.put(shown, true);
    await this.facade.followBasket(shown, store);
    return action;
  }

  /** Undoes on the server what was changed for the move, and shows the basket as it is there. */
  private async stay(old: Basket, deleted: BasketProduct[]): Promise<void> {
    try {
      let basket = await this.oloOrderingService.getBasket(old, true);
      if (basket.vendorid === old.vendorid) {
        if (basket.deliverymode !== old.deliverymode) {
          basket = await this.setMode(basket, old.deliverymode ?? 'pickup', old.deliveryaddress);
        }
        const lines = deleted.map((line) => ({ ...copiedLine(line), recipient: line.recipient }));
        if (lines.length) basket = await this.oloOrderingService.addToBasket(basket, lines);
      }
      if (!this.changes.show(basket)) return;
      if (basket.vendorid !== old.vendorid) await this.facade.followBasket(basket); // it had moved, only the answer was lost
    } catch {
      // out of reach: the old basket stays as the guest knows it
    }
  }
}

/** The service itself said no; a lost connection, an overload or a broken server says nothing about the basket. */
function isRefusal(failure: unknown): boolean {
  return failureKind(failure) === 'refusal' && failureStatus(failure) !== 401; // that one is about the session
}
