/*
 * Checks the sign-in form from submission to its outcome: where a guest is led, what is sent, and
 * which words a failure gets. Each test calls openForm, which renders the real component over
 * stubbed services and fills in valid credentials. The mocks authenticate and setRedirect are
 * shared by the tests and reset before each one, so call counts start at zero. A test picks its
 * failure by making authenticate reject before it submits.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router, convertToParamMap, provideRouter } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject, of } from 'rxjs';
import { SiwaService } from '../../api/identity/siwa-service';
import { CustomUtilService } from '../../core/flows/custom-util-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { failureBody } from '../../core/util/failures';
import { PunchhService } from '../../loyalty/punchh/punchh-service';
import { CustomSignInComponent } from './custom-sign-in-component';

const TOO_MANY = "Sorry, you've reached the limit on login attempts. Try again later.";

describe('CustomSignInComponent', () => {
  const authenticate = vi.fn();
  const setRedirect = vi.fn();

  beforeEach(() => {
    // mockReset drops recorded calls as well as a rejection set by an earlier test; after it,
    // signing in succeeds by default.
    authenticate.mockReset().mockResolvedValue(null);
    setRedirect.mockReset();
    // settingsStore is one object shared by whatever imports it, so the values are set again for
    // each test.
    Object.assign(settingsStore, { loggerLevels: [], production: true, recaptchaKey: null });
  });

  // The query feeds both the route's snapshot and its observable, and state becomes the selectors'
  // snapshot. The authentication subject never emits, so nothing but the submission can lead the
  // guest on.
  function openForm(query = {}, state = {}) {
    const queryParamMap = convertToParamMap(query);
    TestBed.configureTestingModule({
      providers: [
        provideRouter([]),
        provideTranslateService(),
        {
          provide: AppStateActions,
          useValue: { authenticate, setRedirect, migrateUser: () => Promise.reject(), setRiddleInTheDark: vi.fn() },
        },
        { provide: AppStateSelectors, useValue: { snapshot: state, authentication: new Subject() } },
        { provide: SiwaService, useValue: { initSIWA: async () => false } },
        { provide: PunchhService, useValue: {} },
        { provide: CustomUtilService, useValue: { extractErrorMessage: () => '' } },
        { provide: ModalController, useValue: {} },
        { provide: ActivatedRoute, useValue: { snapshot: { queryParamMap }, queryParamMap: of(queryParamMap) } },
      ],
    });
    // No routes are provided, so navigation is replaced by a spy that resolves at once and records
    // the address.
    const navigate = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
    const fixture = TestBed.createComponent(CustomSignInComponent);
    fixture.detectChanges();
    const page = fixture.nativeElement as HTMLElement;
    // Only an element within the document can take the focus, which a test below reads from
    // document.activeElement.
    document.body.append(page);
    const form = fixture.componentInstance;
    form.signInForm.patchValue({ email: 'dana@example.com', password: 'Secret-1' });
    return { fixture, page, form, navigate };
  }

  // Each row holds the query, the stored redirect, the expected address and how often setRedirect
  // is called. In the last row utm_source makes hanleSuccess return early, hence /my-rewards and 0
  // calls.
  it.each([
    [{}, undefined, '/menu', 1],
    [{}, '/order/my-bag', '/order/my-bag', 1],
    [{}, '/DL/100002', '/DL/100002', 1],
    [{}, '/DL/100004', '/menu', 1], // a link to this very page
    [{ utm_source: 'sms' }, '/order/my-bag', '/my-rewards', 0],
  ])('leads on with the query %j, after the page %s, to %s', async (query, redirect, address, clears) => {
    const { form, navigate } = openForm(query, { redirect });
    // Both submissions start before either is done, as with a double click; one request and one
    // navigation must come of them.
    await Promise.all([form.submitLogin(), form.submitLogin()]);
    expect(authenticate).toHaveBeenCalledOnce();
    expect(authenticate.mock.calls[0][0]).toEqual({ login: 'dana@example.com', password: 'Secret-1' });
    expect(navigate.mock.calls).toEqual([[address]]);
    expect(setRedirect).toHaveBeenCalledTimes(clears);
  });

  it('leaves a guest alone who has left the page meanwhile', async () => {
    const { fixture, form, navigate } = openForm();
    // Deliberately not awaited yet: the component has to be destroyed while the sign-in is
    // pending. The later await lets the rest run, so a late navigation would be seen.
    const signingIn = form.submitLogin();
    fixture.destroy();
    await signingIn;
    expect(navigate).not.toHaveBeenCalled();
  });

  it('shows what is missing, with what the browser has filled in unseen', async () => {
    const { fixture, page, form } = openForm();
    form.signInForm.reset();
    // Setting the value directly fires no input event, so the control is still null from the
    // reset. Submitting has to fetch the value from the element, which is why only the email is
    // reported missing.
    page.querySelector<HTMLInputElement>('#password')!.value = 'Filled-1';
    await form.submitLogin();
    fixture.changeDetectorRef.markForCheck();
    fixture.detectChanges();
    expect(authenticate).not.toHaveBeenCalled();
    expect(form.signInForm.value.password).toBe('Filled-1');
    expect([...page.querySelectorAll('.invalid-feedback')].map((line) => line.textContent)).toEqual([
      'Email is required.',
    ]);
    // Polled, because the focus may move only after submitLogin has resolved.
    await vi.waitFor(() => expect(document.activeElement?.id).toBe('email'));
  });

  // A 400 with a message about the credentials gives the sign-in error, shown as its bare key
  // because no translations are loaded. The statuses 503, 429 and 0 say nothing about the password
  // and ask the guest to try later.
  it.each([
    [{ message: 'Invalid email or password.' }, 400, 'Error.signin_failed'],
    [{ message: 'Something went wrong.' }, 503, 'Unable to sign you in - please try again later'],
    [{}, 429, 'Unable to sign you in - please try again later'],
    [new TypeError('Failed to fetch'), 0, 'Unable to sign you in - please try again later'],
  ])('blames the password only when the server does: %j, %s', async (error, status, text) => {
    const { fixture, page, form } = openForm({});
    // The stubbed extractErrorMessage returns an empty string, so processErr keeps the base
    // class's text and that is what the notice shows.
    authenticate.mockRejectedValue(failureBody(new HttpErrorResponse({ error, status })));
    await form.submitLogin();
    fixture.changeDetectorRef.markForCheck();
    fixture.detectChanges();
    expect(page.querySelector('.notice')?.textContent?.trim()).toBe(text);
  });

  // Expected texts are escaped for markup: <b> turns into entities. Digits are dropped, so "after
  // 5 attempts" keeps two spaces where the 5 stood. A plain string or a ProgressEvent as the error
  // gives the text about the limit, with its one apostrophe escaped.
  it.each([
    [{ error: { error: 'Wrong <b>' } }, 'Wrong &lt;b&gt;'],
    [{ errors: { base: ['Locked after 5 attempts'] } }, 'Locked after  attempts'],
    [{ error: 'Error 1015, Cloudflare' }, TOO_MANY.replace("'", '&#x27;')],
    [{ status: 0, error: new ProgressEvent('error') }, TOO_MANY.replace("'", '&#x27;')],
  ])('words the failure %j for screens that put it into markup', async (failure, text) => {
    const { form } = openForm();
    authenticate.mockRejectedValue(failure);
    await form.submitLogin();
    expect(form.dynamicError$.value).toBe(text);
    // A failure must leave loginBusy unset again, not just put a text into dynamicError$.
    expect(form.loginBusy).toBeUndefined();
  });
});
