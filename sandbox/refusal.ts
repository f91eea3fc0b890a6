/*
 * Turns a refusal into an error that can be thrown from any depth, and into the reply body that
 * suits the requested path. The number drives both: it picks the guest's text and the HTTP status
 * when the error is built, and errorBody looks at it again when it chooses a shape. Refusals whose
 * text comes from elsewhere carry 999, which has no entry in the table.
 */
import type { Fields } from './records.ts';

const UNAVAILABLE_ITEMS = 'The following item(s) are currently unavailable: {names}.';
/**
 * Names in braces must match the keys handed to refusal, while the dollar sign is plain text: 903
 * with amount 15 reads "This code needs an order of $15 or more."
 */
const MESSAGES: Record<number, string> = {
  14: 'This referral has expired.',
  101: 'Your session has ended. Please sign in again.',
  209: 'This order has already been placed.',
  210: 'We are very busy right now. Please choose a later time.',
  211: UNAVAILABLE_ITEMS,
  212: UNAVAILABLE_ITEMS,
  224: UNAVAILABLE_ITEMS,
  900: 'Not found.',
  901: 'That promo code is not valid.',
  902: 'That promo code has expired.',
  903: 'This code needs an order of ${amount} or more.',
  904: 'Promo codes cannot be combined with rewards.',
  905: 'This reward needs one product from {category} in your bag.',
  906: 'Only one reward can be used on an order.',
  907: 'That time is not available. Please choose another time.',
  908: 'This location is closed right now. Please choose a later time.',
  909: 'This location does not deliver to that address.',
  910: 'This location does not offer {mode}.',
  911: '{name} is not available for this order.',
  912: 'Your bag is empty.',
  913: 'The minimum order amount for delivery is ${amount}.',
  914: '{label} is required.',
  915: 'Your card was declined. Please use another payment method.',
  916: 'The payments do not match the order total.',
  917: 'This bag cannot be moved to that location.',
  918: 'It is too late to change this order.',
  919: 'Online ordering is unavailable at this location.',
  920: 'Please add a delivery address.',
  921: 'Invalid tip amount.',
};

const messageOf = (num: number): string => MESSAGES[num] ?? 'Something went wrong.';
/**
 * 101 answers 401 and 900 answers 404; other numbers, 999 included, answer 400.
 */
const statusOf = (num: number): number => (num === 101 ? 401 : num === 900 ? 404 : 400);

/** A request that is turned down with a reason for the guest. */
export class Refusal extends Error {
  readonly status: number;
  readonly num: number;
  /** Texts by field, where a form shows them beside its inputs. */
  readonly errors?: Record<string, unknown>;

  /**
   * The defaults are worked out from num, so new Refusal(101) has its text and 401. A default text
   * keeps its braces, so numbers with placeholders go through refusal.
   */
  constructor(num: number, message = messageOf(num), status = statusOf(num), errors?: Record<string, unknown>) {
    super(message);
    this.num = num;
    this.status = status;
    this.errors = errors;
  }
}

/** A numbered refusal with its own text, the placeholders filled in. */
export const refusal = (num: number, values: Record<string, string | number> = {}): Refusal =>
  new Refusal(
    num,
    messageOf(num).replace(/\{(\w+)\}/g, (_, key: string) => String(values[key] ?? '')),
  );

/** A refusal outside the ordering numbers: only its text matters. */
export const plainRefusal = (message: string, status = 400): Refusal => new Refusal(999, message, status);

/** A refused form: each field with its faults. */
export const formRefusal = (errors: Record<string, unknown>): Refusal => {
  // The faults may sit under a user key or at the top level.
  const nested = errors['user'] ?? errors;
  // The first text of the first field becomes the message, so at least one field with a list is
  // needed: an empty object throws here.
  const [[field, [text]]] = Object.entries(nested as Record<string, string[]>);
  // { first_name: ['is required'] } reads "first name is required", while a text under base stands
  // alone. The whole object goes along as errors.
  return new Refusal(999, field === 'base' ? text : `${field.replaceAll('_', ' ')} ${text}`, 400, errors);
};

/** Each family of services words its errors in a form of its own. */
export function errorBody(
  path: string,
  { num, message, errors }: Pick<Refusal, 'num' | 'message' | 'errors'>,
): unknown {
  const session = num === 101 ? { num } : {};
  if (path.startsWith('/api/profiles')) return { ...session, message, error: message, ...(errors && { errors }) };
  // A bare list has no room for a number, so an ended session falls through to the forms below.
  // This exact path must be tested before its prefix.
  if (path === '/api/punchh/reward' && num !== 101) return [message];
  if (/\/(payment_cards|iframe_payments|single_scan_tokens)/.test(path))
    return { ...session, message, errors: [message] };
  if (path.startsWith('/api/punchh')) return { ...session, message, errors: { base: [message] } };
  const code: Fields = num === 14 ? { code: num } : {};
  return { num, message, ...code, error: { num, message } };
}
