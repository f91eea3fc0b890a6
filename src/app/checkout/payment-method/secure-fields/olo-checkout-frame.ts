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

interface FrameFailure {
  code?: unknown;
  error?: string;
  validationMessage?: string;
  /** 0 when the frame can't tell what has become of the order, as for a request without an answer. */
  status?: 0;
}

/** The frame reports one error or a list, of which the first counts. Only with a code is it a refusal. */
export function frameFailure(answer: unknown): FrameFailure {
  const error: unknown = Array.isArray(answer) ? answer[0] : answer;
  const description = textAt(error, 'description');
  const code = valueAt(error, 'code');
  return { code, error: description, validationMessage: description, ...(!code && { status: 0 }) };
}
