/*
 * Builds the billing entries of an order from form values, a billing scheme and whatever a payment
 * service has returned. A new card begins as an entry with neither number nor token; a second step
 * copies it and adds either the two aliases or the service's token. Saved accounts, gift cards,
 * cash and Apple Pay get their entry in one step. Two further functions shape a whole order body,
 * for a wallet that pays alone and for a prepaid order. No state is kept and no argument is
 * changed.
 */
import type { OloPayPaymentMethod } from '../../core/contracts/olo-pay-adapter';
import type { BillingScheme } from '../../core/models/payment/billing-scheme';
import type { BillingSchemeAccount } from '../../core/models/payment/billing-scheme-account';
import { DigitalWalletPayment } from '../../core/models/payment/digital-wallet-payment';
import { PaymentBillingAccount } from '../../core/models/payment/payment-billing-account';
import type { PciTokens } from '../../core/models/payment/pci-tokens';
import type { PaymentSubmission } from '../../core/state/actions/basket/checkout-operations';
import { textAt } from '../../core/util/outside-data';
import type { ApplePayPayer } from '../wallets/apple-pay-service';
import { EXPIRY } from './payment-forms';

// What each kind of payment contributes to the order. The values are those of its form.

interface Values {
  amount?: number | null;
  tipportion?: number | null;
  saveonfile?: boolean | null;
}

interface CardValues extends Values {
  expiration?: string | null;
  streetaddress?: string | null;
  city?: string | null;
  state?: string | null;
  zip?: string | null;
}

interface GiftCardValues extends Values {
  cardNumber?: string | null;
  pin?: string | null;
}

interface PrepaidValues {
  payment?: { transactionId?: string } | null;
  prepaiddescription?: string | null;
}

/** Month and year of a typed "12/28"; both 0 when it is no date. */
export function expiryOf(typed: string | null | undefined): { expirymonth: number; expiryyear: number } {
  // Without a match the empty list leaves month undefined, which gives 0 and 0. "12/28" gives
  // month 12 and year 2000 + 28 = 2028.
  const [, month, year] = EXPIRY.exec(typed ?? '') ?? [];
  return { expirymonth: Number(month ?? 0), expiryyear: month ? 2000 + Number(year) : 0 };
}

function countryOf(zip: string | null | undefined): string | null {
  if (!zip) return null;
  // One letter anywhere decides: "K1A 0B1" gives CA, "90210" gives US. An empty code gives null
  // above, so no country is claimed for it.
  return /[a-z]/i.test(zip) ? 'CA' : 'US';
}

export function newCardEntry(form: CardValues, scheme: BillingScheme | null | undefined): PaymentBillingAccount {
  // City and state are sent as null unless the scheme supports a full address; the street goes
  // along in either case.
  const fullAddress = scheme?.supportsfulladdresscollection;
  return new PaymentBillingAccount({
    billingmethod: 'creditcard',
    ...expiryOf(form.expiration),
    streetaddress: form.streetaddress ?? null,
    city: fullAddress ? form.city : null,
    state: fullAddress ? form.state : null,
    zip: form.zip,
    country: countryOf(form.zip),
    amount: form.amount,
    tipportion: form.tipportion,
    saveonfile: form.saveonfile,
  });
}

/** A card whose number and code the secure fields keep under two aliases. */
export function aliasedCardEntry(card: PaymentBillingAccount, tokens: PciTokens): PaymentBillingAccount {
  return new PaymentBillingAccount({ ...card, cardnumber: tokens.aliasCC, cvv: tokens.aliasCVV });
}

export function oloPayCardEntry(
  card: PaymentBillingAccount,
  { id, card: { brand, last4, exp_month, exp_year } }: OloPayPaymentMethod,
): PaymentBillingAccount {
  // The order matters: the spread comes first, so that the service's expiry and the token method
  // replace the typed expiry and 'creditcard'. Address, amount, tip and the wish to save the card
  // stay.
  return new PaymentBillingAccount({
    ...card,
    billingmethod: 'creditcardtoken',
    token: id,
    cardtype: brand,
    cardlastfour: last4,
    expirymonth: exp_month,
    expiryyear: exp_year,
  });
}

