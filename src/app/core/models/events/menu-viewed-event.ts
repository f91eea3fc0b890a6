/*
 * Describes a view of the menu by handoff mode and store name.
 */
import { BaseModel, type Source } from '../base-model';

export class MenuViewedEvent extends BaseModel {
  handoffMode?: string;
  locationName?: string;

  constructor(source?: Source<MenuViewedEvent>) {
    super();
    this.initialize(source);
  }
}
