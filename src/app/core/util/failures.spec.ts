/*
 * Tables of failures in their different shapes go through the readers of `failures.ts`, which must
 * agree on message, number and kind. Each failure is read twice, as it arrived and as
 * `failureBody` hands it on, because callers behind the facade see only the second form. That
 * second reading leans on state kept in the module: `failureBody` remembers which answer a body
 * came in, and the status is looked up there by the identity of the body.
 */
import { HttpErrorResponse, HttpHeaders } from '@angular/common/http';
import { GuestError, failureBody, failureKind, failureMessage, failureNumber, failureStatus } from './failures';

/**
 * The error is typed `unknown` because a body may be a record, a list, a text, null, or the
 * browser's own event where no answer arrived.
 */
const http = (status: number, error: unknown) => new HttpErrorResponse({ status, error, url: 'https://www.test/api' });

describe('failures', () => {
  // The columns are name, failure, expected message and expected number. Messages are searched
  // from the innermost record outwards, so the first row gives "inner" and not "outer", and an
  // empty inner text falls through to "Closed". A number that is found nowhere is null.
  it.each([
    [
      'ordering service, nested',
      http(400, { num: 209, message: 'outer', error: { num: 209, message: 'inner' } }),
      'inner',
      209,
    ],
    ['its body, as the facade rethrows it', { num: 210, message: 'Busy' }, 'Busy', 210],
    ['number inside only', { error: { error: { num: 101, message: 'Signed out' } } }, 'Signed out', 101],
    ['empty inner message', { error: { error: { message: '' } }, message: 'Closed' }, 'Closed', null],
    ['profile fields', http(400, { errors: { email: ['is taken'] } }), 'is taken', null],
    ['unauthorized list', { errors: { unauthorized: ['Wrong password'] } }, 'Wrong password', null],
    ['bare list', http(422, ['Not enough points']), 'Not enough points', null],
    ['bare text', http(400, 'Try later'), 'Try later', null],
    ['text that looks like markup', { message: '<img src=x onerror=alert(1)>' }, '<img src=x onerror=alert(1)>', null],
    ['message that is a record', { message: { error: {} } }, 'Something went wrong', null],
    ['page of a gateway', http(502, '<!DOCTYPE html><html>Bad gateway</html>'), 'Something went wrong', null],
    ['bare text of a gateway', http(503, 'upstream connect error'), 'Something went wrong', null],
    ['unreachable server', http(0, new ProgressEvent('error')), 'Something went wrong', null],
    [
      'answer that is no JSON',
      http(200, { error: new SyntaxError('Unexpected token'), text: '' }),
      'Something went wrong',
      null,
    ],
    ['errorMessage, number as text', http(400, { errorMessage: 'Expired', num: '14' }), 'Expired', 14],
    ['list of records', http(400, { errors: [{ message: 'Expired' }] }), 'Expired', null],
    ['list of details', http(400, { errors: [{ detail: 'Expired' }] }), 'Expired', null],
    ['list under error', http(400, { error: [{ message: 'Expired' }] }), 'Expired', null],
    ['words for guests', new GuestError('No such restaurant'), 'No such restaurant', null],
    ['exception of ours', new Error('There is no open basket'), 'Something went wrong', null],
    ['exception of the browser', new DOMException('Quota exceeded'), 'Something went wrong', null],
    ['exception inside a record', { error: new TypeError('Failed to fetch') }, 'Something went wrong', null],
    ['words of the phone', http(0, { message: 'Unable to resolve host' }), 'Something went wrong', null],
    ['nothing', undefined, 'Something went wrong', null],
  ])('reads message and number: %s', (_name, failure, message, num) => {
    // For a text, a list inside an exception or an unreachable server the two forms may be the
    // same object; for a server's record the second is the bare body.
    for (const form of [failure, failureBody(failure)]) {
      expect(failureMessage(form)).toBe(message);
      expect(failureNumber(form)).toBe(num);
    }
  });

  // Without this header a 403 would count as a refusal. It has no body, so `failureBody` returns
  // the failure itself and the header stays within reach.
  const challenge = new HttpErrorResponse({ status: 403, headers: new HttpHeaders({ 'cf-mitigated': 'challenge' }) });
  // A 4xx is a refusal except for 408, 429 and the bot defence. A record that never came with a
  // status is a refusal too, while an exception or nothing at all is "no-answer".
  it.each([
    ['400', http(400, { message: 'No' }), 'refusal'],
    ['401 without a body', http(401, null), 'refusal'],
    ['403 with a bare text', http(403, 'No'), 'refusal'],
    ['a no inside a good answer', { num: 211, message: 'Sold out' }, 'refusal'],
    ['408', http(408, {}), 'server-trouble'],
    ['429', http(429, { message: 'Slow down' }), 'server-trouble'],
    ['500 whose body names another status', http(500, { status: 400 }), 'server-trouble'],
    ['503 with a bare text', http(503, 'Try later'), 'server-trouble'],
    ['answer that is no JSON', http(200, { error: new SyntaxError('Unexpected token') }), 'server-trouble'],
    ['bot challenge', challenge, 'server-trouble'],
    ['page of the bot defence', http(403, '<html>Blocked</html>'), 'server-trouble'],
    ['lost connection', http(0, new TypeError('Failed to fetch')), 'no-answer'],
    ['exception', new TypeError('x is not a function'), 'no-answer'],
    ['nothing', undefined, 'no-answer'],
  ])('tells the kind, also after the facade has rethrown it: %s', (_name, failure, kind) => {
    expect(failureKind(failure)).toBe(kind);
    // The body alone must lead to the same kind. In the row with status 500 the body says `status:
    // 400`, and only the remembered answer, which is asked before the body's own field, keeps it
    // "server-trouble".
    expect(failureKind(failureBody(failure))).toBe(kind);
  });

  it('hands on the body of the server, and the failure itself where the server gave none', () => {
    const unreachable = http(0, new ProgressEvent('error'));
    const body = { num: 209 };
    // `toBe` asks for the same object, since a copy would not be found again among the remembered
    // answers. This call also ties `body` to status 400, which the last expectation of this test
    // needs.
    expect(failureBody(http(400, body))).toBe(body);
    expect(failureBody(body)).toBe(body);
    expect(failureBody(unreachable)).toBe(unreachable);
    expect(failureStatus(failureBody(unreachable))).toBe(0);
    // The body has no status field of its own, so the 400 can only come from the answer remembered
    // above.
    expect(failureStatus(body)).toBe(400);
  });
});