export function savedAccountEntry(
  { amount, tipportion }: Values,
  account: BillingSchemeAccount,
  scheme?: BillingScheme | null,
): PaymentBillingAccount {
  return new PaymentBillingAccount({
    billingmethod: 'billingaccount',
    billingaccountid: account.accountid,
    ...(scheme && { billingschemeid: scheme.id }),
    amount,
    tipportion,
  });
}

export function giftCardEntry(form: GiftCardValues, scheme: BillingScheme | null | undefined): PaymentBillingAccount {
  // The number has to stay the first billing field: the brand's payment component reads it from
  // index 0 to show the card's last digits.
  return new PaymentBillingAccount({
    billingmethod: 'storedvalue',
    billingschemeid: scheme?.id,
    billingfields: [
      { name: 'number', value: form.cardNumber },
      { name: 'pin', value: form.pin },
    ],
    amount: form.amount,
    tipportion: form.tipportion,
    saveonfile: form.saveonfile,
  });
}

export function payInStoreEntry({ amount, tipportion }: Values): PaymentBillingAccount {
  return new PaymentBillingAccount({ billingmethod: 'cash', amount, tipportion });
}

/** The phone's sheet gives its payment data as JSON in Base64; the browser's token is sent as it is. */
export function applePayEntry(
  { amount }: Values,
  scheme: BillingScheme | null | undefined,
  payment: unknown,
  payer: ApplePayPayer | null | undefined,
  fromPhone: boolean,
): PaymentBillingAccount {
  // Phone data that is missing becomes an empty text, on which JSON.parse throws, so no entry is
  // made.
  const payload = fromPhone ? { paymentData: JSON.parse(fromBase64(textAt(payment, 'paymentData') ?? '')) } : payment;
  const network = textAt(payment, 'paymentMethodNetwork') ?? '';
  // The display name is expected to be the network, one separator and the digits: with "Visa" and
  // "Visa 1234", cutting 4 + 1 characters leaves "1234".
  const name = textAt(payment, 'paymentMethodDisplayName') ?? '';
  return new PaymentBillingAccount({
    billingmethod: 'digitalwallet',
    billingschemeid: scheme?.id,
    cardnumber: toBase64(JSON.stringify(payload)),
    digitalwallet: { cardtype: network, cardlastfour: name.slice(network.length + 1) },
    amount,
    saveonfile: 'false', // a text: the ordering service takes no other form here
    zip: payer?.zip ?? null,
  });
}

/** An order that a wallet pays alone goes to the ordering service in a record of its own. */
export function walletPayment(submission: PaymentSubmission, entry: PaymentBillingAccount): DigitalWalletPayment {
  // Only the fields named here are carried over; the entry's amount and `saveonfile` stay behind.
  const { usertype, authtoken, contactnumber, firstname, lastname, emailaddress } = submission;
  const { cardnumber, billingmethod, digitalwallet, billingschemeid, zip } = entry;
  return new DigitalWalletPayment({
    ...{ usertype, authtoken, contactnumber, firstname, lastname, emailaddress },
    ...{ cardnumber, billingmethod, digitalwallet, billingschemeid, zip },
  });
}

/** The body of an order that a prepaid provider has already been paid for. */
export function prepaidBody(
  submission: object,
  form: PrepaidValues,
  guest: { authtoken?: string | null } | null,
): Record<string, unknown> {
  // Despite its name, a `guest` that isn't null marks an account holder, whose token and user type
  // replace those of the submission. Null makes it a guest order.
  return {
    ...submission,
    ...(guest ? { authtoken: guest.authtoken, usertype: 'user' } : { usertype: 'guest' }),
    billingmethod: 'prepaid',
    quorva: { payment: form.payment },
    prepaiddescription: form.prepaiddescription,
    prepaidtransactionid: form.payment?.transactionId,
  };
}

function toBase64(text: string): string {
  // btoa throws on characters above code 255, so the text is first turned into UTF-8 bytes, one
  // character for each. "€" becomes three bytes and then "4oKs".
  return btoa(Array.from(new TextEncoder().encode(text), (byte) => String.fromCharCode(byte)).join(''));
}

function fromBase64(text: string): string {
  // atob gives one character per byte; these have to be decoded as UTF-8, or "€" would come back
  // as three characters. Text that isn't Base64 makes atob throw.
  return new TextDecoder().decode(Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0)));
}
