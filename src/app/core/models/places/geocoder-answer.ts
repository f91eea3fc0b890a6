import type { AddressComponent } from './address-component';

/** A place as one of the three geocoders gives it. */
export interface GeocoderAnswer {
  /** Added by the client that asked. */
  provider?: string;
  /** Google has `location`, the others `coordinates`: longitude first. */
  geometry?: { location?: { lat: number; lng: number }; coordinates?: number[] };

  // Google
  formatted_address?: string;
  address_components?: Partial<AddressComponent>[];
  description?: string;

  // Mapbox
  type?: string;
  place_name?: string;
  /** The house number. */
  address?: string;
  text?: string;
  context?: { id: string; text?: string; short_code?: string }[];

  // Radar
  formattedAddress?: string;
  addressLabel?: string;
  placeLabel?: string;
  number?: string;
  street?: string;
  city?: string;
  /** "California"; `stateCode` is "CA". */
  state?: string | null;
  stateCode?: string;
  postalCode?: string;
}
