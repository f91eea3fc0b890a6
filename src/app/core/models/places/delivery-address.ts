/*
 * Holds an address with null for text that isn't known, where Address leaves such fields
 * undefined. Address.toDeliveryAddress builds it from a fixed list of fields.
 */
import { BaseModel, type Source } from '../base-model';

/** Where a basket or an order goes to. */
export class DeliveryAddress extends BaseModel {
  id = 0;
  building: string | null = null;
  streetaddress: string | null = null;
  city: string | null = null;
  state: string | null = null;
  statename: string | null = null;
  zipcode: string | null = null;
  phonenumber: string | null = null;
  specialinstructions: string | null = null;
  /**
   * Not among the fields that Address passes on, so an address converted from there keeps true.
   */
  isdefault = true;
  latitude?: number | null;
  longitude?: number | null;

  constructor(source?: Source<DeliveryAddress>) {
    super();
    this.initialize(source);
  }
}
