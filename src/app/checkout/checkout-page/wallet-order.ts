/*
 * Turns an approved wallet payment into the record that places an order, and a basket into the
 * lines that the browser's wallet lists. The phone and the browser describe a card differently, so
 * both descriptions are first brought to one shape. That shape then goes into the submission: at
 * its top level when the wallet pays everything, or in an entry behind the gift cards when they
 * share the bill. The functions build new objects and leave their arguments unchanged.
 */
import type { WalletItem, WebWalletPayment } from '../../core/contracts/olo-pay-adapter';
import type { Basket } from '../../core/models/basket/basket';
import { PaymentBillingAccount } from '../../core/models/payment/payment-billing-account';
import { settingsStore } from '../../core/settings/settings-store';
import type { PaymentSubmission } from '../../core/state/actions/basket/checkout-operations';
import type { Share } from '../payment-method/payment-split';
import { inCents } from './amounts';
import type { PhoneWalletPayment } from './olo-pay-plugin';

// What a wallet is shown, and what the order says of it.

/** The card behind a wallet, under the ordering service's names. */
export interface WalletCard {
  cardtype: string;
  cardlastfour: string;
  expiryyear: number;
  expirymonth: number;
  zip?: string;
}

export function phoneCard({ cardType, last4, expYear, expMonth, postalCode }: PhoneWalletPayment): WalletCard {
  return { cardtype: cardType, cardlastfour: last4, expiryyear: expYear, expirymonth: expMonth, zip: postalCode };
}

export function webCard({ card, billing_details }: WebWalletPayment): WalletCard {
  return {
    cardtype: card.brand,
    cardlastfour: card.last4,
    expiryyear: card.exp_year,
    expirymonth: card.exp_month,
    zip: billing_details?.address?.postal_code,
  };
}

/** The wallet pays the whole order: it stands at the top of the record. */
export function paidByWallet(contact: object, token: string, card: WalletCard, schemeId?: number): PaymentSubmission {
  return { ...contact, token, billingmethod: 'digitalwallet', billingschemeid: schemeId, ...card };
}

/** Gift cards pay their part, the wallet the rest. */
export function paidBeside(
  giftCards: PaymentBillingAccount[],
  rest: Share,
  contact: object,
  token: string,
  card: WalletCard,
  schemeId?: number,
): PaymentSubmission {
  const { cardtype, cardlastfour } = card;
  // The card's details lie flat in the entry; outside the phone app its type and last digits are
  // repeated under `digitalwallet`. In the app the condition is false, and spreading false adds no
  // key.
  const entry = {
    ...{
      billingmethod: 'digitalwallet',
      billingschemeid: schemeId,
      amount: rest.amount,
      tipportion: rest.tip,
      ...card,
    },
    ...(!settingsStore.isMobileApp && { digitalwallet: { cardtype, cardlastfour } }),
  };
  return { ...contact, token, billingaccounts: [...giftCards, new PaymentBillingAccount(entry)] };
}

/** The bill as the browser's wallet lists it; `text` gives a label its words. */
export function walletItems(basket: Basket, text: (key: string) => string): WalletItem[] {
  const { subtotal, salestax, customerhandoffcharge, fees, tip, coupondiscount, discount, coupon } = basket;
  const item = (label: string, amount: number | null | undefined) => ({ label, amount: inCents(amount) });
  const above0 = (label: string, amount: number | null | undefined) => ((amount ?? 0) > 0 ? [item(label, amount)] : []);
  // Subtotal and tax are listed even at zero, the other lines only above it, with null counting as
  // zero. The general discount is left out as soon as the basket has a coupon or a coupon
  // discount: with a discount of 5 and a coupon discount of 5, only the promo line appears.
  return [
    item(text('Common.Labels.Subtotal'), subtotal),
    item(text('Common.Labels.Tax'), salestax),
    ...above0(text('Common.Labels.delivery_fee'), customerhandoffcharge),
    ...(fees ?? []).flatMap(({ description, amount }) => above0(description ?? '', amount)),
    ...above0(text('Common.Labels.Tip'), tip),
    ...above0(text('Common.Labels.promo_discount'), coupondiscount),
    ...(coupondiscount || coupon ? [] : above0(text('Common.Labels.Discount'), discount)),
  ];
}
