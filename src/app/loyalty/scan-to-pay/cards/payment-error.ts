import { HttpErrorResponse } from '@angular/common/http';
import { GuestError, failureBody, failureMessage, failureStatus } from '../../../core/util/failures';
import { valueAt } from '../../../core/util/outside-data';

export enum PaymentErrorSource {
  API = 'Something went wrong',
  SCAN_CODE = 'Scan Code Generation Error',
  IFRAME = 'Payment Form Error',
  TIMEOUT = 'Request Timeout Error',
  VALIDATION = 'Validation Error',
  UNKNOWN_ERROR = 'Error',
}

const NO_CODE = "We're facing some issues in generating scan code. Please try again!";
const NO_CARD_ADDED = "We're facing some issues while adding your card. Please try again!";

/** Every failure of paying by scan code. */
export class PaymentError extends GuestError {
  override readonly name = 'PaymentError';

  constructor(
    readonly source: PaymentErrorSource,
    /** Shown to the guest as it is. */
    readonly userMessage: string,
    /** For logs. */
    readonly description = userMessage,
    readonly status: number | null = null,
  ) {
    super(userMessage);
  }

  static fromApiError(failure: unknown): PaymentError {
    const message = PaymentError.extractErrorMessage(failure);
    return new PaymentError(PaymentErrorSource.API, message, descriptionOf(failure), failureStatus(failure));
  }

  static fromScanCodeGenError(failure: unknown): PaymentError {
    const message = PaymentError.extractErrorMessage(failure);
    return new PaymentError(PaymentErrorSource.SCAN_CODE, message, descriptionOf(failure));
  }

  static fromIframeError(detail?: string, description = detail): PaymentError {
    const message = detail ? `${NO_CARD_ADDED} ${JSON.stringify(detail)}` : NO_CARD_ADDED;
    return new PaymentError(PaymentErrorSource.IFRAME, message, description);
  }

  static fromTimeout(operation: string): PaymentError {
    const message = `${operation} is taking longer than expected. Please try again.`;
    return new PaymentError(PaymentErrorSource.TIMEOUT, message, 'Timeout after 15 seconds');
  }

  /** The payment service's own words. The message of an HTTP failure or of an exception is none of the guest's. */
  static extractErrorMessage(failure: unknown): string {
    const own = failure instanceof HttpErrorResponse || failure instanceof Error ? null : failure;
    const body = answerOf(failure);
    const messages = [
      valueAt(body, 'errors'),
      valueAt(own, 'errors'),
      valueAt(body, 'message'),
      valueAt(body, 'error'),
      valueAt(own, 'message'),
    ];
    return messages.map(firstText).find(Boolean) ?? failureMessage(failure, NO_CODE);
  }
}

/** What the payment service answered; nothing when it was out of reach. */
export function answerOf(failure: unknown): unknown {
  if (!(failure instanceof HttpErrorResponse)) return valueAt(failure, 'error');
  if (failureStatus(failure) && typeof failure.error === 'string') return failure.error;
  const body = failureBody(failure);
  return body === failure ? null : body;
}

/** Errors come as a text, as a list, or as lists by field. */
export function firstText(value: unknown): string | undefined {
  if (typeof value === 'object' && value) return firstText(Object.values(value)[0]);
  return typeof value === 'string' ? value : undefined;
}

function descriptionOf(failure: unknown): string {
  return (failure as Error | null | undefined)?.message || JSON.stringify(failure);
}
