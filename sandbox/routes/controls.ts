/*
 * Lets a test steer the running sandbox over HTTP: it resets the world, moves the clock, changes
 * settings and records, scans codes, and adds or clears faults. The handlers hold no state of
 * their own; they work on the shared `world`, `faults` and `journal`, so a change made here is
 * what other users of those objects see next. `stateOf` reads a single record back, with the owner
 * given as an email.
 */
import type { FastifyInstance } from 'fastify';
import { pathMatches } from '../faults.ts';
import type { Fault, Faults } from '../faults.ts';
import type { Journal } from '../journal.ts';
import type { Fields } from '../records.ts';
import { plainRefusal, refusal } from '../refusal.ts';
import { body, params, query, text } from '../request.ts';
import { guestByEmail } from '../rules/guests.ts';
import { orderOf, orderRecord } from '../rules/orders.ts';
import { scan } from '../rules/scanner.ts';
import { iso, wallInstant } from '../rules/time.ts';
import { basketRecord } from '../rules/totals.ts';
import { STORES } from '../seed/stores.ts';
import type { Guest } from '../state.ts';
import type { PatchKind, World } from '../world.ts';

/**
 * Kinds whose changes go through `world.patch`; `user` and `card` are not among them because
 * `/patch` writes those straight into the held record.
 */
const LAID_OVER: PatchKind[] = ['store', 'product', 'group', 'option', 'order', 'basket', 'content'];

/** What tests and curious developers turn: the clock, the data, the trouble. */
export function controlRoutes(controls: FastifyInstance, world: World, faults: Faults, journal: Journal): void {
  controls.post('/reset', () => {
    // Faults and journal live outside the world, so each is emptied separately, or the next test
    // would inherit them.
    world.reset();
    faults.list = [];
    journal.entries = [];
    return { ok: true, now: iso(world.now) };
  });
  worldControls(controls, world);
  trafficControls(controls, faults, journal);
}

function worldControls(controls: FastifyInstance, world: World): void {
  controls.get('/health', () => ({ ok: true, now: iso(world.now), stores: STORES.length }));

  controls.post('/clock', (request) => {
    const { now, store, at, advance } = body(request);
    // `advance` wins over the other fields, and a value that is no number moves the clock by 0.
    if (advance !== undefined) world.advanceClock(Number(advance) || 0);
    else {
      const seed = store === undefined ? undefined : world.seed(store);
      // An explicit null is passed on as null and gets past the NaN check. With a `store`, `at` is
      // read as wall time in that store's zone; without one, `now` must be a date that
      // `Date.parse` understands.
      const instant = now === null ? null : seed ? readStoreTime(text(at), seed.zone) : Date.parse(text(now));
      if (Number.isNaN(instant)) throw plainRefusal('That is no time.');
      world.setClock(instant);
    }
    return { now: iso(world.now) };
  });

  controls.post('/settings', (request) => {
    const { tokenSeconds, latency, wallets, busy, lockReopened, closedBag } = body(request);
    // Spreading `false` adds nothing, so a setting left out of the body keeps its value. A
    // `closedBag` of 0 or of no number becomes null, and `busy` counts only as an array.
    Object.assign(world.settings, {
      ...(tokenSeconds !== undefined && { tokenSeconds: Number(tokenSeconds) }),
      ...(latency !== undefined && { latency: Number(latency) }),
      ...(wallets !== undefined && { wallets: wallets === true }),
      ...(Array.isArray(busy) && { busy: busy.map(Number) }),
      ...(lockReopened !== undefined && { lockReopened: lockReopened === true }),
      ...(closedBag !== undefined && { closedBag: Number(closedBag) || null }),
    });
    return world.settings;
  });

  controls.post('/patch', (request) => {
    const { kind, id, set } = body(request);
    const fields = (set && typeof set === 'object' ? set : {}) as Fields;
    world.untouched = false;
    if (LAID_OVER.includes(kind as PatchKind)) world.patch(kind as PatchKind, text(id), fields);
    else if (kind === 'user') patchGuest(guestBy(world, text(id)), fields);
    else if (kind === 'card') patchHeld(findCard(world, text(id)), fields);
    else throw plainRefusal('Unknown kind of record.');
    return { ok: true };
  });

  controls.get('/orders', () => [...world.orders.keys()].map((id) => stateOf(world, { kind: 'order', id })));
  controls.get('/state/:kind/:id', (request) => stateOf(world, params(request)));

  controls.post('/orders/:id/status', (request) => {
    const order = orderOf(world, params(request)['id']);
    order.fixedStatus = text(body(request)['status']) || null;
    return orderRecord(world, order);
  });

  controls.post('/scan', (request) => scan(world, text(body(request)['code'])));
  controls.get('/outbox', () => world.outbox);
}

