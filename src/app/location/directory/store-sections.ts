import { STATE_NAMES } from './state-names';

/** What the directory reads of the API's store records. */
export interface ListedStore {
  id: number;
  extref: string | null;
  name: string;
  slug: string;
  city: string;
  state: string;
  country: string;
  hideFromSearch?: boolean;
}

/** The rest of a record is left behind: those of a large chain wouldn't fit into the browser's storage. */
export function listedStore({ id, extref, name, slug, city, state, country }: ListedStore): ListedStore {
  return { id, extref, name: name ?? '', slug, city: city ?? '', state, country };
}

export type StoresBySection = Record<string, ListedStore[]>;

/** All stores in Canada stand in one section, whatever their province. */
export const CANADA = 'CAN';

/** False for what the chain keeps from guests, by its reference too: test kitchens, records that are no restaurants at all. */
export const isListed = (store: ListedStore, production: boolean, hidden: string[] = []): boolean =>
  !store.hideFromSearch && !hidden.includes(store.extref!) && !(production && /\bdemo\b/i.test(store.name));

/** The codes of the states with stores, in their order, then Canada. */
export function sectionsOf(stores: ListedStore[], canadianCode: string | undefined): string[] {
  const states = new Set(stores.filter(({ country }) => country === 'US').map(({ state }) => state));
  const hasCanada = stores.some(({ country }) => country === canadianCode);
  return [...[...states].sort(), ...(hasCanada ? [CANADA] : [])];
}

/** By city; sections without stores are left out. */
export function groupStores(
  stores: ListedStore[],
  sections: string[],
  canadianCode: string | undefined,
): StoresBySection {
  const groups = sections.map((section): [string, ListedStore[]] => {
    const isHere = ({ country, state }: ListedStore) =>
      section === CANADA ? country === canadianCode : state === section;
    return [section, stores.filter(isHere).sort((a, b) => a.city.localeCompare(b.city))];
  });
  return Object.fromEntries(groups.filter(([, group]) => group.length));
}

/** Whether the store's name, its city or its state has a word from which on it reads like the query. */
export function matchesSearch({ name, city, state }: ListedStore, query: string): boolean {
  const wanted = query.trim().toLowerCase();
  return [name, city, STATE_NAMES[state] ?? ''].some((text) => ` ${text.toLowerCase()}`.includes(` ${wanted}`));
}
