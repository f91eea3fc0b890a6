/*
 * Describes a page view by its address and title, both optional.
 */
import { BaseModel, type Source } from '../base-model';

export class PageViewedEvent extends BaseModel {
  url?: string;
  title?: string;

  constructor(source?: Source<PageViewedEvent>) {
    super();
    this.initialize(source);
  }
}
