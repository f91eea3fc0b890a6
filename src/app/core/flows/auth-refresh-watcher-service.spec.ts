/*
 * Checks that the watcher leaves an absent session alone and renews one that is close to its end.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { OAuthToken } from '../models/guests/oauth-token';
import { AppStateActions } from '../state/actions/app-state-actions';
import { AppStateSelectors } from '../state/app-state-selectors';
import { AuthRefreshWatcherService } from './auth-refresh-watcher-service';

// Vitest's fake timers also hold `Date`, so token age and elapsed time follow one clock.
beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

// After the ten seconds below, 2990 or 3990 seconds remain; only the first calls for a renewal.
it.each([
  [3000, 1],
  [4000, 0],
])('waits for a session, and renews one with %i seconds left %i time(s)', async (expires_in, renewals) => {
  const authenticationOauth = new BehaviorSubject<OAuthToken | null>(null);
  const refreshSessionMAuthentication = vi.fn(async () => undefined);
  TestBed.configureTestingModule({
    providers: [
      { provide: AppStateSelectors, useValue: { authenticationOauth } },
      { provide: AppStateActions, useValue: { refreshSessionMAuthentication } },
    ],
  });
  // Creating the service is all that starts the watching.
  TestBed.inject(AuthRefreshWatcherService);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(refreshSessionMAuthentication).not.toHaveBeenCalled();

  // `Date.now()` counts milliseconds, hence the division to get seconds like `expires_in`.
  authenticationOauth.next(new OAuthToken({ access_token: 'a', created_at: Date.now() / 1000, expires_in }));
  await vi.advanceTimersByTimeAsync(10_000);
  expect(refreshSessionMAuthentication).toHaveBeenCalledTimes(renewals);
});
