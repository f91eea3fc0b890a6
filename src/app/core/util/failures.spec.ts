import { HttpErrorResponse } from '@angular/common/http';
import { failureBody, failureMessage, failureNumber, failureStatus } from './failures';

const http = (status: number, error: unknown) => new HttpErrorResponse({ status, error, url: 'https://www.test/api' });

describe('failures', () => {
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
    ['unreachable server', http(0, new ProgressEvent('error')), 'Something went wrong', null],
    [
      'answer that is no JSON',
      http(200, { error: new SyntaxError('Unexpected token'), text: '' }),
      'Something went wrong',
      null,
    ],
    ['nothing', undefined, 'Something went wrong', null],
  ])('reads message and number: %s', (_name, failure, message, num) => {
    expect(failureMessage(failure)).toBe(message);
    expect(failureNumber(failure)).toBe(num);
  });

  it('hands on the body of the server, and the failure itself where the server gave none', () => {
    const unreachable = http(0, new ProgressEvent('error'));
    const body = { num: 209 };
    expect(failureBody(http(400, body))).toBe(body);
    expect(failureBody(body)).toBe(body);
    expect(failureBody(unreachable)).toBe(unreachable);
    expect(failureStatus(failureBody(unreachable))).toBe(0);
    expect(failureStatus(body)).toBeNull();
  });
});