function trafficControls(controls: FastifyInstance, faults: Faults, journal: Journal): void {
  controls.get('/requests', (request) => {
    const { method, path, after } = query(request);
    // The filters combine, and one left out lets everything through. `after` is exclusive: with
    // `after=5` the listing starts at number 6, so a test can ask for what came since its last
    // look.
    return journal.entries.filter(
      (entry) =>
        (!method || entry.method === method.toUpperCase()) &&
        (!path || pathMatches(path, entry.path)) &&
        entry.n > Number(after ?? 0),
    );
  });
  controls.delete('/requests', () => {
    journal.entries = [];
    return { ok: true };
  });

  controls.get('/faults', () => faults.list);
  controls.post('/faults', (request) => faults.add(body(request) as Partial<Fault>));
  controls.delete('/faults', () => {
    faults.list = [];
    return { ok: true };
  });
  controls.delete('/faults/:id', (request) => {
    // Route parameters are strings, hence the conversion. An id that matches nothing still answers
    // ok.
    faults.list = faults.list.filter(({ id }) => String(id) !== params(request)['id']);
    return { ok: true };
  });
}

/** The instant of a store time, `YYYYMMDD HH:mm`. */
function readStoreTime(time: string, zone: string): number {
  // `20300102 18:05` gives the parts 2030, 1, 2, 18 and 5, with the month counted from 1. Text of
  // another shape yields no parts.
  const parts = /^(\d{4})(\d\d)(\d\d) (\d\d):(\d\d)$/.exec(time)?.slice(1);
  return wallInstant((parts ?? []).map(Number), zone);
}

const guestBy = (world: World, id: string): Guest | undefined => world.guests.get(id) ?? guestByEmail(world, id);
/**
 * Gift cards go by number and are searched first, then the scan cards of all guests by uuid.
 */
const findCard = (world: World, id: string): object | undefined =>
  world.giftCards.find(({ number }) => number === id) ??
  [...world.guests.values()].flatMap(({ scanCards }) => scanCards).find(({ uuid }) => uuid === id);

function patchHeld(record: object | undefined, fields: Fields): void {
  if (!record) throw refusal(900);
  Object.assign(record, fields);
}

/** Fields of the profile go there, all others (points, rewards, addresses) to the guest. */
function patchGuest(guest: Guest | undefined, fields: Fields): void {
  if (!guest) throw refusal(900);
  for (const [key, value] of Object.entries(fields)) {
    // `points` exists on the guest and is set there, while `email` lands in the profile. `profile`
    // and `password` are barred from the guest itself, so a patch cannot replace the whole profile
    // or the stored hash.
    const own = key !== 'profile' && key !== 'password' && key in guest;
    (own ? (guest as unknown as Fields) : guest.profile)[key] = value;
  }
}

function stateOf(world: World, { kind, id }: Record<string, string>): unknown {
  const found = (record: unknown) => {
    if (!record) throw refusal(900);
    return record;
  };
  const email = (owner: string | null) => world.guests.get(owner ?? '')?.profile.email ?? null;
  switch (kind) {
    case 'store':
      return world.store(world.seed(id));
    case 'product':
      return found(world.product(Number(id), 'pickup')?.record);
    case 'basket': {
      const basket = world.baskets.get(id);
      // The basket's own fields are spread last and win over computed ones of the same name,
      // except `owner`, which becomes an email instead of a user id.
      return found(basket && { ...basketRecord(world, basket), ...basket, owner: email(basket.owner) });
    }
    case 'order': {
      const order = orderOf(world, id);
      return { ...orderRecord(world, order), owner: email(order.owner), giftCharges: order.giftCharges };
    }
    case 'user': {
      const guest = guestBy(world, id);
      const scanCodes = [...world.scanCodes].flatMap(([code, held]) =>
        held.guest === guest?.profile.userId ? code : [],
      );
      // An undefined `password` drops out when the answer becomes JSON, so the hash is not shown.
      return found(guest && { ...guest, password: undefined, scanCodes });
    }
    case 'card':
      return found(findCard(world, id));
    case 'content':
      return found(
        [...world.contentOf('options'), ...world.contentOf('popUps')].find((item) =>
          [String(item['id']), item['name'], item['title']].includes(id),
        ),
      );
    default:
      throw refusal(900);
  }
}
