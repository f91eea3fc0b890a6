/*
 * Checks that the answers of three geocoders, all for 12 Main St in Boston, end up as the same
 * address and position. The fixtures differ in shape just as the answers do, so each takes its own
 * path through ParsedAddress, GeocodeResult and PlacePrediction. Further cases cover incomplete
 * answers, an unknown provider, suggestions without a position and the comparison of addresses.
 */
import { Address } from './address';
import { GeocodeResult } from './geocode-result';
import { ParsedAddress } from './parsed-address';
import { PlacePrediction } from './place-prediction';

/**
 * Without a third argument the short name equals the long one; only the state needs two different
 * names here.
 */
const part = (type: string, long_name: string, short_name = long_name) => ({ types: [type], long_name, short_name });
/**
 * Leaves out the components of the given types: google('locality') is an answer without a city.
 */
const google = (...without: string[]) => ({
  formatted_address: '12 Main St, Boston, MA 02110, USA',
  geometry: { location: { lat: 42.3, lng: -71 } },
  address_components: [
    part('street_number', '12'),
    part('route', 'Main St'),
    part('neighborhood', 'Downtown'),
    part('locality', 'Boston'),
    part('administrative_area_level_1', 'Massachusetts', 'MA'),
    part('postal_code', '02110'),
  ].filter(({ types }) => !without.includes(types[0])),
});
const mapbox = {
  type: 'Feature',
  place_name: '12 Main St, Boston, Massachusetts 02110, United States',
  address: '12',
  text: 'Main St',
  geometry: { coordinates: [-71, 42.3] },
  context: [
    { id: 'postcode.1', text: '02110' },
    { id: 'place.1', text: 'Boston' },
    { id: 'region.1', text: 'Massachusetts', short_code: 'US-MA' },
    { id: 'country.1', text: 'United States', short_code: 'us' },
  ],
};
const radar = {
  provider: 'radar',
  formattedAddress: '12 Main St, Boston, MA 02110 USA',
  number: '12',
  street: 'Main St',
  city: 'Boston',
  state: 'Massachusetts',
  stateCode: 'MA',
  postalCode: '02110',
  country: 'US',
  geometry: { coordinates: [-71, 42.3] },
};

describe('geocoder answers', () => {
  // Google's own line of text is kept, while the other two lines are put together from the parsed
  // parts; hence the comma between state and postal code.
  it.each([
    ['google', google(), '12 Main St, Boston, MA 02110, USA'],
    ['mapbox', mapbox, '12 Main St, Boston, MA, 02110, US'],
    ['radar', radar, '12 Main St, Boston, MA, 02110, US'],
  ])('of %s become one form, also when built again', (_, answer, address) => {
    const result = new GeocodeResult(answer);
    expect(result).toMatchObject({ address, latitude: 42.3, longitude: -71 });
    expect(result.parsedAddress).toMatchObject({
      street: '12 Main St',
      city: 'Boston',
      state: 'MA',
      statename: 'Massachusetts',
      postal: '02110',
    });
    expect(result.parsedAddress!.isComplete()).toBe(true);
    // A model built from a model must not be parsed again, or the street would get its number
    // twice.
    expect(new GeocodeResult(result)).toEqual(result);
    expect(new ParsedAddress(result.parsedAddress)).toEqual(result.parsedAddress);
  });

  it('name a whole address or none', () => {
    // Without a locality the neighborhood serves as the city.
    expect(new ParsedAddress(google('locality')).city).toBe('Downtown');
    // One missing part drops the others too: the street is undefined although number and route
    // were there.
    const area = new ParsedAddress(google('postal_code'));
    expect([area.isComplete(), area.street]).toEqual([false, undefined]);
    // No parser knows this provider, so the formatted line is empty and the given text is used.
    expect(new GeocodeResult({ provider: 'other', formattedAddress: 'Somewhere' }).address).toBe('Somewhere');
  });

  it('suggest places with or without a position', () => {
    expect(new PlacePrediction({ description: 'Boston', place_id: 'x' })).toMatchObject({
      address: 'Boston',
      place_id: 'x',
      geocodeResponse: undefined,
    });
    // The address comes from the nested GeocodeResult, so it differs from the fixture's
    // formattedAddress.
    const suggestion = new PlacePrediction(radar);
    expect([suggestion.address, suggestion.geocodeResponse!.latitude]).toEqual([
      '12 Main St, Boston, MA, 02110, US',
      42.3,
    ]);
  });
});

it('an address is the same place whatever its id, and asks the geocoder with what it has', () => {
  const home = new Address({ id: 1, streetaddress: '12 Main St', state: 'MA', zipcode: '02110' });
  // The spread keeps street, building, city and postal code, the four parts that are compared.
  expect(home.equals(new Address({ ...home, id: 2, state: 'NY' }))).toBe(true);
  expect(home.equals(new Address({ ...home, building: '4b' }))).toBe(false);
  // The missing city is left out, without an empty place between the commas.
  expect(home.toGeocodeQuery()).toBe('12 Main St, MA, 02110');
});
