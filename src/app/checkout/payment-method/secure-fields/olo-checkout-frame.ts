import { textAt, valueAt } from '../../../core/util/outside-data';
import type { CardFieldStyles } from './card-field-styles';

export interface OloFrameConfiguration {
  brandAccessId?: string;
  basketGuid?: string;
  styles: CardFieldStyles;
  cardNumber: { placeholder: string };
  cvv: { placeholder: string };
}

/** The ordering service's frame, which keeps a card to itself and places the order with it. */
export interface OloCheckoutFrame {
  initialize(configuration: OloFrameConfiguration): unknown;
  on(event: 'ready' | 'success' | 'error', listener: (answer: unknown) => void): void;
  submit(order: Record<string, unknown>): void;
}

interface OloScript {
  CheckoutFrame: new (elements: { cardElement: string; cvvElement: string }) => OloCheckoutFrame;
}

/** What the script at the setting `oloCheckoutJs` leaves on the page; nothing when it didn't load. */
export function oloScript(): OloScript | undefined {
  return (window as { Olo?: OloScript }).Olo;
}

/** The frame reports one error or a list, of which the first counts. */
export function frameFailure(answer: unknown): { code?: unknown; error?: string; validationMessage?: string } {
  const error: unknown = Array.isArray(answer) ? answer[0] : answer;
  const description = textAt(error, 'description');
  return { code: valueAt(error, 'code'), error: description, validationMessage: description };
}
