import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { settingsStore } from '../../core/settings/settings-store';
import { SiwaButtonComponent } from './siwa-button-component';

it("shows the button once Apple's library is ready, and passes on the answer or the failure", async () => {
  Object.assign(settingsStore, {
    isMobileApp: false,
    siwaWebClientId: 'test.web',
    siwaRedirectURI: 'https://example.test/apple/signin',
    loggerLevels: [],
  });
  const answer = { authorization: { code: 'code', id_token: 'id', state: '' } };
  const auth = {
    init: vi.fn(),
    signIn: vi.fn().mockResolvedValueOnce(answer).mockRejectedValueOnce({ error: 'popup_closed_by_user' }),
  };
  vi.stubGlobal('AppleID', { auth });
  TestBed.configureTestingModule({ providers: [provideTranslateService({ lang: 'en' })] });

  const fixture = TestBed.createComponent(SiwaButtonComponent);
  const said: unknown[] = [];
  fixture.componentInstance.appleUser.subscribe((user) => said.push(user));
  fixture.componentInstance.siwaError.subscribe((failure) => said.push(failure));
  fixture.detectChanges();
  const button: HTMLButtonElement = fixture.nativeElement.querySelector('button');
  expect(button.classList).toContain('d-none');
  await vi.waitFor(() => expect(fixture.componentInstance.siwaSupported).toBe(true));
  fixture.changeDetectorRef.markForCheck();
  fixture.detectChanges();
  expect(button.classList).not.toContain('d-none');
  expect(auth.init.mock.calls[0][0].state).toBe(
    '{"platform":"web","redirect_uri":"https://example.test/apple/signin"}',
  );

  button.click();
  await vi.waitFor(() => expect(said).toHaveLength(1));
  button.click();
  await vi.waitFor(() => expect(said).toEqual([answer, { error: 'popup_closed_by_user' }]));
  vi.unstubAllGlobals();
});
