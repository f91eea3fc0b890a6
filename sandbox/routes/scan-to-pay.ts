/*
 * Keeps the cards with which a guest pays at the counter and issues the short-lived code that is
 * scanned there. A card arrives as a one-time token of the card form, is turned into a ScanCard
 * and is from then on named by its uuid. The code route ties together a card, a reward and a store
 * item, each of them optional, and files them in world.scanCodes under the code. All checks come
 * before that entry is made, so a refused request leaves no code behind.
 */
import { randomUUID } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import type { ScanCard } from '../records.ts';
import { plainRefusal, refusal } from '../refusal.ts';
import { body, origin, params, signedIn, text } from '../request.ts';
import { digits } from '../rules/codes.ts';
import { heldItem, storeItem } from '../rules/rewards.ts';
import { MINUTE, iso } from '../rules/time.ts';
import { cardAnswer } from '../seed/payment.ts';
import type { Guest } from '../state.ts';
import type { World } from '../world.ts';
import { CARD_FORM } from './card-form.ts';
import { LOYALTY, NOT_ENOUGH, NO_REWARD, member } from './loyalty.ts';

const CODE_MINUTES = 5;

/** One-time tokens of the card form: "ott_" + processor token + a random end, taken once. */
const ONE_TIME_TOKEN = /^ott_(pm_[a-z]+_[a-z]+_(\d{4}))_(\d\d)(\d\d)_\w+$/;

/**
 * A card is good through the last day of its month. Its months count from 1 and those of Date.UTC
 * from 0, so 12 and 30 give 1 January 2031, the first instant at which the card no longer counts.
 */
const hasExpired = (world: World, { card_details: { expiry_month, expiry_year } }: ScanCard) =>
  Date.UTC(2000 + Number(expiry_year), Number(expiry_month)) <= world.now;

export function scanToPayRoutes(api: FastifyInstance, world: World): void {
  // Searches the guest's own cards only, so the uuid of another guest's card is refused like an
  // unknown one.
  const cardOf = (guest: Guest, uuid: string): ScanCard => {
    const card = guest.scanCards.find((entry) => entry.uuid === uuid);
    if (!card) throw refusal(900);
    return card;
  };
  const prefer = (guest: Guest, card: ScanCard, preferred: boolean) => {
    // Clearing the others first keeps at most one card preferred. With false, no other card takes
    // over.
    if (preferred) guest.scanCards.forEach((entry) => (entry.preferred = false));
    card.preferred = preferred;
  };

  api.get(`${LOYALTY}/payment_cards`, (request) => {
    const { scanCards } = signedIn(world, request);
    if (!scanCards.length) throw plainRefusal('No payment card has been found for this user', 404);
    return scanCards;
  });
  api.post(`${LOYALTY}/payment_cards`, (request) => {
    const guest = signedIn(world, request);
    const { transaction_token, preferred } = body(request);
    const token = text(transaction_token);
    // "ott_pm_wallet_visa_1111_1230_x7" gives the card "pm_wallet_visa_1111", the last four digits
    // 1111, month 12 and year 30. A text of another form leaves all four undefined.
    const [, card, cc_4, expiry_month, expiry_year] = ONE_TIME_TOKEN.exec(token) ?? [];
    if (!cardAnswer(card).accepted || world.usedOnce.has(token)) throw plainRefusal('Card could not be verified.');
    // Marked as used only once the card is accepted; sending the same token again is then refused.
    world.usedOnce.add(token);
    const added: ScanCard = { uuid: randomUUID(), preferred: false, card_details: { cc_4, expiry_month, expiry_year } };
    guest.scanCards.push(added);
    prefer(guest, added, preferred === true);
    return guest.scanCards;
  });
  api.put(`${LOYALTY}/payment_cards/:uuid`, (request) => {
    const guest = signedIn(world, request);
    prefer(guest, cardOf(guest, params(request)['uuid']), body(request)['preferred'] === true);
    return guest.scanCards;
  });
  api.delete(`${LOYALTY}/payment_cards/:uuid`, (request) => {
    const guest = signedIn(world, request);
    const card = cardOf(guest, params(request)['uuid']);
    guest.scanCards = guest.scanCards.filter((entry) => entry !== card);
    return guest.scanCards;
  });

  api.get(`${LOYALTY}/iframe_payments/new`, (request) => {
    signedIn(world, request);
    return { content: `${origin(request)}/pay/card-form` };
  });
  api.get('/pay/card-form', (_request, reply) => reply.type('text/html; charset=utf-8').send(CARD_FORM));

  api.post(`${LOYALTY}/single_scan_tokens`, (request) => {
    const guest = member(world, request);
    const { transaction_token, reward_id, redeemable_id } = body(request);
    const card = text(transaction_token) || null;
    // The text is tested first because Number('') is 0, which would pass for a chosen reward. The
    // same goes for the item below.
    const reward = text(reward_id) ? Number(reward_id) : null;
    const item = text(redeemable_id) ? Number(redeemable_id) : null;
    if (card && hasExpired(world, cardOf(guest, card))) throw plainRefusal('This card has expired.');
    const wanted = storeItem(item);
    if ((reward !== null && !heldItem(guest, reward)) || (item !== null && !wanted)) throw plainRefusal(NO_REWARD);
    // Having exactly the points needed is enough. This only compares: no points are taken off when
    // the code is made.
    if (wanted && wanted.points_required_to_redeem > guest.points) throw plainRefusal(NOT_ENOUGH);
    const code = digits(16);
    const expires = world.now + CODE_MINUTES * MINUTE;
    world.scanCodes.set(code, { guest: guest.profile.userId, expires, card, reward, item });
    return { single_scan_code: code, expires_in: iso(expires) };
  });
}
