import { setTimeout as wait } from 'node:timers/promises';
import type { Address, BasketRecord, Fields } from '../records.ts';
import { refusal } from '../refusal.ts';
import { records, text } from '../request.ts';
import { cardAnswer } from '../seed/payment.ts';
import type { Basket, GiftCharge, Guest, Order } from '../state.ts';
import type { World } from '../world.ts';
import { giftCardOf, savePayments, savedAccount } from './accounts.ts';
import { checkBasket, checkCustomFields } from './checks.ts';
import { cents, sameAmount, sum } from './money.ts';
import { cancelOrder, createOrder, isEditable, orderOf } from './orders.ts';
import { takeReward } from './rewards.ts';
import { basketRecord } from './totals.ts';

/** The payments of a submission. A wallet that pays everything stands at its top instead. */
function paymentsOf(submission: Fields, total: number): Fields[] {
  const payments = records(submission['billingaccounts']);
  if (payments.length || submission['billingmethod'] !== 'digitalwallet') return payments;
  return [{ ...submission, amount: total }];
}

/** A card that was typed into the checkout script or the card proxy is charged, and saved, like any other token. */
export function withTypedCard(submission: Fields, tokenOf: (payment: Fields) => string | undefined): Fields {
  const billingaccounts = records(submission['billingaccounts']).map((payment) => {
    const token = payment['billingmethod'] === 'creditcard' && tokenOf(payment);
    if (!token) return payment;
    const [, , cardtype, cardlastfour] = token.split('_');
    return { ...payment, billingmethod: 'creditcardtoken', token, cardtype, cardlastfour };
  });
  return { ...submission, billingaccounts };
}

function isExpired(world: World, card: Fields): boolean {
  const year = Number(card['expiryyear']);
  const month = Number(card['expirymonth']);
  if (!year || !month) return false;
  return Date.UTC(year < 100 ? 2000 + year : year, month) <= world.now;
}

/** What a payment asks of whom: a card token, or an amount of a gift card. Cash asks nobody yet. */
interface Demand {
  token?: string;
  gift?: GiftCharge;
}

/** Throws when a payment cannot be taken at all. */
function demandOf(world: World, basket: Basket, guest: Guest | undefined, payment: Fields, submission: Fields): Demand {
  const amount = Number(payment['amount']);
  switch (payment['billingmethod']) {
    case 'creditcardtoken':
      if (isExpired(world, payment)) break;
      return { token: text(payment['token']) };
    case 'digitalwallet':
      return { token: text(submission['token']) };
    case 'billingaccount': {
      const saved = savedAccount(guest, payment['billingaccountid']);
      if (!saved) break;
      return saved.account.accounttype === 'giftcard'
        ? { gift: { number: saved.token, amount } }
        : { token: saved.token };
    }
    case 'storedvalue': {
      const card = giftCardOf(world, payment);
      if (!card) break;
      return { gift: { number: card.number, amount } };
    }
    case 'cash': {
      const seed = world.seed(basket.store);
      const limit = world.store(seed).maximumpayinstoreorder;
      if (!seed.payInStore || (limit && basketRecord(world, basket).subtotal > limit)) break;
      return {};
    }
  }
  throw refusal(915);
}

const chargesOf = (demands: Demand[]): GiftCharge[] => demands.flatMap(({ gift }) => gift ?? []);

/** Whether the gift cards cover what is asked of them, counting what the order that is being changed gives back. */
function checkBalances(world: World, charges: GiftCharge[], returned: GiftCharge[]): void {
  const of = (number: string, from: GiftCharge[]) =>
    sum(from.filter((charge) => charge.number === number).map(({ amount }) => amount));
  for (const { number } of charges) {
    const balance = world.giftCards.find((card) => card.number === number)!.balance;
    if (of(number, charges) > cents(balance + of(number, returned))) throw refusal(915);
  }
}

/** The placed order that a basket changes, as long as the kitchen has not begun with it. */
function replacedOrder(world: World, basket: Basket): Order | null {
  const order = basket.replaces ? orderOf(world, basket.replaces) : null;
  if (order && !isEditable(world, order)) throw refusal(918);
  return order;
}

/**
 * Asks for all payments of a basket; nothing is taken yet. The basket is locked meanwhile, so that a second click
 * neither pays nor orders twice.
 */
async function authorize(world: World, basket: Basket, bill: BasketRecord, demands: Demand[]): Promise<void> {
  const answers = demands.flatMap(({ token }) => (token === undefined ? [] : [cardAnswer(token)]));
  basket.state = 'paying';
  try {
    const delay = Math.max(0, ...answers.map((answer) => answer.delay));
    if (delay) await wait(delay);
    if (!answers.every(({ accepted }) => accepted)) throw refusal(915);
    // A slow card leaves time to reset the sandbox, or to spend the same reward or gift card on another order.
    if (world.baskets.get(basket.id) !== basket) throw refusal(900);
    const returned = replacedOrder(world, basket)?.giftCharges ?? [];
    checkBalances(world, chargesOf(demands), returned);
    if (!sameAmount(basketRecord(world, basket).total, bill.total)) throw refusal(916);
  } catch (refused) {
    basket.state = 'open';
    throw refused;
  }
}

const sameAddress = (one: Address, other: Address) =>
  one.streetaddress === other.streetaddress && one.building === other.building && one.zipcode === other.zipcode;

/** Charges and places the order of a basket. One refused payment refuses all. */
export async function submit(
  world: World,
  basket: Basket,
  guest: Guest | undefined,
  submission: Fields,
): Promise<Order> {
  checkBasket(world, basket);
  checkCustomFields(world, basket);
  if (guest) basket.owner = guest.profile.userId;

  const bill = basketRecord(world, basket);
  const payments = paymentsOf(submission, bill.total);
  const amounts = payments.map(({ amount }) => Number(amount));
  if (!amounts.every((amount) => amount >= 0) || !sameAmount(sum(amounts), bill.total)) throw refusal(916);
  const demands = payments.map((payment) => demandOf(world, basket, guest, payment, submission));
  await authorize(world, basket, bill, demands);

  const replaced = replacedOrder(world, basket);
  if (replaced) cancelOrder(world, replaced);
  const order = createOrder(world, basket, bill);
  basket.state = 'placed';
  order.reference = text(submission['orderref']) || null;
  order.giftCharges = chargesOf(demands);
  for (const { number, amount } of order.giftCharges) {
    const card = world.giftCards.find((entry) => entry.number === number)!;
    card.balance = cents(card.balance - amount);
  }
  const owner = world.guests.get(basket.owner ?? '');
  if (owner && basket.reward && bill.discount) {
    order.returnReward = takeReward(owner, basket.reward.reference, bill.discount);
  }
  if (guest) {
    savePayments(world, guest, payments);
    const address = bill.deliveryaddress;
    if (address && !guest.addresses.some((saved) => sameAddress(saved, address))) guest.addresses.push(address);
  }
  const to = text(submission['emailaddress']) || (guest?.profile.email ?? '');
  world.mail(to, `Your order ${order.oloid} at ${world.seed(order.store).name}`, null);
  return order;
}
