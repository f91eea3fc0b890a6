/*
 * Serves what is kept for a guest: recent orders, saved payments, addresses, a favourite store,
 * favourite bags and rewards. Nearly all routes go through list, which settles who the guest is
 * before the handler runs, so handlers work on a known guest and change that object directly.
 * Saved payments are found by savedAccount, which knows both of their ids, while addresses and
 * favourites are removed through without. The loyalty schemes of a basket stand apart, because
 * they also answer someone who is signed out.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { refusal } from '../refusal.ts';
import { body, guestOf, params, signedIn, text } from '../request.ts';
import { accountsOf, savedAccount } from '../rules/accounts.ts';
import { basketOf } from '../rules/baskets.ts';
import { lineRecord } from '../rules/lines.ts';
import { orderRecord } from '../rules/orders.ts';
import { usableRewards } from '../rules/rewards.ts';
import type { Favourite, Guest } from '../state.ts';
import type { World } from '../world.ts';
import { storeRecord } from './stores.ts';

/**
 * Built afresh for each answer, so it shows what the store sells now, judged for pickup. A product
 * that the store no longer knows counts as disabled, and the favourite as a whole is disabled only
 * when all its products are.
 */
function faveRecord(world: World, { id, name, store, lines }: Favourite) {
  const restaurant = world.store(world.seed(store));
  const products = lines.map((line) => ({
    ...lineRecord(world, line, 'pickup'),
    disabled: world.product(line.productId, 'pickup')?.record.availability.isdisabled ?? true,
  }));
  return {
    id,
    name,
    vendorid: store,
    vendorname: restaurant.name,
    disabled: products.every(({ disabled }) => disabled),
    online: restaurant.isavailable && restaurant.supportsonlineordering,
    products,
  };
}

export function savedDataRoutes(api: FastifyInstance, world: World): void {
  /** The app puts a token, or "null", before the name of the list; the guest is known by the session alone. */
  const list = (
    method: 'GET' | 'PUT' | 'POST' | 'DELETE',
    path: string,
    answer: (guest: Guest, request: FastifyRequest) => unknown,
  ) => {
    // Each path is registered twice, with and without the extra segment. That segment is never
    // read.
    for (const url of [`/api/olo/users/${path}`, `/api/olo/users/:anyone/${path}`]) {
      api.route({ method, url, handler: (request) => answer(signedIn(world, request), request) });
    }
  };
  /** Takes the saved record that a request names out of its list. */
  const without = <T>(items: T[], id: (item: T) => unknown, request: FastifyRequest): T[] => {
    // Ids are compared as texts because the URL gives a text. If nothing was dropped, the id was
    // unknown and the request is refused. The list itself is not changed, so callers must assign
    // the result.
    const rest = items.filter((item) => String(id(item)) !== params(request)['id']);
    if (rest.length === items.length) throw refusal(900);
    return rest;
  };

  // The sort is stable, so orders with an equal time keep their reversed order: A and then B, both
  // placed at 100, come out as B, A.
  list('GET', 'recentorders', (guest) => ({
    orders: [...world.orders.values()]
      .filter(({ owner }) => owner === guest.profile.userId)
      .reverse() // while the clock stands still, the later order is the one placed last
      .sort((one, other) => other.placed - one.placed)
      .map((order) => orderRecord(world, order)),
  }));

  list('GET', 'billingaccounts', (guest) => ({ billingaccounts: accountsOf(world, guest) }));
  list('PUT', 'creditcards/:id', (guest, request) => {
    const chosen = savedAccount(guest, params(request)['id']);
    if (!chosen) throw refusal(900);
    // The old default is cleared before the chosen account is set, which keeps at most one
    // default. Sending false touches the chosen account alone and can leave the guest with none.
    if (body(request)['isdefault'] === true) guest.accounts.forEach(({ account }) => (account.isdefault = false));
    chosen.account.isdefault = body(request)['isdefault'] === true;
    return {};
  });
  list('DELETE', 'billingaccounts/:id', (guest, request) => {
    const chosen = savedAccount(guest, params(request)['id']);
    if (!chosen) throw refusal(900);
    // Compares the object and not an id, since the request may have named the account by either of
    // its two ids.
    guest.accounts = guest.accounts.filter((saved) => saved !== chosen);
    return {};
  });

  list('GET', 'userdeliveryaddresses', (guest) => ({ deliveryaddresses: guest.addresses }));
  list('DELETE', 'userdeliveryaddresses/:id', (guest, request) => {
    guest.addresses = without(guest.addresses, ({ id }) => id, request);
    return {};
  });

  // A guest has one favourite store at most, so this list holds one entry or none, and a new
  // favourite replaces the old one.
  list('GET', 'favelocations', ({ favouriteStore }, request) => ({
    favelocations: favouriteStore ? [{ restaurant: storeRecord(world, request, world.seed(favouriteStore)) }] : [],
  }));
  list('POST', 'favelocations/:id', (guest, request) => {
    const { id, name } = world.seed(params(request)['id']);
    guest.favouriteStore = id;
    return { id, name };
  });
  list('DELETE', 'favelocations/:id', (guest, request) => {
    // Another store's id changes nothing and is still answered as done.
    if (guest.favouriteStore === Number(params(request)['id'])) guest.favouriteStore = null;
    return {};
  });

  const faves = (guest: Guest) => ({ faves: guest.favourites.map((favourite) => faveRecord(world, favourite)) });
  list('GET', 'faves', faves);
  list('POST', 'faves', (guest, request) => {
    const { basketid, description } = body(request);
    // Guests name a favourite after they have ordered, too, so a placed basket will do.
    const basket = world.baskets.get(text(basketid));
    // The basket is looked up directly because basketOf would refuse a placed one.
    if (!basket) throw refusal(900);
    if (!basket.lines.length) throw refusal(912);
    guest.favourites.push({ id: world.nextId(), name: text(description), store: basket.store, lines: basket.lines });
    return faves(guest);
  });
  list('DELETE', 'faves/:id', (guest, request) => {
    guest.favourites = without(guest.favourites, ({ id }) => id, request);
    return {};
  });

  list('GET', 'qualifyingrewards', (guest) => ({ rewards: usableRewards(world, guest) }));
  api.get('/api/olo/baskets/:basket/loyaltyschemes', (request) => {
    // The false asks for reading only, so the rewards can still be shown while the basket is being
    // paid for.
    const basket = basketOf(world, params(request)['basket'], false);
    const guest = guestOf(world, request);
    // A signed-out guest gets an empty list here, not a refusal.
    if (!guest) return { schemes: [] };
    const { loyaltyId } = guest.profile;
    const rewards = usableRewards(world, guest).map((reward) => ({
      ...reward,
      applied: reward.reference === basket.reward?.reference,
    }));
    return {
      schemes: [{ id: 1, name: 'Rewards', membership: { id: loyaltyId, membershipnumber: loyaltyId, rewards } }],
    };
  });
}
