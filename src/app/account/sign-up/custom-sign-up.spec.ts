/*
 * Drives the sign-up form through its public methods and its phone field, with the actions, the
 * dialog and the navigation replaced by mocks. openForm builds a fresh form for each case and
 * clears the shared mocks, so a case sets its answers after calling it. Submitting returns before
 * the request is done, which is why the cases wait for a visible effect before they check the
 * rest.
 */
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { SiwaService } from '../../api/identity/siwa-service';
import { CustomUtilService } from '../../core/flows/custom-util-service';
import { PendingConfirmation } from '../../core/models/guests/pending-confirmation';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { PunchhService } from '../../loyalty/punchh/punchh-service';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { CustomSignUpComponent } from './custom-sign-up-component';
import '../profile/custom-complete-profile-component'; // here before the form asks for it: no test waits for a download

const NORA = {
  first_name: 'Nora',
  last_name: 'Lind',
  email: 'nora@example.com',
  phone: '(614) 555 0147',
  password: 'Fresh-Pass1',
  password_confirmation: 'Fresh-Pass1',
};
/**
 * Has no user part, as Apple's answer may, so both names end up null.
 */
const APPLE = { authorization: { code: 'code', id_token: 'id', state: '' } };

describe('CustomSignUpComponent', () => {
  const actions = {
    createUser: vi.fn(),
    getOrCreateFromSocial: vi.fn(),
    updateUser: vi.fn(),
    updateContactDetails: vi.fn(),
    openAlertModalWith: vi.fn(),
    setRedirect: vi.fn(),
    // A plain function, so resetAllMocks leaves it alone. The sign-in form reads such a rejection
    // as an account that needn't be moved.
    migrateUser: () => Promise.reject(),
  };
  const present = vi.fn();

  function openForm(redirect?: string) {
    // The mocks outlive a single case. After the reset they return undefined, which the form takes
    // for a success without any details.
    vi.resetAllMocks();
    // The store is shared too, so each case sets these values anew. With production on, a failed
    // push registration adds no alert to those that the cases look at.
    Object.assign(settingsStore, {
      loggerLevels: [],
      production: true,
      recaptchaKey: null,
      supportsAPIv5: true,
      ssoProvider: 'QUORVA',
      requireCompleteProfile: false,
      defaultEmailOptIn: true,
    });
    TestBed.configureTestingModule({
      providers: [
        provideRouter([]),
        provideTranslateService(),
        { provide: AppStateActions, useValue: actions },
        { provide: AppStateSelectors, useValue: { snapshot: { redirect } } },
        { provide: SiwaService, useValue: { initSIWA: async () => false } },
        { provide: PunchhService, useValue: { getPunchhAppleConnect: () => ({ user: {} }) } },
        { provide: CustomUtilService, useValue: { extractErrorMessage: String } },
        { provide: DialogOpener, useValue: { open: present } },
      ],
    });
    // No page is really opened; the cases read the addresses from the calls.
    const navigate = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
    const fixture = TestBed.createComponent(CustomSignUpComponent);
    // Runs ngOnInit, without which the boxes would be unticked and the phone not yet required.
    fixture.detectChanges();
    const form = fixture.componentInstance;
    return { form, values: form.signUpForm, navigate, page: fixture.nativeElement as HTMLElement };
  }

  it('creates one account from the form, and then asks for the rest of the profile', async () => {
    const { form, values } = openForm();
    expect(values.value).toMatchObject({ terms_and_conditions: true, email_promo: true });
    // The form is still empty, so this must not reach the server.
    form.submitSignUp();
    expect(actions.createUser).not.toHaveBeenCalled();
    values.patchValue({ ...NORA, email_promo: false });
    form.submitSignUp();
    // Comes while the first request is under way, and must not make a second account.
    form.submitSignUp();
    await vi.waitFor(() => expect(present).toHaveBeenCalled());
    expect(actions.createUser).toHaveBeenCalledOnce();
    expect(actions.createUser.mock.calls[0][0]).toMatchObject({
      firstName: 'Nora',
      phone: '6145550147',
      emailOptIn: false,
      password: 'Fresh-Pass1',
    });
    expect(actions.updateUser).not.toHaveBeenCalled();
  });

  it('keeps the digits behind the caret when a phone number is mended in its middle', () => {
    const { values, page } = openForm();
    const field = page.querySelector<HTMLInputElement>('[type=tel]')!;
    field.focus();
    field.value = '(614)  0147'; // the "555" was selected and deleted
    // Position 6 lies just behind '(614) '. The digits left are 6140147, which group as 614, 014
    // and 7, so none may be lost or change places.
    field.setSelectionRange(6, 6);
    field.dispatchEvent(new Event('input'));
    expect(values.value.phone).toBe('(614) 014 7');
  });

  it('leads a guest to signing in whose address is still to be confirmed', async () => {
    const { form, values, navigate } = openForm();
    values.patchValue(NORA);
    actions.createUser.mockResolvedValue(new PendingConfirmation({ userId: '7', deliveryMedium: 'EMAIL' }));
    form.submitSignUp();
    await vi.waitFor(() => expect(navigate.mock.calls).toEqual([['/account/login']]));
    // No translations are loaded, so the key itself arrives as the text.
    expect(actions.openAlertModalWith.mock.lastCall).toContain('Order.email_confirmation_message');
    expect(present).not.toHaveBeenCalled();
  });

  it('tells a refusal in the alert and at the field, and lets the guest try again', async () => {
    const { form, values } = openForm();
    values.patchValue(NORA);
    // Refuses only once: the second submit gets the default answer, and so shows that the refusal
    // left at the e-mail field doesn't block another try.
    actions.createUser.mockRejectedValueOnce({
      error: { errors: { email: ['is taken'], phone: ['is odd', 'is old'] } },
    });
    form.submitSignUp();
    await vi.waitFor(() => expect(actions.openAlertModalWith).toHaveBeenCalled());
    // Each field makes one sentence, with several reasons joined by commas: 'is odd' and 'is old'
    // become 'Phone is odd, is old '.
    expect(actions.openAlertModalWith.mock.calls[0][1]).toBe('Email is taken. Phone is odd, is old ');
    expect(values.controls.email.errors).toEqual({ refused: 'Email is taken. ' });
    form.submitSignUp();
    await vi.waitFor(() => expect(actions.createUser).toHaveBeenCalledTimes(2));
  });

  it('leaves no password behind that the guest did not choose when Apple’s sign-up fails', async () => {
    const { form, values } = openForm();
    actions.getOrCreateFromSocial.mockRejectedValue({ error: 'refused' });
    form.appleSignInClick(APPLE);
    // Apple's way fills in a password at once. This check makes sure that there is something to
    // clear when the request fails.
    expect(values.value.password).not.toBe('');
    await vi.waitFor(() => expect(actions.openAlertModalWith).toHaveBeenCalled());
    expect(form.appleUser).toBeNull();
    expect(values.value).toMatchObject({
      email: '',
      password: '',
      password_confirmation: '',
      terms_and_conditions: true,
    });
  });

  it('asks a guest from Apple for the phone only when the account has none', async () => {
    const known = openForm('/menu/burgers');
    actions.getOrCreateFromSocial.mockResolvedValue({ phone: '6145550147' });
    known.form.appleSignInClick(APPLE);
    await vi.waitFor(() => expect(known.navigate.mock.calls).toEqual([['/menu/burgers']]));

    // A test module can't be configured again once it has been used, so the second form needs a
    // new one.
    TestBed.resetTestingModule();
    const { form, values } = openForm();
    // Must follow openForm, whose reset would wipe this answer. The empty record has no phone
    // number in any place.
    actions.getOrCreateFromSocial.mockResolvedValue({});
    form.appleSignInClick(APPLE);
    await vi.waitFor(() => expect(form.appleNeedsPhone).toBe(true));
    values.patchValue({ phone: NORA.phone, email_promo: false });
    form.submitSignUp();
    await vi.waitFor(() => expect(present).toHaveBeenCalled());
    // Only two fields are sent: the names are null here, and are left out rather than sent empty.
    expect(actions.updateUser.mock.calls).toEqual([
      [{ contactnumber: '6145550147', marketing_email_subscription: false }],
    ]);
  });
});
