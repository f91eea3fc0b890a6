/*
 * Serves the pages and scripts for typing in a new card, and takes what they send back. A checkout
 * token is issued for one basket and later exchanged for an order; separately, a proxied card is
 * stored under a transaction whose aliases can be fetched afterwards. Both paths meet in the
 * world's shared state, so the issuing call must come before the one that uses its result.
 */
import { randomUUID } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { refusal } from '../refusal.ts';
import { body, guestOf, params, text } from '../request.ts';
import { basketOf } from '../rules/baskets.ts';
import { orderRecord } from '../rules/orders.ts';
import { submit, withTypedCard } from '../rules/submission.ts';
import type { World } from '../world.ts';
import { CARD_FIELD } from './card-field.ts';
import { CARD_PROXY_SCRIPT, CHECKOUT_SCRIPT } from './card-scripts.ts';
import { WALLET_BUTTON } from './wallet-button.ts';

const PAGE = 'text/html; charset=utf-8';
const SCRIPT = 'text/javascript; charset=utf-8';

/** The services that a new card is typed into (below /pay), and what the platform does for them. */
export function cardEntryRoutes(api: FastifyInstance, world: World): void {
  api.get('/pay/card-field', (_request, reply) => reply.type(PAGE).send(CARD_FIELD));
  api.get('/pay/wallet-button', (_request, reply) => reply.type(PAGE).send(WALLET_BUTTON));
  api.get('/pay/checkout.js', (_request, reply) => reply.type(SCRIPT).send(CHECKOUT_SCRIPT));
  api.get('/pay/card-proxy.js', (_request, reply) => reply.type(SCRIPT).send(CARD_PROXY_SCRIPT));

  // The checkout script has no session of the guest's: its token says whose bag it may order.
  api.post('/api/olo/baskets/:basket/checkout', (request) => {
    const accesstoken = randomUUID();
    const { id } = basketOf(world, params(request)['basket']);
    // Remembers the guest as well, who may be undefined, so that the later call can order in that
    // name without a session.
    world.checkoutTokens.set(accesstoken, { basket: id, guest: guestOf(world, request) });
    return { accesstoken };
  });

  api.post('/pay/checkout', async (request) => {
    // Takes these three out, so the rest can be passed on as the submission without the card text
    // in it.
    const { id, accessToken, card, ...submission } = body(request);
    const access = world.checkoutTokens.get(text(accessToken));
    // The id in the body must strictly equal the token's basket; a mismatch is answered like an
    // ended session, with 401.
    if (!access || access.basket !== id) throw refusal(101);
    const paid = withTypedCard(submission, () => text(card));
    return orderRecord(world, await submit(world, basketOf(world, access.basket), access.guest, paid));
  });

  api.post('/pay/card-proxy', (request) => {
    const transaction = { transactionId: randomUUID(), aliasCC: randomUUID(), aliasCVV: randomUUID() };
    // The card text is stored beside the aliases, but the reply carries just the transaction id.
    world.proxiedCards.push({ ...transaction, token: text(body(request)['card']) });
    return { transactionId: transaction.transactionId };
  });

  // Picks out the aliases and leaves the stored card text behind. An unknown transaction gives an
  // empty list, not a refusal.
  api.get('/api/pci/tokens/:transaction', (request) =>
    world.proxiedCards
      .filter(({ transactionId }) => transactionId === params(request)['transaction'])
      .map(({ transactionId, aliasCC, aliasCVV }) => ({ transactionId, aliasCC, aliasCVV })),
  );
}
