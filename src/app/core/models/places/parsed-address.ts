/*
 * Brings the answers of Google, Mapbox and Radar to the same address fields. The constructor lets
 * addressFields pick the parser by the answer's shape or provider, then lays the parsed fields
 * over the raw ones. isComplete and format work on the outcome and need not know which geocoder
 * answered.
 */
import { AddressComponent } from './address-component';
import { BaseModel, type Source } from '../base-model';
import type { GeocoderAnswer } from './geocoder-answer';

/** A geocoder's answer as an address, whichever of the three geocoders gave it. */
export class ParsedAddress extends BaseModel {
  /** House number. */
  number?: string;
  /** House number and street. */
  street?: string;
  city?: string;
  /** "CA"; `statename` is "California". */
  state?: string | null;
  statename?: string | null;
  postal?: string;
  /**
   * Set by the Google parser only, and null there when the answer has none; isComplete doesn't ask
   * for it.
   */
  subpremise?: string | null;
  country?: string;
  address_components?: AddressComponent[];

  constructor(answer?: (GeocoderAnswer & Omit<Partial<ParsedAddress>, keyof GeocoderAnswer>) | null) {
    super();
    if (!answer) return;
    // Parsed fields come last because Radar's own `state` is the full name and must yield to the
    // code. A finished ParsedAddress is taken as it is: its street is already "12 Main St", and a
    // second pass would make it "12 12 Main St".
    this.initialize(answer instanceof ParsedAddress ? answer : { ...answer, ...addressFields(answer) });
  }

  isComplete(): boolean {
    // Null, undefined and empty text all count as missing, since the parsers differ in which of
    // them they use.
    return [this.number, this.street, this.city, this.state, this.postal].every(Boolean);
  }

  /** One line of text. */
  format(): string {
    const rest = [this.city, this.state, this.postal, this.country].filter(Boolean).map((part) => `${part}, `);
    // The street already contains the house number, so the number stands in only when there is no
    // street. With no parts at all the result is an empty text, on which GeocodeResult falls back
    // to the geocoder's own line.
    return `${this.street || this.number || ''}, ${rest.join('')}`.trim().replace(/^,|,$/g, '');
  }
}

function addressFields(answer: GeocoderAnswer): Source<ParsedAddress> {
  // Decided by shape before provider, so Google and Mapbox answers need no provider; a Radar
  // answer without one gets no parsed fields.
  if (Array.isArray(answer.address_components)) return fromGoogle(answer.address_components);
  if (answer.type === 'Feature') return fromMapbox(answer);
  if (answer.provider === 'radar') return fromRadar(answer);
  return {};
}

/** Nothing unless the answer names a whole address: an area alone is no place to deliver to. */
function fromGoogle(list: Source<AddressComponent>[]): Source<ParsedAddress> {
  const address_components = list.map((component) => new AddressComponent(component));
  // If several components carry the type, the last one wins.
  const last = (type: string) => address_components.findLast((component) => component.types?.includes(type));
  const number = last('street_number')?.long_name;
  const route = last('route')?.long_name;
  const city = (last('locality') ?? last('neighborhood'))?.long_name;
  const region = last('administrative_area_level_1');
  const postal = last('postal_code')?.long_name;
  // The components are still returned, so a caller can look at them even though no address fields
  // are set.
  if (!number || !route || !city || !region || !postal) return { address_components };
  const subpremise = last('subpremise')?.long_name ?? null;
  return {
    address_components,
    number,
    street: `${number} ${route}`,
    city,
    state: region.short_name,
    statename: region.long_name,
    postal,
    subpremise,
  };
}

function fromMapbox(answer: GeocoderAnswer): Source<ParsedAddress> {
  // Ids look like "postcode.1", so the kind with its dot finds the entry whatever follows.
  const entry = (kind: string) => answer.context?.find((part) => String(part.id).includes(kind));
  const region = entry('region.');
  return {
    number: answer.address,
    street: answer.address && answer.text ? `${answer.address} ${answer.text}` : answer.text,
    city: entry('place.')?.text ?? null,
    state: region?.short_code?.split('-')[1] ?? null,
    statename: region?.text ?? null,
    postal: entry('postcode.')?.text ?? null,
    country: entry('country.')?.short_code?.toUpperCase() ?? null,
  };
}

function fromRadar({ number, street, city, state, stateCode, postalCode }: GeocoderAnswer): Source<ParsedAddress> {
  // Sets no country: the answer's own, such as "US", remains from the constructor's spread and
  // ends the formatted line.
  return {
    number: number || '',
    street: number && street ? `${number} ${street}` : street || '',
    city: city || '',
    state: stateCode || '',
    statename: state || '',
    postal: postalCode || '',
  };
}
