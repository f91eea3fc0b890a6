import { BaseModel, type Source } from '../base-model';

/** An account that awaits the code sent by `deliveryMedium`. */
export class PendingConfirmation extends BaseModel {
  deliveryMedium?: string;
  userId?: string;

  constructor(source?: Source<PendingConfirmation>) {
    super();
    this.initialize(source);
  }
}
