import type { Account, Fields } from '../records.ts';
import { records, text } from '../request.ts';
import type { GiftCard } from '../seed/payment.ts';
import type { Guest, SavedAccount } from '../state.ts';
import type { World } from '../world.ts';
import { digits } from './codes.ts';

/** The gift card of a number and its PIN, as a guest types them. */
export function findGiftCard(world: World, number: string, pin: string): GiftCard | undefined {
  const plain = number.replace(/\s/g, '');
  return world.giftCards.find((card) => card.number === plain && card.pin === pin);
}

/** The gift card of a payment, which gives number and PIN as a list of named values. */
export function giftCardOf(world: World, payment: Fields): GiftCard | undefined {
  const value = (name: string) =>
    text(records(payment['billingfields']).find((field) => field['name'] === name)?.value);
  return findGiftCard(world, value('number'), value('pin'));
}

/** The saved payments of a guest, gift cards with what they hold today. */
export const accountsOf = (world: World, guest: Guest | undefined): Account[] =>
  (guest?.accounts ?? []).map(({ account, token }) => {
    const card = account.accounttype === 'giftcard' && world.giftCards.find(({ number }) => number === token);
    return card ? { ...account, balance: { success: true, balance: card.balance, message: null } } : account;
  });

/** A saved payment by either of its two ids: the long one is a text, since no number holds it. */
export const savedAccount = (guest: Guest | undefined, id: unknown): SavedAccount | undefined =>
  guest?.accounts.find(({ account }) => [String(account.accountid), account.accountidstring].includes(text(id)));

/** Keeps the cards of an order that the guest wants to find again. */
export function savePayments(world: World, guest: Guest, payments: Fields[]): void {
  for (const payment of payments.filter(({ saveonfile }) => saveonfile === true)) {
    const gift = payment['billingmethod'] === 'storedvalue' ? giftCardOf(world, payment) : undefined;
    if (!gift && payment['billingmethod'] !== 'creditcardtoken') continue;
    const token = gift?.number ?? text(payment['token']);
    if (guest.accounts.some((saved) => saved.token === token)) continue;
    const suffix = gift ? token.slice(-4) : text(payment['cardlastfour']);
    const cardtype = text(payment['cardtype']);
    const month = text(payment['expirymonth']).padStart(2, '0');
    guest.accounts.push({
      token,
      account: {
        accountid: world.nextId(),
        accountidstring: `1${digits(19)}`,
        accounttype: gift ? 'giftcard' : 'creditcard',
        ...(!gift && { cardtype }),
        cardsuffix: suffix,
        description: `${gift ? 'Gift card' : cardtype} ending in ${suffix}`,
        expiration: gift ? '' : `${month}/${text(payment['expiryyear']).slice(-2)}`,
        removable: true,
        isdefault: false,
      },
    });
  }
}
