import { BaseModel, type Source } from '../base-model';

/** An event without a record of its own. */
export class GenericTrackingEvent extends BaseModel {
  event_name?: string;
  /** The name where `event_name` is absent. */
  event?: string;
  params?: Record<string, unknown>;
  /** Parameters of the older form, used without `params`. */
  category?: string;
  action?: string;
  label?: unknown;

  constructor(source?: Source<GenericTrackingEvent>) {
    super();
    this.initialize(source);
  }
}
