/*
 * Runs a table of failures through `PaymentError.fromScanCodeGenError` and compares the guest's
 * text: words found in the answer's body win, a timeout keeps its own sentence, and anything else
 * gets the fixed one.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { PaymentError } from './payment-error';

/**
 * Must match the unexported constant in payment-error.ts word for word.
 */
const NO_CODE = "We're facing some issues in generating scan code. Please try again!";
const answer = (error: unknown) => new HttpErrorResponse({ status: 400, error, url: 'https://api.example/card-1' });

// The first non-empty text counts, so a `message` of '' gives way to 'Not now.'.
it.each([
  [answer({ errors: ['First.', 'Second.'], message: 'Refused.' }), 'First.'],
  [answer({ errors: { card: ['Expired.'] } }), 'Expired.'],
  [answer({ errors: [], message: 'Refused.' }), 'Refused.'],
  [answer({ message: '', error: 'Not now.' }), 'Not now.'],
  [answer('<html>Bad gateway</html>'), NO_CODE],
  [answer(new TypeError('Failed to fetch')), NO_CODE],
  [PaymentError.fromTimeout('Scan code'), 'Scan code is taking longer than expected. Please try again.'],
  [undefined, NO_CODE],
])('tells the guest what the payment service says: %#', (failure, message) => {
  expect(PaymentError.fromScanCodeGenError(failure).userMessage).toBe(message);
});
