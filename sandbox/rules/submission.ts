import { setTimeout as wait } from 'node:timers/promises';
import type { Address, Fields } from '../records.ts';
import { refusal } from '../refusal.ts';
import { cardAnswer } from '../seed/payment.ts';
import type { Basket, GiftCharge, Guest, Order, SavedAccount } from '../state.ts';
import type { World } from '../world.ts';
import { checkBasket, checkCustomFields } from './checks.ts';
import { digits } from './codes.ts';
import { cents, sameAmount, sum } from './money.ts';
import { cancelOrder, createOrder, isEditable, orderOf } from './orders.ts';
import { takeReward } from './rewards.ts';
import { basketRecord } from './totals.ts';

type Entry = Fields & { billingmethod?: unknown; amount?: unknown };

const list = (value: unknown): Fields[] =>
  Array.isArray(value) ? value.filter((item) => item && typeof item === 'object') : [];
const text = (value: unknown): string => (typeof value === 'string' || typeof value === 'number' ? String(value) : '');

/** The number and PIN of a gift card, given as a list of named values. */
function giftCardFields(entry: Entry): { number: string; pin: string } {
  const value = (name: string) => text(list(entry['billingfields']).find((field) => field['name'] === name)?.['value']);
  return { number: value('number'), pin: value('pin') };
}

export function findGiftCard(world: World, number: string, pin: string) {
  const plain = number.replace(/\s/g, '');
  return world.giftCards.find((card) => card.number === plain && card.pin === pin);
}

/** The entries that pay an order; a wallet that pays everything stands at the top of the submission instead. */
function entriesOf(submission: Fields, total: number): Entry[] {
  const entries = list(submission['billingaccounts']);
  if (entries.length || submission['billingmethod'] !== 'digitalwallet') return entries;
  return [{ ...submission, amount: total }];
}

const account = (guest: Guest | undefined, entry: Entry): SavedAccount | undefined =>
  guest?.accounts.find(({ account: { accountid, accountidstring } }) =>
    [String(accountid), accountidstring].includes(text(entry['billingaccountid'])),
  );

function isExpired(world: World, entry: Entry): boolean {
  const year = Number(entry['expiryyear']);
  const month = Number(entry['expirymonth']);
  if (!year || !month) return false;
  return Date.UTC(year < 100 ? 2000 + year : year, month) <= world.now;
}

/** What an entry asks of whom: a card token, or an amount of a gift card. Throws when it cannot be taken at all. */
function demandOf(world: World, basket: Basket, guest: Guest | undefined, entry: Entry, submission: Fields) {
  const amount = Number(entry.amount);
  switch (entry.billingmethod) {
    case 'creditcardtoken':
      if (isExpired(world, entry)) throw refusal(915);
      return { token: text(entry['token']) };
    case 'digitalwallet':
      return { token: text(submission['token']) };
    case 'billingaccount': {
      const saved = account(guest, entry);
      if (!saved) throw refusal(915);
      return saved.account.accounttype === 'giftcard'
        ? { gift: { number: saved.token, amount } }
        : { token: saved.token };
    }
    case 'storedvalue': {
      const { number, pin } = giftCardFields(entry);
      const card = findGiftCard(world, number, pin);
      if (!card) throw refusal(915);
      return { gift: { number: card.number, amount } };
    }
    case 'cash': {
      const seed = world.seed(basket.store);
      const limit = world.store(seed).maximumpayinstoreorder;
      if (!seed.payInStore || (limit && basketRecord(world, basket).subtotal > limit)) throw refusal(915);
      return {};
    }
    default:
      throw refusal(915);
  }
}

/** Whether the gift cards cover what is asked of them, counting what the order that is being changed gives back. */
function checkBalances(world: World, charges: GiftCharge[], returned: GiftCharge[]): void {
  const of = (number: string, from: GiftCharge[]) =>
    sum(from.filter((charge) => charge.number === number).map(({ amount }) => amount));
  for (const { number } of charges) {
    const balance = world.giftCards.find((card) => card.number === number)!.balance;
    if (of(number, charges) > cents(balance + of(number, returned))) throw refusal(915);
  }
}

