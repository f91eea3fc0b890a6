import { inject } from '@angular/core';
import { OloOrderingService } from '../../../api/clients/olo-ordering-service';
import type { Basket } from '../../models/basket';
import type { BasketProduct } from '../../models/basket-product';
import type { Restaurant } from '../../models/restaurant';
import type { StateAction } from './state-action';
import { OperationGroup } from './operation-group';

type Change = StateAction<Basket> | void;

/** Adding, changing and deleting the basket's product lines. */
export class BasketLines extends OperationGroup {
  private readonly oloOrderingService = inject(OloOrderingService);

  async addToBasket(products: object[], store: Restaurant | null | undefined, validate: boolean): Promise<Change> {
    const beginAt = store ?? (this.state.basket ? null : this.state.selectedLocation);
    if (beginAt) await this.facade.createBasket(beginAt);
    return this.change(() => this.oloOrderingService.addToBasket(this.basket, products), validate);
  }

  updateInBasket(lines: BasketProduct[], validate: boolean): Promise<Change> {
    const products = lines.map((line) => ({
      ...copiedLine(line),
      productid: line.id, // the line itself; only new lines name the menu's product here
      productId: line.productId ?? line.productid,
      recipient: line.recipient,
    }));
    return this.change(() => this.oloOrderingService.updateInBasket(this.basket, products), validate);
  }

  deleteFromBasket(line: BasketProduct, validate: boolean): Promise<Change> {
    return this.change(() => this.oloOrderingService.deleteFromBasket(this.basket, line), validate);
  }

  convertItemsNotTransferred(basket: Record<string, unknown>): string[] {
    const positions = Object.keys(basket).filter((key) => /^\d+$/.test(key));
    return positions.sort((a, b) => Number(a) - Number(b)).map((position) => String(basket[position]));
  }

  /**
   * Shows what the server made of a change. Of several lines it may take some and refuse others, so after a failure the
   * basket is read anew; a list of refused lines is the caller's to show and isn't stored.
   */
  private async change(send: () => Promise<Basket>, validate: boolean): Promise<Change> {
    let answer: Basket;
    try {
      answer = await send();
    } catch (failure) {
      await this.readAnew();
      throw this.report(failure);
    }
    const refused: unknown = answer['errors'];
    if (Array.isArray(refused) && refused.length) {
      await this.readAnew();
      throw refused;
    }
    const action = this.facade.dispatch('SET_BASKET', answer);
    return validate ? this.facade.validateBasket().catch(() => this.facade.getBasket()) : action;
  }

  private async readAnew(): Promise<void> {
    await this.facade.refreshBasket().catch(() => {
      // the failed change is what the guest hears of
    });
  }
}

/** A basket's line as the order for a new one, in this basket or another. */
export function copiedLine(line: BasketProduct) {
  return {
    productid: line.productId,
    quantity: Number(line.quantity),
    specialinstructions: line.specialinstructions,
    choices: line.choices.map(({ choiceid, quantity }) => ({ choiceid, quantity })),
  };
}
