import type { PaymentMethodBase } from './payment-method-base';
import { BaseModel, type Source } from '../../core/models/base-model';

/** Told when a payment method was added, selected or removed: its component and all of them. */
export class PaymentMethodsChange extends BaseModel {
  changed?: PaymentMethodBase;
  list: (PaymentMethodBase | undefined)[] = [];

  constructor(source?: Source<PaymentMethodsChange>) {
    super();
    this.initialize(source);
  }
}
