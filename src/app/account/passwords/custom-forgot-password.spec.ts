/*
 * Checks the forgot-password component against mocked actions, and the texts that passwordFailure
 * picks for refused passwords. A helper resets the mocks, creates the component and hands it its
 * inputs, so that no test sees the calls of another. Both flows are taken through a refusal first
 * and a success afterwards, which shows that a failed attempt leaves the component ready for the
 * next one.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup } from '@angular/forms';
import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { CustomForgotPasswordComponent } from './custom-forgot-password-component';
import { passwordFailure } from './password-failure';

describe('CustomForgotPasswordComponent', () => {
  const actions = { forgotPassword: vi.fn(), updatePassword: vi.fn(), confirmForgotPassword: vi.fn() };

  function open(inputs: Partial<CustomForgotPasswordComponent>) {
    // After the reset the mocks return undefined, which counts as success when awaited. A test has
    // to queue its rejections after calling open(), or they are wiped here.
    vi.resetAllMocks();
    settingsStore.loggerLevels = [];
    TestBed.configureTestingModule({
      providers: [
        provideRouter([]),
        provideTranslateService(),
        { provide: AppStateActions, useValue: actions },
        { provide: AppStateSelectors, useValue: { authentication: of(null) } },
      ],
    });
    const fixture = TestBed.createComponent(CustomForgotPasswordComponent);
    // The inputs must be in place before the first detectChanges, which runs ngOnInit.
    Object.assign(fixture.componentInstance, inputs);
    fixture.detectChanges();
    return { fixture, dialog: fixture.componentInstance };
  }

  afterEach(() => vi.useRealTimers());

  it('sends one link, locks the address meanwhile, and closes once it is sent', async () => {
    vi.useFakeTimers();
    const { dialog } = open({ currentMode: 'forgot' });
    const close = vi.spyOn(dialog, 'dismissModal');
    // The address is still empty, so the form is invalid and nothing is sent or locked.
    dialog.submit();
    expect(dialog.isEmailFieldDisabled).toBe(false);
    dialog.forgotPasswordForm.setValue({ emailaddress: 'dana@example.com' });
    actions.forgotPassword.mockRejectedValueOnce({ message: 'Unknown address.' });
    dialog.submit();
    // Long enough for a delayed close to show itself, which a refusal must not start.
    await vi.advanceTimersByTimeAsync(6000);
    expect(dialog).toMatchObject({ forgotPasswordError: 'Unknown address.', isEmailFieldDisabled: false });
    expect(close).not.toHaveBeenCalled();

    dialog.submit();
    // Comes while the first request is still under way and must be dropped: the two recorded calls
    // are the refused one and a single retry.
    dialog.submit();
    expect(actions.forgotPassword.mock.calls).toEqual([['dana@example.com'], ['dana@example.com']]);
    expect(dialog.isEmailFieldDisabled).toBe(true);
    await vi.advanceTimersByTimeAsync(2000);
    expect(dialog.forgotPasswordSuccess).toBe(true);
    // Closed by hand while the delayed close may still be pending. The five seconds that follow
    // prove that it doesn't close a second time.
    dialog.dismissModal();
    await vi.advanceTimersByTimeAsync(5000);
    expect(close).toHaveBeenCalledOnce();
  });

  it.each([
    ['changes the password of a guest who knows it', null, 'updatePassword', { currentpassword: 'Old-Pass1' }],
    ['sets a new one with the code of a link', 'code', 'confirmForgotPassword', { verificationToken: 'code' }],
  ] as const)('%s', async (_case, verificationToken, operation, sent) => {
    const resetPasswordForm = new FormGroup({
      currentpassword: new FormControl('Old-Pass1'),
      newpassword: new FormControl('New-Pass1'),
    });
    const { dialog } = open({ currentMode: 'reset', resetPasswordForm, verificationToken });
    // The first attempt is refused with a body that refusedPassword turns into the key for a
    // reused password. The second finds no queued rejection and succeeds.
    actions[operation].mockRejectedValueOnce(
      new HttpErrorResponse({ status: 400, error: { errors: { user: { password: ['cannot be same'] } } } }),
    );
    dialog.resetCurrentPassword();
    await dialog.resetPasswordBusy;
    expect(dialog.resetPasswordError).toBe('Error.password.cannot_use_same_password');
    // A refusal keeps what the guest typed; success empties it. These controls are nullable, so a
    // reset leaves null and not an empty string.
    expect(resetPasswordForm.value.newpassword).toBe('New-Pass1');
    dialog.resetCurrentPassword();
    await dialog.resetPasswordBusy;
    expect(actions[operation].mock.calls[1][0]).toMatchObject(sent);
    expect(dialog.resetPasswordSuccess).toBe(true);
    expect(resetPasswordForm.value.newpassword).toBeNull();
  });
});

// The second row is recognised by the word "email" in its message. In the fourth the message is
// ignored, because it lacks that word and no complaint about the password comes with it.
it.each([
  [{ errors: { current_password: ['wrong'] } }, 'Error.password.current_password_invalid'],
  [{ message: 'Invalid email or password.' }, 'Error.password.current_password_invalid'],
  [{ errors: { password: ['Too short', 'No digit'] } }, 'Too short. No digit'],
  [{ message: 'Gateway timeout', errors: { user: {} } }, 'Error.password.reset'],
  [null, 'Error.password.reset'],
])('explains %j', (body, text) => expect(passwordFailure(body)).toBe(text));
