/** The places that the address search knows. */
export interface Place {
  layer: 'address' | 'place';
  number: string;
  street: string;
  city: string;
  stateCode: string;
  postalCode: string;
  latitude: number;
  longitude: number;
  /** False where no kitchen delivers, however near it is. */
  delivered: boolean;
}

/**
 * Must list each code used in the two tables below; for a code without an entry, `geoRecord` would
 * give no `state`.
 */
const STATES: Record<string, string> = { OH: 'Ohio', CO: 'Colorado', AZ: 'Arizona', ON: 'Ontario', NE: 'Nebraska' };

// prettier-ignore
const ADDRESSES: [string, number, number, boolean?][] = [
  ['12 Juniper Lane, Linden Grove, OH 43091', 40.0655, -82.9291],
  ['12 Juniper Lane, Union Mills, OH 43077', 40.095, -83.0551, false],
  ['845 Canal Street, Linden Grove, OH 43091', 40.048, -82.9502],
  ['300 Prairie View Road, Pine Hollow, OH 43086', 40.16, -82.8502],
  ['19 Lantern Court, Cedar Heights, CO 80699', 39.7751, -105.0388],
  ['702 Ocotillo Drive, Mesa Vista, AZ 85399', 33.4901, -112.0655],
  ['45 Harbour View Crescent, Port Alder, ON L8Z 9Z8', 43.2151, -79.7755],
  ['1 Silo Road, Dry Creek, NE 69399', 42.201, -101.5012],
  ['Juniper Trail, Linden Grove, OH', 40.0701, -82.9255],
];
/**
 * Towns have no street, number or postal code, and are marked as not delivered, since a town alone
 * is no address to bring food to.
 */
const TOWNS: [string, number, number][] = [
  ['Linden Grove, OH', 40.061, -82.935],
  ['Cedar Heights, CO', 39.7702, -105.0431],
  ['Port Alder, ON', 43.2105, -79.7804],
];

export const PLACES: Place[] = [
  ...ADDRESSES.map(([text, latitude, longitude, delivered = true]): Place => {
    // Expects exactly three parts parted by a comma and a space, so a street must not contain that
    // pair itself.
    const [way, city, region] = text.split(', ');
    // The number is optional: "12 Juniper Lane" gives '12' and 'Juniper Lane', while "Juniper
    // Trail" gives an empty number and the whole text as street.
    const [, number = '', street] = /^(\d+)? ?(.*)$/.exec(way) ?? [];
    // Two letters, then the postal code after one space: "ON L8Z 9Z8" gives 'ON' and 'L8Z 9Z8'.
    // Plain "OH" leaves the postal code empty.
    const stateCode = region.slice(0, 2);
    return {
      layer: 'address',
      number,
      street,
      city,
      stateCode,
      postalCode: region.slice(3),
      latitude,
      longitude,
      delivered,
    };
  }),
  ...TOWNS.map(([text, latitude, longitude]): Place => {
    const [city, stateCode] = text.split(', ');
    return {
      layer: 'place',
      number: '',
      street: '',
      city,
      stateCode,
      postalCode: '',
      latitude,
      longitude,
      delivered: false,
    };
  }),
];

/** The answer of the address search; parts that a place lacks are left out. */
export function geoRecord(place: Place) {
  // The point at the end lists longitude before latitude, as GeoJSON requires, the reverse of the
  // order in the tables.
  const { layer, number, street, city, stateCode, postalCode, latitude, longitude } = place;
  // Dropping empty parts before joining avoids stray spaces and commas, so a town reads "Linden
  // Grove, OH".
  const addressLabel = [number, street].filter(Boolean).join(' ');
  const region = [stateCode, postalCode].filter(Boolean).join(' ');
  // Ontario is the one Canadian code in `STATES`; a place in another province would need this test
  // widened.
  const canadian = stateCode === 'ON';
  return {
    formattedAddress: [addressLabel, city, region].filter(Boolean).join(', '),
    addressLabel: addressLabel || undefined,
    placeLabel: layer === 'place' ? city : undefined,
    number: number || undefined,
    street: street || undefined,
    city,
    state: STATES[stateCode],
    stateCode,
    postalCode: postalCode || undefined,
    country: canadian ? 'Canada' : 'United States',
    countryCode: canadian ? 'CA' : 'US',
    layer,
    latitude,
    longitude,
    geometry: { type: 'Point', coordinates: [longitude, latitude] },
  };
}
