/*
 * Describes a view of a store. `location` is passed on without naming a model class.
 */
import { BaseModel, type Source } from '../base-model';
import type { Restaurant } from '../stores/restaurant';

export class StoreViewedEvent extends BaseModel {
  location?: Restaurant;

  constructor(source?: Source<StoreViewedEvent>) {
    super();
    this.initialize(source);
  }
}
