/*
 * Checks that a guest's zipcode and a store's zip give the same text, and that missing parts leave
 * no stray commas.
 */
import { addressText } from './address-text';

it.each([
  [{ streetaddress: '12 Juniper Lane', building: 'Apt 4', city: 'Linden Grove', state: 'OH', zipcode: '43091' }],
  [{ streetaddress: '12 Juniper Lane', building: 'Apt 4', city: 'Linden Grove', state: 'OH', zip: '43091' }],
])('writes an address, be it a guest’s or a store’s', (place) => {
  expect(addressText(place)).toBe('12 Juniper Lane, Apt 4, Linden Grove, OH\u00a043091');
  // Without a state, the zip follows the comma directly.
  expect(addressText({ ...place, building: '', state: null })).toBe('12 Juniper Lane, Linden Grove, 43091');
  expect(addressText({ ...place, city: null, zip: null, zipcode: null })).toBe('12 Juniper Lane, Apt 4, OH');
});
