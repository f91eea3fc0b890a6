import { toUSD } from '../../util/numbers';
import { BaseModel, type Source } from '../base-model';
import { BasketChoice } from './basket-choice';
import { withModels } from '../model-conversion';
import type { Product } from '../menu/product';

/** One line of a basket, a placed order or a favourite order. */
export class BasketProduct extends BaseModel {
  id: number | null = null;
  choicecustomfields: unknown[] = [];
  options: unknown[] | null = null;
  /** Requests say `productid`, baskets `productId`. */
  productid: number | null = null;
  productId: number | null = null;
  quantity: number | null = null;
  /** The quantity as the line was read, to tell whether the guest has changed it. */
  original_quantity: number | null = null;
  recipient: string | null = '';
  specialinstructions: string | null = null;
  choices: BasketChoice[] = [];
  status: string | null = null;
  totalcost: number | null = null;
  /** The choices with equal ones gathered, for display. */
  displayChoices: BasketChoice[] = [];
  name: string | null = null;
  costperproduct: number | null = null;
  disabled = false;
  /** The line's product on the menu, when the store still has it. */
  categoryProduct?: Product | null;

  constructor(source?: Source<BasketProduct>) {
    super();
    const copy = withModels(source, { choices: BasketChoice });
    if (!copy) return;
    copy.original_quantity ??= copy.quantity ?? null;
    if (copy.choices) copy.displayChoices ??= gatherChoices(copy.choices);
    copy.costperproduct ??= costOfOne(copy.totalcost, copy.quantity);
    this.initialize(copy);
  }
}

function costOfOne(totalcost: number | null | undefined, quantity: number | null | undefined): number | null {
  if (totalcost == null || !quantity || quantity < 1) return null;
  return quantity === 1 ? totalcost : toUSD(totalcost / quantity);
}

function gatherChoices(choices: BasketChoice[]): BasketChoice[] {
  const gathered = new Map<string, BasketChoice>();
  for (const choice of choices) {
    const key = `${choice.name} ${choice.price ?? 0}`;
    const same = gathered.get(key);
    if (same) same.quantity! += choice.quantity ?? 1;
    else gathered.set(key, new BasketChoice({ ...choice, quantity: choice.quantity ?? 1 }));
  }
  return [...gathered.values()];
}
