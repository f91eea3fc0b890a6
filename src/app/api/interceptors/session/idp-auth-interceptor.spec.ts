/*
 * Sends requests through `HttpClient` and checks what arrives at the test backend: the address,
 * the bearer, and what the caller learns when a renewal fails. Each case starts with `signedIn`,
 * whose argument is the token's remaining life in milliseconds.
 */
import { HttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { facadeProviders } from '../../../../testing/facade-providers';
import { OAuthToken } from '../../../core/models/guests/oauth-token';
import { settingsStore } from '../../../core/settings/settings-store';
import { SessionStateActions } from '../../../core/state/session-state-actions';

const API = 'https://api.example.test/api';

// The columns are the address asked for, the address sent and the expected `Authorization`, null
// for none. The last three rows only resemble the platform: its address in a query, its host as
// the start of a longer one, its path as the start of another word.
it.each([
  [`${API}/olo/users/null/faves`, `${API}/olo/users/faves`, 'Bearer abc'],
  [`${API}/stores/byslug/nullarbor`, `${API}/stores/byslug/nullarbor`, 'Bearer abc'],
  [`${API}/profiles/refresh`, `${API}/profiles/refresh`, 'Bearer renew'],
  [`${API}/profiles/token-exchange`, `${API}/profiles/token-exchange`, null],
  [`https://other.example.test/log?from=${API}/olo`, `https://other.example.test/log?from=${API}/olo`, null],
  ['https://api.example.test.evil.test/api/olo', 'https://api.example.test.evil.test/api/olo', null],
  ['https://api.example.test/apiary', 'https://api.example.test/apiary', null],
])('a request to %s', async (address, sentTo, authorization) => {
  // With 61.5 seconds left the token goes out as it is, without a renewal first.
  const http = signedIn(61_500);
  TestBed.inject(HttpClient).get(address).subscribe();
  const { request } = await vi.waitFor(() => http.expectOne(sentTo));
  expect(request.headers.get('Authorization')).toBe(authorization);
});

it('does not pay with a session that could not be renewed', async () => {
  // With no time left, the renewal has to come before the payment.
  const http = signedIn(0);
  const failed = vi.fn();
  TestBed.inject(HttpClient).post(`${API}/pci/submit/1`, {}).subscribe({ error: failed });
  const renewal = await vi.waitFor(() => http.expectOne(`${API}/profiles/refresh`));
  renewal.flush(null, { status: 503, statusText: 'Busy' });
  // A 503 is no refusal of the session, yet a payment can't go on with the old token, so its
  // caller gets the renewal's failure.
  await vi.waitFor(() => expect(failed).toHaveBeenCalledWith(expect.objectContaining({ status: 503 })));
});

function signedIn(endsIn: number): HttpTestingController {
  localStorage.clear();
  Object.assign(settingsStore, { apiBaseUrl: API, supportsAPIv5: true, isMobileApp: false, loggerLevels: [] });
  // The testing backend comes last, as the later provider wins.
  TestBed.configureTestingModule({ providers: [...facadeProviders, provideHttpClientTesting()] });
  const refreshToken = 'U2FsdGVkX182W4tUVLhD3NJYUDYjT8kS5bD7eWvacEs='; // "renew", as it was stored
  const token = new OAuthToken({ token: 'abc', refreshToken, ready: true, expiresAt: Date.now() + endsIn });
  TestBed.inject(SessionStateActions).setOAuthToken(token);
  return TestBed.inject(HttpTestingController);
}
