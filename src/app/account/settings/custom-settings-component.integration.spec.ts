/*
 * Runs the settings page against a sandbox backend and checks what it sends, what it shows
 * afterwards, and what is left once the guest signs out. The sandbox is started once and reset
 * before each test, and `beforeEach` fills the shared `actions`, `page` and `asked` that the
 * helpers and tests use. Navigation and the alert modal are replaced by spies, so that a test can
 * see where the page leads and what it tells.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { facadeProviders } from '../../../testing/facade-providers';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { Login } from '../../core/models/guests/login';
import { User } from '../../core/models/guests/user';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { provideInterfaceKit } from '../../shell/start/interface-kit';
import { CustomSettingsComponent } from './custom-settings-component';

const PROFILE = '/api/profiles';
const DANA = 'dana.rivers@example.com';

let sandbox: RunningSandbox;
let actions: AppStateActions;
let page: CustomSettingsComponent;
let asked: (string | null | undefined)[];

/**
 * Reads the state anew at each call, so a renewed user is seen. It needs a signed-in guest.
 */
const guest = () => TestBed.inject(AppStateSelectors).snapshot.authentication!;
const signIn = (login: string) => actions.authenticate(new Login({ login, password: 'Sandbox-Pass1' }));
const led = () => vi.mocked(TestBed.inject(Router).navigateByUrl).mock.calls.map(([to]) => to);
const sent = async () => (await sandbox.requests('PUT', PROFILE)).map(({ body }) => body);
/**
 * `patchValue` leaves a control pristine. Only the dirty mark makes the page send the choice as
 * the guest's own instead of taking the stored one.
 */
const choose = (choices: object) => {
  page.contactOptionsForm!.patchValue(choices);
  for (const name of Object.keys(choices)) page.contactOptionsForm!.get(name)!.markAsDirty();
  page.submitContactOptions(new Event('change'));
};

beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

beforeEach(async () => {
  await sandbox.reset();
  TestBed.configureTestingModule({
    providers: [
      facadeProviders,
      provideInterfaceKit(),
      provideTranslateService(),
      { provide: ActivatedRoute, useValue: { queryParams: of({}), snapshot: { data: {} } } },
    ],
  });
  vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  actions = TestBed.inject(AppStateActions);
  asked = [];
  vi.spyOn(actions, 'openAlertModal').mockImplementation(({ title }) => void asked.push(title));
  await signIn(DANA);
  const fixture = TestBed.createComponent(CustomSettingsComponent);
  fixture.autoDetectChanges();
  page = fixture.componentInstance;
  // Favourite, choices form and addresses arrive by separate reads in no fixed order, so a test
  // starts only when all three are there.
  await vi.waitFor(() => expect(page.punchhFavLocation && page.contactOptionsForm && page.addresses[0]).toBeTruthy());
});

it('saves the profile as the guest has typed it', async () => {
  const form = page.settingsForm!;
  form.patchValue({ lastname: 'Brooks' });
  form.markAsDirty();
  // Ten bare digits become 14 characters, the exact length that the form demands.
  page.onPhoneChange('6145550177');
  expect(form.value.contactdetails).toBe('(614) 555 0177');
  // A new object with the same content is enough to make the page follow the guest again; the
  // dirty form must survive that as the same object.
  actions.dispatch('AUTHENTICATE', new User({ ...guest() })); // renewed
  await vi.waitFor(() => expect(page.authentication).toBe(guest()));
  expect(page.settingsForm).toBe(form);

  // The guest has not touched this choice on the page, so the save has to send the stored `false`
  // and not what the form still shows.
  await sandbox.patch('user', DANA, { emailOptIn: false }); // by the link in a mail
  page.submit();
  await page.settingsBusy;
  // One save makes two requests: the whole profile first, then the phone alone.
  const [profile, phone] = await sent();
  expect(profile).toMatchObject({ lastName: 'Brooks', phone: '6145550177', birthday: '1990-05-17', emailOptIn: false });
  expect(phone).toEqual({ phone: '6145550177' });
  expect(page).toMatchObject({ settingsSuccess: true, userPhone: '6145550177' });
  expect(page.settingsForm!.pristine).toBe(true);
  expect(guest().lastname).toBe('Brooks');
});

it('never lets a guest take for done what has failed', async () => {
  await sandbox.fault({ path: PROFILE, method: 'PUT', body: { errors: { base: ['Not today.'] } } });
  choose({ marketing_email_subscription: false });
  await page.settingsBusy;
  expect(page.settingsError).toBe('Not today. ');
  // The refused choice goes back to what the profile holds.
  expect(page.contactOptionsForm!.value.marketing_email_subscription).toBe(true);

  // An empty phone makes the settings form invalid, which must not keep a choice from being sent.
  page.settingsForm!.patchValue({ contactdetails: '' });
  choose({ marketing_email_subscription: false });
  await page.settingsBusy;
  expect((await sent())[1]).toEqual({ emailOptIn: false, pushOptIn: expect.any(Boolean) }); // whatever the profile lacks

  vi.spyOn(actions, 'deleteFavoriteLocation').mockRejectedValue({ message: 'Not now.' });
  page.deleteFavoriteLocation(page.punchhFavLocation!);
  await page.favAddressBusy;
  expect(asked).toEqual(['Error.something_wrong']);
});

it('keeps the last of two quick choices', async () => {
  // Slows down a profile read, so that the second choice is made while the first save is still
  // under way.
  await sandbox.fault({ path: PROFILE, method: 'GET', delay: 1000, skip: 1 });
  choose({ marketing_email_subscription: true });
  // The second choice puts its own promise into `settingsBusy`, so the first has to be kept here
  // to be awaited.
  const first = page.settingsBusy;
  choose({ marketing_email_subscription: false });
  await Promise.all([first, page.settingsBusy]);
  expect(await sent()).toMatchObject([{ emailOptIn: true }, { emailOptIn: false }]);
});

it('deletes an address saved twice, but not the same street in another city', async () => {
  // No step of the test asks for this deletion: loading the addresses sets it off.
  await vi.waitFor(async () =>
    expect(await sandbox.requests('DELETE', '/api/olo/users/userdeliveryaddresses/*')).toHaveLength(1),
  );
  expect(page.addresses.map(({ city }) => city)).toEqual(['Linden Grove', 'Union Mills', 'Linden Grove']);
});

it('keeps nothing of a guest for the next one, and leads nobody away from another page', async () => {
  page.toggleSettingsEditMode();
  // Leaving first turns `isShown` off, so the sign-out that follows must not navigate.
  page.ionViewWillLeave();
  await actions.userLoggedOut();
  expect(led()).toEqual([]);
  await signIn('new.guest@example.com');
  await vi.waitFor(() => expect(page.contactOptionsForm).toBeTruthy());
  expect(page.contactOptionsForm!.value.marketing_email_subscription).toBe(false);
  expect(page).toMatchObject({ punchhFavLocation: null, settingsEditMode: false, parPaymentCards: [] });
  expect(page.settingsForm!.value.emailaddress).toBe('new.guest@example.com');

  // On a page that is shown again, the same sign-out leads to the start page.
  page.ionViewWillEnter();
  await actions.userLoggedOut();
  expect(led()).toEqual(['/']);
  // Stops the birthday timer that entering has started, so it cannot fire after the test.
  page.ionViewWillLeave();
});
