/*
 * Follows one remembered address through the service and the app state across a change of month.
 */
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup } from '@angular/forms';
import { facadeProviders } from '../../../testing/facade-providers';
import { AppStateSelectors } from '../state/app-state-selectors';
import { HandleRememberMeService } from './handle-remember-me-service';

const form = (email: string, rememberMe: boolean) =>
  new FormGroup({ email: new FormControl(email), rememberMe: new FormControl(rememberMe) });

afterEach(() => vi.useRealTimers());

it('remembers the sign-in address until the month ends', () => {
  localStorage.clear();
  // Only Date is faked, so timers and promises run as usual. Months count from 0: this is 31 March
  // 2025, 23:00, and the phrase ends in "03/25".
  vi.useFakeTimers({ now: new Date(2025, 2, 31, 23, 0), toFake: ['Date'] });
  TestBed.configureTestingModule({ providers: facadeProviders });
  const service = TestBed.inject(HandleRememberMeService);
  const riddle = () => TestBed.inject(AppStateSelectors).snapshot.riddleInTheDark;

  service.rememberAndEncryptEmail(form('ida@example.com', true));
  // The box isn't ticked, so the address remembered before must survive this call.
  service.rememberAndEncryptEmail(form('sam@example.com', false));
  expect(riddle()).not.toContain('ida');
  expect(service.getRememberMeEmailDecrypted()).toBe('ida@example.com');

  // On 1 April the phrase ends in "04/25" and no longer opens the text; that failed reading also
  // clears it from the state.
  vi.setSystemTime(new Date(2025, 3, 1, 0, 1));
  expect(service.getRememberMeEmailDecrypted()).toBeNull();
  expect(riddle()).toBeNull();
});
