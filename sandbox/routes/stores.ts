/*
 * Answers where a guest can order and turns typed addresses into places. Store routes pick seeds
 * from STORES and hand them to storeRecord, which adds the request's origin and, if asked for, a
 * span of opening hours. The two lists keep to the site, catering or not, that the request comes
 * from, while lookups by id, slug or reference search all stores. Geocoding works apart from the
 * world, on the fixed list of PLACES.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { Store } from '../records.ts';
import { plainRefusal, refusal } from '../refusal.ts';
import { isCatering, origin, params, query } from '../request.ts';
import { miles } from '../rules/places.ts';
import { PLACES, geoRecord } from '../seed/places.ts';
import { STORES } from '../seed/stores.ts';
import type { StoreSeed } from '../seed/stores.ts';
import type { World } from '../world.ts';

/** The days whose opening hours a request wants along with a store. */
function calendarWindow(request: FastifyRequest): { from: string; to: string } | undefined {
  const { quorva, quorva_calendars_from: from = '', quorva_calendars_to: to = '' } = query(request);
  // Both ends must be eight digits. If either is missing or malformed, the whole window is dropped
  // and the request goes on without it.
  return quorva === 'calendars' && /^\d{8}$/.test(from) && /^\d{8}$/.test(to) ? { from, to } : undefined;
}

export const storeRecord = (world: World, request: FastifyRequest, seed: StoreSeed): Store =>
  world.store(seed, origin(request), calendarWindow(request));

export function storeRoutes(api: FastifyInstance, world: World): void {
  const ofSite = (request: FastifyRequest) => STORES.filter(({ catering }) => catering === isCatering(request));
  const found = (request: FastifyRequest, seed: StoreSeed | undefined) => {
    // The lookups pass on whatever find gave them, so an unknown id or slug ends here.
    if (!seed) throw refusal(900);
    return storeRecord(world, request, seed);
  };

  api.get('/api/stores', (request) => ({
    restaurants: ofSite(request).map((seed) => storeRecord(world, request, seed)),
  }));

  api.get('/api/stores/near', (request) => {
    const { lat, long, radius, limit, quorva_exclude_extref: excluded = '' } = query(request);
    // Number('') is 0, a real coordinate, so an empty value is made NaN instead. The sum below is
    // NaN as soon as one of the two is.
    const position = { latitude: Number(lat || NaN), longitude: Number(long || NaN) };
    if (Number.isNaN(position.latitude + position.longitude))
      throw plainRefusal('Please choose a place to search from.');
    const left = excluded.split(',');
    // Without a radius or limit, Infinity lets every store through. Distances are rounded before
    // they are compared, so 5.004 miles counts as 5 and lies within a radius of 5. Records are
    // built last, for the stores that remain after the cut.
    return {
      restaurants: ofSite(request)
        .filter(({ extref }) => !left.includes(extref))
        .map((seed) => ({ seed, distance: Math.round(miles(position, seed) * 100) / 100 }))
        .filter(({ distance }) => distance <= Number(radius || Infinity))
        .sort((one, other) => one.distance - other.distance)
        .slice(0, Number(limit || Infinity))
        .map(({ seed, distance }) => ({ ...storeRecord(world, request, seed), distance })),
    };
  });

  api.get('/api/stores/:id(^\\d+$)', (request) =>
    found(
      request,
      STORES.find(({ id }) => String(id) === params(request)['id']),
    ),
  );
  api.get('/api/stores/byslug/:slug', (request) =>
    found(
      request,
      STORES.find(({ slug }) => slug === params(request)['slug']),
    ),
  );
  // Answers with a list, so an unknown reference gives an empty one and not a refusal.
  api.get('/api/stores/byref/:extref', (request) => ({
    restaurants: STORES.filter(({ extref }) => extref === params(request)['extref']).map((seed) =>
      storeRecord(world, request, seed),
    ),
  }));
}

const words = (text: string) =>
  text
    .toLowerCase()
    .split(/[\s,]+/)
    .filter(Boolean);
/**
 * Five digits, or either half of a code such as "k1a 0b1", which words() has split at the space.
 */
const ZIP_WORD = /^(\d{5}|[a-z]\d[a-z]|\d[a-z]\d)$/;

export function geocodingRoutes(api: FastifyInstance): void {
  const search = (request: FastifyRequest, wholeAddress: boolean) => {
    const { query: wanted = '', layers, country } = query(request);
    const countries = country?.toUpperCase().split(',');
    const asked = words(wanted);
    const matches = ({ formattedAddress, postalCode }: ReturnType<typeof geoRecord>) => {
      const known = words(formattedAddress);
      // A whole address also finds the place that carries no zip code of its own.
      const needed = wholeAddress && !postalCode ? asked.filter((word) => !ZIP_WORD.test(word)) : asked;
      // Each word asked for must begin some word of the address, in any order. "Columbus 43215" as
      // a whole address finds a place "Columbus, OH" without a zip code, because the number is
      // dropped; autocomplete would keep it and miss. The length test stops an empty query, or one
      // of zip words alone, from matching everything.
      return needed.length > 0 && needed.every((word) => known.some((part) => part.startsWith(word)));
    };
    return {
      meta: { code: 200 },
      addresses: PLACES.map(geoRecord)
        .filter((place) => !layers || layers.split(',').includes(place.layer))
        .filter((place) => !countries || countries.includes(place.countryCode))
        .filter(matches)
        .slice(0, 10),
    };
  };
  api.get('/radar/v1/search/autocomplete', (request) => search(request, false));
  api.get('/radar/v1/geocode/forward', (request) => search(request, true));
}