function saveCards(world: World, guest: Guest, entries: Entry[]): void {
  for (const entry of entries) {
    if (entry['saveonfile'] !== true) continue;
    const gift = entry.billingmethod === 'storedvalue';
    if (!gift && entry.billingmethod !== 'creditcardtoken') continue;
    const token = gift ? giftCardFields(entry).number.replace(/\s/g, '') : text(entry['token']);
    if (guest.accounts.some((saved) => saved.token === token)) continue;
    const suffix = gift ? token.slice(-4) : text(entry['cardlastfour']);
    const cardtype = text(entry['cardtype']);
    guest.accounts.push({
      token,
      account: {
        accountid: world.nextId(),
        accountidstring: `1${digits(19)}`,
        accounttype: gift ? 'giftcard' : 'creditcard',
        ...(gift ? {} : { cardtype }),
        cardsuffix: suffix,
        description: gift ? `Gift card ending in ${suffix}` : `${cardtype} ending in ${suffix}`,
        expiration: gift ? '' : `${text(entry['expirymonth']).padStart(2, '0')}/${text(entry['expiryyear']).slice(-2)}`,
        removable: true,
        isdefault: false,
      },
    });
  }
}

const sameAddress = (one: Address, other: Address) =>
  one.streetaddress === other.streetaddress && one.building === other.building && one.zipcode === other.zipcode;

/**
 * Charges and places the order of a basket. All payments are examined before anything is taken, and the basket is
 * locked meanwhile, so that a second click neither pays nor orders twice.
 */
export async function submit(
  world: World,
  basket: Basket,
  guest: Guest | undefined,
  submission: Fields,
): Promise<Order> {
  checkBasket(world, basket);
  checkCustomFields(world, basket);
  const replaced = basket.replaces ? orderOf(world, basket.replaces) : null;
  if (replaced && !isEditable(world, replaced)) throw refusal(918);
  if (guest) basket.owner = guest.profile.userId;

  const bill = basketRecord(world, basket);
  const entries = entriesOf(submission, bill.total);
  const amounts = entries.map(({ amount }) => Number(amount));
  if (!amounts.every((amount) => amount >= 0) || !sameAmount(sum(amounts), bill.total)) throw refusal(916);

  const demands = entries.map((entry) => demandOf(world, basket, guest, entry, submission));
  const tokens = demands.flatMap(({ token }) => (token === undefined ? [] : [cardAnswer(token)]));
  const charges = demands.flatMap(({ gift }) => gift ?? []);

  const { guests } = world;
  basket.state = 'paying';
  try {
    const delay = Math.max(0, ...tokens.map((answer) => answer.delay));
    if (delay) await wait(delay);
    if (world.guests !== guests) throw refusal(900); // the sandbox was reset meanwhile
    if (!tokens.every(({ accepted }) => accepted)) throw refusal(915);
    checkBalances(world, charges, replaced?.giftCharges ?? []);
  } catch (refused) {
    basket.state = 'open';
    throw refused;
  }

  if (replaced) cancelOrder(world, replaced);
  const order = createOrder(world, basket, bill);
  basket.state = 'placed';
  order.reference = text(submission['orderref']) || null;
  order.giftCharges = charges;
  for (const { number, amount } of charges) {
    const card = world.giftCards.find((entry) => entry.number === number)!;
    card.balance = cents(card.balance - amount);
  }
  const owner = world.guests.get(basket.owner ?? '');
  if (owner && basket.reward && bill.appliedrewards.length && bill.discount) {
    order.returnReward = takeReward(owner, basket.reward.reference, bill.discount);
  }
  if (guest) {
    saveCards(world, guest, entries);
    const address = bill.deliveryaddress;
    if (address && !guest.addresses.some((saved) => sameAddress(saved, address))) guest.addresses.push(address);
  }
  const to = text(submission['emailaddress']) || (guest?.profile.email ?? '');
  world.mail(to, `Your order ${order.oloid} at ${world.seed(order.store).name}`, null);
  return order;
}
