import { BaseModel, type Source } from '../base-model';
import { DeliveryAddress } from './delivery-address';
import type { GeocodeResult } from './geocode-result';

const DELIVERY_FIELDS = [
  'id',
  'building',
  'streetaddress',
  'city',
  'state',
  'statename',
  'zipcode',
  'phonenumber',
  'specialinstructions',
  'latitude',
  'longitude',
] as const;

/** An address that the guest saved or typed. */
export class Address extends BaseModel {
  id = 0;
  building?: string;
  streetaddress?: string;
  city?: string;
  /** "CA"; `statename` is "California". */
  state?: string;
  statename?: string;
  zipcode?: string;
  phonenumber?: string;
  specialinstructions?: string;
  latitude?: number;
  longitude?: number;
  /** To the store that the finder has at hand. */
  distance?: number;
  /** What the geocoder found, when the address was built from that. */
  geocode?: GeocodeResult;

  constructor(source?: Source<Address>) {
    super();
    this.initialize(source);
  }

  /** The same place; id, state and instructions don't count. */
  equals(other: Partial<Address>): boolean {
    return isSamePlace(this, other);
  }

  toDeliveryAddress(): DeliveryAddress {
    return new DeliveryAddress(Object.fromEntries(DELIVERY_FIELDS.map((name) => [name, this[name]])));
  }

  setDistance(distance: number): void {
    this.distance = distance;
  }

  toGeocodeQuery(): string {
    return [this.streetaddress, this.city, this.state, this.zipcode].filter(Boolean).join(', ');
  }
}

/** The first entry of each place. The same street in another city is another place. */
export function onePerPlace(addresses: Address[] | null | undefined): Address[] {
  return (addresses ?? []).filter(
    (address, index, all) => all.findIndex((other) => isSamePlace(address, other)) === index,
  );
}

/** Lists from the browser's storage hold plain records. */
function isSamePlace(one: Partial<Address>, other: Partial<Address>): boolean {
  const parts = ['streetaddress', 'building', 'city', 'zipcode'] as const;
  return parts.every((part) => one[part] === other[part]);
}
