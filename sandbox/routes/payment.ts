/*
 * Offers the ways to pay for a basket, answers questions about gift cards, and places the order.
 * The handlers keep nothing themselves; accounts, cards and settings come from the world on each
 * call. Placing runs the body through `withTypedCard` with a lookup from card aliases to a token,
 * hands the result to `submit`, and returns the order as a record.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { Fields } from '../records.ts';
import { body, guestOf, params, text } from '../request.ts';
import { accountsOf, findGiftCard } from '../rules/accounts.ts';
import { basketOf } from '../rules/baskets.ts';
import { orderRecord } from '../rules/orders.ts';
import { submit, withTypedCard } from '../rules/submission.ts';
import { SCHEMES } from '../seed/payment.ts';
import type { World } from '../world.ts';

const field = (name: string, label: string, minlength: number, maxlength: number, isMandatory: boolean) => ({
  name,
  type: 'text',
  label,
  minlength,
  maxlength,
  isMandatory,
});

export function paymentRoutes(api: FastifyInstance, world: World): void {
  api.get('/api/olo/baskets/:basket/billingschemes', (request) => {
    const basket = basketOf(world, params(request)['basket'], false);
    const accounts = accountsOf(world, guestOf(world, request));
    // `more` is spread last, so a scheme can replace a default; the gift card does so with its
    // number and PIN fields.
    const scheme = (id: number, name: string, type: string, more: Fields = {}) => ({
      id,
      name,
      type,
      cancheckbalance: type === 'giftcard',
      supportsfulladdresscollection: false,
      supportssaveonfile: type === 'creditcard' || type === 'giftcard',
      billingsettings: [],
      fields: [],
      accounts: accounts.filter(({ accounttype }) => accounttype === type),
      ...more,
    });
    return {
      billingschemes: [
        scheme(SCHEMES.creditCard, 'Credit Card', 'creditcard'),
        scheme(SCHEMES.giftCard, "Tarvo's Gift Card", 'giftcard', {
          fields: [field('number', 'Card Number', 16, 19, true), field('pin', 'PIN', 4, 8, false)],
        }),
        ...(world.seed(basket.store).payInStore ? [scheme(SCHEMES.payInStore, 'Pay In Store', 'payinstore')] : []),
        ...(world.settings.wallets ? [scheme(SCHEMES.wallet, 'Apple Pay', 'external')] : []),
      ],
    };
  });

  api.post('/api/olo/billingschemes/:scheme/binvalidation', (request) => {
    const start = text(body(request)['cardnumber']).slice(0, 4);
    // The length check keeps a shorter entry from matching: `60` would otherwise fit any card
    // number beginning with it. Only cards that have a PIN count.
    return {
      ispinrequired: world.giftCards.some(({ number, pin }) => pin && number.startsWith(start) && start.length === 4),
    };
  });

  api.post('/api/olo/baskets/:basket/billingschemes/:scheme/retrievebalance', (request) => {
    // The result is unused; the call is there for its check of the basket.
    basketOf(world, params(request)['basket'], false);
    const { cardnumber, pin } = body(request);
    const card = findGiftCard(world, text(cardnumber), text(pin));
    // A card that is not found is a normal answer with `success` false, not a thrown refusal.
    return card
      ? { success: true, balance: card.balance, message: null }
      : { success: false, balance: 0, message: 'Invalid card number or PIN.' };
  });

  const place = async (request: FastifyRequest) => {
    const basket = basketOf(world, params(request)['basket']);
    // Both aliases must belong to the same proxied card; if none fits, the lookup gives undefined.
    const paid = withTypedCard(body(request), ({ cardnumber, cvv }) => {
      return world.proxiedCards.find(({ aliasCC, aliasCVV }) => aliasCC === cardnumber && aliasCVV === cvv)?.token;
    });
    return orderRecord(world, await submit(world, basket, guestOf(world, request), paid));
  };
  api.post('/api/pci/submit/:basket', place);
  api.post('/api/olo/baskets/:basket/submit', place);
}
