/*
 * Describes the start of an order and where it came from. `order` is named as a `Basket`; `origin`
 * passes as given.
 */
import { BaseModel, type Source } from '../base-model';
import { Basket } from '../basket/basket';
import type { OrderOrigin } from '../enumerations';
import { withModels } from '../model-conversion';

export class StartOrderEvent extends BaseModel {
  order?: Basket;
  origin?: OrderOrigin;

  constructor(source?: Source<StartOrderEvent>) {
    super();
    this.initialize(withModels(source, { order: Basket }));
  }
}
