/*
 * Turns a geocoder's answer into one record with a line of text, a position and, where the answer
 * allows it, a parsed address. The constructor lays the results of position() and texts() over the
 * raw answer; texts() leaves the splitting into parts to ParsedAddress.
 */
import { AddressComponent } from './address-component';
import { BaseModel, type Source } from '../base-model';
import type { GeocoderAnswer } from './geocoder-answer';
import { ParsedAddress } from './parsed-address';

/** A place that a geocoder found. */
export class GeocodeResult extends BaseModel {
  /** One line of text. */
  address?: string;
  latitude?: number;
  longitude?: number;
  address_components?: AddressComponent[];
  parsedAddress?: ParsedAddress;
  /** The geocoder that answered, such as "radar"; the parsed address depends on it. */
  provider?: string;

  constructor(answer?: (GeocoderAnswer & Omit<Partial<GeocodeResult>, keyof GeocoderAnswer>) | null) {
    super();
    if (!answer) return;
    // The order of the spreads matters: Mapbox's `address` is the house number "12" and has to
    // give way to the full line. A finished GeocodeResult goes in unparsed, since its `address`
    // already is that line.
    this.initialize(
      answer instanceof GeocodeResult ? answer : { ...answer, ...position(answer.geometry), ...texts(answer) },
    );
  }
}

function position(geometry: GeocoderAnswer['geometry']): Source<GeocodeResult> {
  if (geometry?.location) return { latitude: geometry.location.lat, longitude: geometry.location.lng };
  // Longitude comes first: [-71, 42.3] becomes latitude 42.3 and longitude -71.
  if (geometry?.coordinates) return { latitude: geometry.coordinates[1], longitude: geometry.coordinates[0] };
  return {};
}

function texts(answer: GeocoderAnswer): Source<GeocodeResult> {
  const address = answer.formattedAddress || answer.formatted_address || answer.addressLabel || answer.placeLabel;
  if (Array.isArray(answer.address_components)) {
    const address_components = answer.address_components.map((component) => new AddressComponent(component));
    return { address, address_components, parsedAddress: new ParsedAddress(answer) };
  }
  // A bare label has no parts to parse, so parsedAddress stays out.
  if (!answer.place_name && !answer.formattedAddress) return { address };
  const parsedAddress = new ParsedAddress(answer);
  return { address: parsedAddress.format() || address || answer.place_name, parsedAddress };
}
