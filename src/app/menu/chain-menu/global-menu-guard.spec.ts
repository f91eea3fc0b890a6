/*
 * Checks that menuStoreOf names the bag's store when store and site are of the same kind, and
 * gives null for a catering store on the ordering site.
 */
import { Basket } from '../../core/models/basket/basket';
import { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { menuStoreOf } from './global-menu-guard';

afterEach(() => vi.unstubAllGlobals());

it.each([
  ['elm', 'ordering', 'elm'],
  ['elm-catering', 'catering', 'elm-catering'],
  ['elm-catering', 'ordering', null], // a repeated order
])('"Menu" with a bag at %s on the %s site leads to the menu of %s', (slug, host, store) => {
  // With this off, menuStoreOf gives null for any bag and the first two rows would fail.
  settingsStore.globalMenuAutoRedirect = true;
  vi.stubGlobal('location', new URL(`http://${host}.localhost/menu`));
  const selectedLocation = new Restaurant({ id: 1, slug });
  expect(menuStoreOf({ basket: new Basket({ id: 'a' }), selectedLocation } as never)).toBe(store);
});
