/*
 * Runs the route guards through one table of situations, each with its own state, settings and
 * platform. Every row builds its guard anew by dependency injection and compares the answer with
 * true or with the address the guest is led to.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { Basket } from '../../models/basket/basket';
import { type Settings, settingsStore } from '../../settings/settings-store';
import { AppStateSelectors } from '../../state/app-state-selectors';
import { AuthenticatedGuard } from './authenticated-guard';
import { BasketGuard } from './basket-guard';
import { CurbsideFieldsGuard } from './curbside-fields-guard';
import { MobileAppGuard } from './mobile-app-guard';

const guest = { authentication: { firstname: 'Dana' } };
/**
 * A required curbside question without an answer, which alone keeps a curbside basket from the
 * checkout. The cases below change one property at a time to show which of them matter.
 */
const carColor = { value: '', isrequired: true, scope: 'curbside details', label: 'Car color' };
/**
 * `change` is spread last and so overrides the field: `{ value: 'red' }` answers the question, and
 * `{ scope: 'delivery' }` makes it irrelevant to curbside.
 */
const curbside = (change: object) => ({
  basket: new Basket({ deliverymode: 'curbside', customfields: [{ ...carColor, ...change }] }),
});

/**
 * Just enough of a guard for the table: these guards decide without looking at the route, so
 * `canActivate` is called with no arguments.
 */
type Guard = Type<{ canActivate(): unknown }>;

/** True where the guest may go on, else the address to which they are led. */
const cases: [string, boolean | string, Guard, state: object, settings?: Settings, platform?: string][] = [
  ['a signed-in guest', true, AuthenticatedGuard, guest],
  ['nobody signed in', '/', AuthenticatedGuard, {}],
  ['a deployment without accounts', '/', AuthenticatedGuard, guest, { guestOnly: true }],
  ['the phone app', true, MobileAppGuard, {}, { isMobileApp: true }, 'hybrid'],
  ['its build in a desktop browser', '/', MobileAppGuard, {}, { isMobileApp: true }, 'desktop'],
  ['a browser that stands in for the phone', true, MobileAppGuard, {}, { isMobileApp: true, quorvaEnv: 'hybrid-app' }],
  ['a basket', true, BasketGuard, { basket: {} }],
  ['no basket', '/menu', BasketGuard, {}],
  ['no basket, coming from a menu', '/menu/burgers', BasketGuard, { redirect: '/menu/burgers' }],
  ['no basket, coming from the bag itself', '/menu', BasketGuard, { redirect: '/order/my-bag' }],
  ['no basket, coming from a link to the bag', '/menu', BasketGuard, { redirect: '/DL/100008' }],
  ['no basket, coming from the checkout', '/menu', BasketGuard, { redirect: '/order/checkout?a=b' }],
  ['a car without colour', '/order/my-bag', CurbsideFieldsGuard, curbside({})],
  ['a car with all it needs', true, CurbsideFieldsGuard, curbside({ value: 'red' })],
  ['only other remarks missing', true, CurbsideFieldsGuard, curbside({ label: 'Any OTHER hints' })],
  ['a question for another handoff mode', true, CurbsideFieldsGuard, curbside({ scope: 'delivery' })],
  ['a basket for pickup', true, CurbsideFieldsGuard, { basket: new Basket({ customfields: [carColor] }) }],
];

describe('Guards', () => {
  it.each(cases)('%s: %s', (_case, expected, guard, snapshot, settings, platform) => {
    // The defaults are written before the row's own settings, so nothing carries over from the row
    // before. A row without settings passes undefined, which `Object.assign` skips.
    Object.assign(settingsStore, { guestOnly: false, isMobileApp: false, quorvaEnv: 'WEB' }, settings);
    // The platform answers yes only to the name given in the row, and to no name when the row
    // leaves it out.
    TestBed.configureTestingModule({
      providers: [
        { provide: AppStateSelectors, useValue: { snapshot } },
        { provide: Platform, useValue: { is: (name: string) => name === platform } },
      ],
    });
    const answer = TestBed.inject(guard).canActivate();
    // True stays true, while a `UrlTree` becomes its address, such as "/order/my-bag". A plain
    // false would turn into the text "false" and match no row.
    expect(answer === true || String(answer)).toBe(expected);
  });
});
