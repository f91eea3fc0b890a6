/*
 * Checks which addresses a kiosk at the store "elm" may open and where the others lead.
 */
import { kioskDetour } from './kiosk-guard';

const MENU = '/location/elm/menu';

it.each([
  ['', MENU],
  ['menu/sides/fries', `${MENU}/sides/fries`],
  ['order/finder', MENU],
  ['order/actions/delivery', MENU],
  ['locations', MENU],
  ['location/elm', MENU],
  ['location/oak/menu/sides', MENU],
  ['location/elm/menu/sides/fries', undefined],
  ['order/recent/order-details/7', undefined],
  ['order/checkout', undefined],
  ['account/login', undefined],
])('leads a kiosk from "/%s" to %s', (address, detour) => {
  // The optional call turns the null of an allowed address into undefined, which is what the table
  // expects.
  expect(kioskDetour(address.split('/'), 'elm')?.join('/')).toBe(detour);
});
