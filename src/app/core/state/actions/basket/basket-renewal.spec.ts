/*
 * Checks that a bag's copy keeps the old handoff mode while the store offers it, and otherwise
 * takes another that the store does offer.
 */
import { Basket } from '../../../models/basket/basket';
import { Restaurant } from '../../../models/stores/restaurant';
import { renewedMode } from './basket-renewal';

it.each([
  ['pickup', { canpickup: true, supportscurbside: true }, 'pickup'],
  ['pickup', { canpickup: false, supportscurbside: true }, 'curbside'],
  ['pickup', { canpickup: false, supportsdrivethru: true }, 'drivethru'],
  ['curbside', { canpickup: true, supportscurbside: true }, 'curbside'],
  ['curbside', { canpickup: true }, 'pickup'],
  ['drivethru', { canpickup: true, supportscurbside: true, supportsdrivethru: true }, 'drivethru'],
  ['dinein', { canpickup: true, supportsdinein: true }, 'dinein'],
  ['delivery', { candeliver: true, supportsdispatch: true }, 'delivery'],
  ['delivery', { supportsdispatch: true }, 'dispatch'],
])('a %s bag at a store with %o goes on as %s', (deliverymode, offers, expected) => {
  // The address, not the mode's name, makes `renewedMode` ask the store for its delivery mode;
  // without one, the two delivery rows would go through `pickupModeAt` like the rest.
  const deliveryaddress = deliverymode === 'delivery' ? { streetaddress: '12 Juniper Lane' } : null;
  expect(renewedMode(new Basket({ deliverymode, deliveryaddress, restaurant: new Restaurant(offers) }))).toBe(expected);
});
