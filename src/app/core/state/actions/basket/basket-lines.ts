import { inject } from '@angular/core';
import { OloOrderingService } from '../../../../api/clients/olo-ordering-service';
import type { Basket } from '../../../models/basket/basket';
import type { BasketChoice } from '../../../models/basket/basket-choice';
import { BasketProduct } from '../../../models/basket/basket-product';
import { linesKnown } from '../../../models/basket/lines-known';
import type { Restaurant } from '../../../models/stores/restaurant';
import { failureKind } from '../../../util/failures';
import type { BasketChange } from './basket-changes';
import type { StateAction } from '../state-action';
import { OperationGroup } from '../operation-group';

type Change = StateAction<Basket> | void;
type WantedChoice = Pick<BasketChoice, 'choiceid' | 'quantity'>;
type WantedLine = Partial<Pick<BasketProduct, 'productid' | 'quantity' | 'specialinstructions'>> & {
  choices?: WantedChoice[];
};

/** Adding, changing and deleting the basket's product lines. */
export class BasketLines extends OperationGroup {
  private readonly oloOrderingService = inject(OloOrderingService);

  async addToBasket(products: object[], store: Restaurant | null | undefined, validate: boolean): Promise<Change> {
    // Only beside the lines that were there before can a new one be told, should its answer be lost.
    const { basket: bag } = this.state;
    if (bag && !linesKnown(bag) && !this.changes.isInDoubt(bag)) await this.facade.getBasket(true);
    const beginAt = store ?? (this.state.basket ? null : this.state.selectedLocation);
    if (beginAt) await this.facade.createBasket(beginAt);
    return this.changeLines(validate, {
      send: (basket) => addLines(this.oloOrderingService, basket, products),
      tidy: (now, before) => withoutEchoes(this.oloOrderingService, now, before, products),
      arrived: (now, before) =>
        linesKnown(before) &&
        products.every((wanted: WantedLine) => countOf(wanted, now) >= countOf(wanted, before) + quantityOf(wanted)),
    });
  }

  updateInBasket(lines: BasketProduct[], validate: boolean): Promise<Change> {
    const products = (basket: Basket) =>
      lines.map((line) => ({
        ...copiedLine(line),
        productid: this.changes.lineId(line, basket), // the line itself; only new lines name the menu's product here
        productId: line.productId ?? line.productid,
        recipient: line.recipient,
      }));
    return this.changeLines(validate, {
      send: (basket) => this.oloOrderingService.updateInBasket(basket, products(basket)),
      arrived: (now) =>
        lines.every((wanted) =>
          now.products.some((line) => line.id === this.changes.lineId(wanted, now) && isSameLine(line, wanted)),
        ),
    });
  }

  async deleteFromBasket(line: BasketProduct, validate: boolean): Promise<Change> {
    const change = await this.changeLines(validate, {
      send: (basket) =>
        removeLine(
          this.oloOrderingService,
          basket,
          new BasketProduct({ ...line, id: this.changes.lineId(line, basket) }),
        ),
      arrived: (now) => now.products.every(({ id }) => id !== this.changes.lineId(line, now)),
    });
    this.facade.detachBasket().catch(() => {
      // reported; the check before the checkout tries again
    });
    return change;
  }

  convertItemsNotTransferred(basket: object): string[] {
    const listed = Object.entries(basket).filter(([key]) => /^\d+$/.test(key)); // such keys come in rising order
    return listed.map(([, name]) => String(name));
  }

  /** Of several lines the server may take some and refuse others; that list is the caller's to show and isn't stored. */
  private async changeLines(validate: boolean, change: BasketChange): Promise<Change> {
    const send = async (basket: Basket) => {
      const answer = await change.send(basket);
      const refused: unknown = answer.errors;
      if (Array.isArray(refused) && refused.length) throw refused;
      return answer;
    };
    const action = await this.changes.change({ ...change, send }).catch((failure: unknown) => {
      throw Array.isArray(failure) ? failure : this.report(failure);
    });
    return validate ? this.facade.validateBasket().catch(() => this.facade.getBasket()) : action;
  }
}

/** The one way to add lines, to whichever basket. Gives the answer, which also names those that the store has refused. */
export async function addLines(ordering: OloOrderingService, basket: Basket, products: object[]): Promise<Basket> {
  const answer = await ordering.addToBasket(basket, products);
  const { errors } = answer;
  const refused = new Set(errors?.map(({ productid }) => productid)).size; // a line may be refused for several reasons
  const tidy = await withoutEchoes(ordering, answer, basket, products, refused);
  return Object.assign(tidy, { errors });
}

/** The one way to take a line out of a basket. One that is gone already counts as removed. */
export async function removeLine(ordering: OloOrderingService, basket: Basket, line: BasketProduct): Promise<Basket> {
  try {
    return await ordering.deleteFromBasket(basket, line);
  } catch (failure) {
    const now = failureKind(failure) === 'refusal' && (await ordering.getBasket(basket, true).catch(() => null));
    if (!now || now.products.some(({ id }) => id === line.id)) throw failure;
    return now;
  }
}

/**
 * When a connection breaks before the answer, browsers send the request again by themselves, and not only once: the new lines
 * are then several copies of those that were sent.
 */
async function withoutEchoes(
  ordering: OloOrderingService,
  answer: Basket,
  before: Basket,
  sent: WantedLine[],
  refused = 0,
): Promise<Basket> {
  const added = answer.products.filter((line) => before.products.every(({ id }) => id !== line.id));
  const copies = added.length / (sent.length - refused);
  const alike = (line: BasketProduct) =>
    added.filter((other) => other.productId === line.productId && isSameLine(other, line));
  const isAsSent = (line: BasketProduct) =>
    sent.some((wanted) => Number(wanted.productid) === line.productId && quantityOf(wanted) === line.quantity);
  const isRepeated =
    Number.isInteger(copies) && added.every((line) => isAsSent(line) && alike(line).length % copies === 0);
  if (!linesKnown(before) || !isRepeated) return answer;
  let basket = answer;
  for (const line of added) {
    const same = alike(line);
    if (same.indexOf(line) >= same.length / copies) basket = await removeLine(ordering, basket, line);
  }
  return basket;
}

function quantityOf({ quantity }: { quantity?: number | null }): number {
  return Number(quantity ?? 1);
}

/** The store may add choices of its own to those that the guest made. */
function isMadeAs(line: BasketProduct, { choices, specialinstructions }: WantedLine): boolean {
  const isOnLine = (wanted: WantedChoice) =>
    line.choices.some(
      (choice) => `${choice.choiceid}` === `${wanted.choiceid}` && quantityOf(choice) === quantityOf(wanted),
    );
  return (
    (choices ?? []).every(isOnLine) && (line.specialinstructions ?? '').trim() === (specialinstructions ?? '').trim()
  );
}

function isSameLine(line: BasketProduct, wanted: BasketProduct): boolean {
  return (
    line.quantity === quantityOf(wanted) && line.choices.length === wanted.choices.length && isMadeAs(line, wanted)
  );
}

function countOf(wanted: WantedLine, basket: Basket): number {
  return basket.products
    .filter((line) => line.productId === Number(wanted.productid) && isMadeAs(line, wanted))
    .reduce((count, line) => count + quantityOf(line), 0);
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
