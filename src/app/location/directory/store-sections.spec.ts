/*
 * Checks the directory's rules on a few invented stores: the order of sections and of cities
 * within them, the search by beginnings of words, and which records are left out.
 */
import { type ListedStore, groupStores, isListed, matchesSearch, sectionsOf } from './store-sections';

const store = (name: string, city: string, state: string, more?: Partial<ListedStore>): ListedStore => ({
  ...{ id: 1, extref: '1', slug: name, country: 'US' },
  ...{ name, city, state, ...more },
});

const stores = [
  store('Harbor Street', 'Toledo', 'OH'),
  store('Old Mission', 'San Antonio', 'TX'),
  store('Port Alder', 'Hamilton', 'ON', { country: 'CA' }),
  store('Quarry Road', 'Dayton', 'OH'),
  store('Alder Street', 'Dayton', 'OH'),
  store('Plains', 'Wichita', 'KS'),
];

it('lists states by code and Canada last, and within them the cities in order', () => {
  const sections = sectionsOf(stores, 'CA');
  expect(sections).toEqual(['KS', 'OH', 'TX', 'CAN']);
  // The slice drops Wichita, the one store in Kansas, so KS is still among the sections but gets
  // no group. The two Dayton stores keep their order from the list, because the sort compares
  // cities only and is stable.
  const groups = groupStores(stores.slice(0, 5), sections, 'CA');
  expect(Object.entries(groups).map(([section, group]) => [section, ...group.map(({ name }) => name)])).toEqual([
    ['OH', 'Quarry Road', 'Alder Street', 'Harbor Street'],
    ['TX', 'Old Mission'],
    ['CAN', 'Port Alder'],
  ]);
});

it.each([
  [' SAN ', ['Old Mission']],
  ['san antonio', ['Old Mission']],
  ['kan', ['Plains']],
  ['street', ['Harbor Street', 'Alder Street']],
  ['treet', []],
  ['', stores.map(({ name }) => name)],
])('searches words of name, city and state: "%s"', (query, found) => {
  // "treet" finds nothing because a match must start at a word; the empty query finds every store.
  expect(stores.filter((one) => matchesSearch(one, query)).map(({ name }) => name)).toEqual(found);
});

it("leaves out the chain's test kitchens where guests order, and records that are no restaurants", () => {
  const kitchen = store('Bayside DEMO Kitchen', 'Bayside', 'GA');
  expect([isListed(kitchen, true), isListed(kitchen, false)]).toEqual([false, true]);
  // "Demopolis" stays listed in production, since "demo" counts only as a whole word.
  expect(isListed(store('Demopolis', 'Demopolis', 'AL'), true)).toBe(true);
  expect(isListed({ ...stores[0], hideFromSearch: true }, false)).toBe(false);
  expect(isListed({ ...stores[0], extref: '9901' }, false, ['9901'])).toBe(false);
});
