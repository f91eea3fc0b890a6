/*
 * Calls `ask` and `openAlertModalWith` on the facade and reads the alert content that they leave
 * in the state; the test itself then plays the guest by calling that content's `callback`.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { facadeProviders } from '../../../../testing/facade-providers';
import { AppStateSelectors } from '../app-state-selectors';
import { AppStateActions } from './app-state-actions';

let actions: AppStateActions;
const alert = () => TestBed.inject(AppStateSelectors).snapshot.alertContent!;

beforeEach(() => {
  localStorage.clear();
  TestBed.configureTestingModule({ providers: facadeProviders });
  actions = TestBed.inject(AppStateActions);
});

// `ask` resolves with `answer === true`, and a promise settles only once: in the first row the
// later `{ data: false }` changes nothing, and in the last a record from the backdrop means no.
it.each([
  [[true, { data: false }], true],
  [[false, { data: false }], false],
  [[{ role: 'backdrop' }], false],
])('a question that the alert answers with %o means %s', async (answers, expected) => {
  const asked = actions.ask({ title: 'You sure?', button: 'Yes', closeButton: 'No' });
  expect(alert()).toMatchObject({
    title: 'You sure?',
    description: [],
    button: 'Yes',
    closeButton: 'No',
    hasCloseButton: true,
  });
  for (const answer of answers) alert().callback?.(answer);
  expect(await asked).toBe(expected);
});

// Text passes as it is, and records go through `failureMessage`. `typeof null` is 'object', so
// null goes there too and gets the general message.
it.each([
  ['Sold out', ['Sold out']],
  [{ num: 9, message: 'outer', error: { message: 'inner' } }, ['inner']],
  [new HttpErrorResponse({ status: 0, url: 'https://api.example.test/api' }), ['Something went wrong']],
  [
    ['Sold out', new HttpErrorResponse({ status: 503, error: { message: 'Try later' } })],
    ['Sold out', 'Try later'],
  ],
  [null, ['Something went wrong']],
])('an alert shows %o in lines', (description, lines) => {
  // The empty title is falsy and becomes 'Alert'; the button isn't given and falls back to 'OK'.
  actions.openAlertModalWith('', description);
  expect(alert()).toMatchObject({ title: 'Alert', description: lines, button: 'OK', formatted: false });
});
