/*
 * Holds the status, driver and service of one delivery; the constructor of Order builds one from
 * each entry in its `deliveries`.
 */
import { BaseModel, type Source } from '../base-model';

/** Where one delivery of an order stands. */
export class DeliveryStatus extends BaseModel {
  id = 0;
  status: string | null = null;
  drivername: string | null = null;
  driverphonenumber: string | null = null;
  deliveryservice: string | null = null;

  constructor(source?: Source<DeliveryStatus>) {
    super();
    this.initialize(source);
  }
}
