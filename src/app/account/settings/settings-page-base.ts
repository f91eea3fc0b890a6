/*
 * Holds one guest's forms, saved lists and the outcome of each action, and leaves the template and
 * brand rules to subclasses. Data comes in through the subscriptions begun in `ngOnInit`; a new
 * user goes to `followGuest`, which clears another session's fields and asks for the guest's data.
 * Changes go out through the state actions, with their promises kept in the busy fields and their
 * results in the success and error fields. Profile saves note `session` before waiting and stop
 * when it has changed. Overrides of `followGuest`, `forgetGuest` and the Ionic hooks must call the
 * base.
 */
import { Directive, type OnDestroy, type OnInit, ViewChild, inject } from '@angular/core';
import { FormControl, FormGroup, FormRecord, Validators } from '@angular/forms';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { Subscription } from 'rxjs';
import { QuorvaSSOProvider } from '../../core/contracts/tokens';
import { DashboardService } from '../../core/flows/dashboard/dashboard-service';
import { NativeShellService } from '../../core/flows/native-shell-service';
import { NoticeService } from '../../core/flows/notice-service';
import { OrderService } from '../../core/flows/orders/order-service';
import type { Address } from '../../core/models/places/address';
import type { BillingAccount } from '../../core/models/payment/billing-account';
import { ContactDetails } from '../../core/models/guests/contact-details';
import { ContactOptions } from '../../core/models/guests/contact-options';
import { ContactOptionsUpdate } from '../../core/models/guests/contact-options-update';
import { SsoProviderType } from '../../core/models/enumerations';
import { PasswordChange } from '../../core/models/guests/password-change';
import type { Restaurant } from '../../core/models/stores/restaurant';
import type { User } from '../../core/models/guests/user';
import { UserProfile } from '../../core/models/guests/user-profile';
import { PhoneFormatterService } from '../../core/services/phone-formatter-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import type { StateAction } from '../../core/state/actions/state-action';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { SessionIdentity } from '../../core/state/session-identity';
import { FormService } from '../../core/util/forms/form-service';
import { matchFieldValidator } from '../../core/util/forms/form-validators';
import { inTime } from '../../core/util/in-time';
import { LoggerService } from '../../core/util/logger-service';
import { UtilService } from '../../core/util/util-service';
import { passwordFailure } from '../passwords/password-failure';
import { newPasswordRules } from '../passwords/password-rules';
import { type SettingsValues, optIns, profileUpdate, salesForceProfile } from './profile-update';
import { SettingsService } from './settings-service';

/** Milliseconds for which a save waits to hear what the guest allows by now. */
const PATIENCE = 8000;

/**
 * Null until the first action of its kind. Afterwards the last promise stays, settled or not, so
 * it is something to wait for and not a flag.
 */
type Busy = Promise<void> | null;

/** A brand chooses its own fields. */
export type SettingsForm = FormRecord<FormControl>;

/**
 * A guest's profile, password, wishes about mail, and what they have saved. The page stays alive behind other pages and may meet
 * another guest when it comes back: whatever it holds of the former one goes with them.
 */
@Directive()
export abstract class SettingsPageBase implements OnInit, OnDestroy {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly dashboardService = inject(DashboardService);
  protected readonly noticeService = inject(NoticeService);
  protected readonly settingsService = inject(SettingsService);
  protected readonly orderService = inject(OrderService);
  protected readonly nativeShellService = inject(NativeShellService);
  protected readonly phoneFormatterService = inject(PhoneFormatterService);
  protected readonly utilService = inject(UtilService);
  protected readonly formService = inject(FormService);
  protected readonly translateService = inject(TranslateService);
  protected readonly router = inject(Router);
  protected readonly loggerService = inject(LoggerService).for('SettingsPageBase');
  private readonly quorvaSSOProvider = inject(QuorvaSSOProvider);
  private readonly sessionIdentity = inject(SessionIdentity);
  readonly environment = settingsStore;

  @ViewChild('refresher') protected readonly refresher?: { complete(): unknown };

  authentication: User | null = null;
  addresses: Address[] = [];
  billingAccounts: BillingAccount[] = [];
  favoriteLocations: Restaurant[] = [];
  contactOptions = new ContactOptions();
  contactDetails: ContactDetails | null = null;
  userPhone: string | null = null;
  userZip: string | null = null;
  userBday: string | null = null;

  settingsForm: SettingsForm | null = null;
  passwordForm: FormGroup | null = null;
  contactOptionsForm: FormGroup | null = null;
  mfaSettingsForm: FormGroup | null = null;
  settingsEditMode = false;

  /**
   * Shared by whole-profile saves and by choices that are sent alone; `saveOptIns` reads it to
   * find the save that it has to wait for.
   */
  settingsBusy: Busy = null;
  passwordBusy: Busy = null;
  contactOptionsBusy: Busy = null;
  walletBusy: Busy = null;
  addressBusy: Busy = null;
  favAddressBusy: Busy = null;

  /**
   * Null shows nothing. A new attempt sets it back together with its error, so that an old outcome
   * isn't taken for the new one.
   */
  settingsSuccess: true | null = null;
  passwordSuccess: true | null = null;
  contactOptionsSuccess: true | null = null;
  billingAccountsSuccess: true | null = null;
  addressesSuccess: true | null = null;
  favAddressSuccess: true | null = null;

  settingsError: string | null = null;
  passwordError: { message: string } | null = null;
  contactOptionsError: unknown = null;
  billingAccountsError: unknown = null;
  addressesError: unknown = null;
  favAddressError: unknown = null;

  protected readonly subscriptions = new Subscription();
  /** Hidden pages hear of a sign-out, too, and must not lead the guest anywhere. */
  protected isShown = true;
  /**
   * The session whose data the page holds. Methods copy it before they wait and compare
   * afterwards.
   */
  protected session?: number;
  /**
   * The refresh that began when the page was entered; saves wait for it before they read the
   * stored choices. It starts out resolved, so a save that comes before any refresh isn't held up.
   */
  private opening: Promise<unknown> = Promise.resolve();

  ngOnInit(): void {
    this.setSubscriptions();
  }

  ionViewWillEnter(): void {
    this.isShown = true;
    // The link in a mail, or another device, may have changed the profile since the site was loaded.
    this.opening = this.appStateActions.refreshQuorvaUser().catch(() => undefined);
  }

  ionViewWillLeave(): void {
    // The subscriptions stay, so a hidden page keeps following the guest; it only stops
    // navigating.
    this.isShown = false;
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  /**
   * The guest comes first and the contact options last, because the choices form is built only
   * when `authentication` is set. What the state already holds can thus be used during this call.
   */
  setSubscriptions(): void {
    const { authentication, favoriteLocations, contactDetails, addresses, billingAccounts } = this.appStateSelectors;
    this.subscriptions.add(authentication.subscribe((user) => this.followGuest(user ?? null)));
    this.subscriptions.add(favoriteLocations.subscribe((stores) => (this.favoriteLocations = stores ?? [])));
    this.subscriptions.add(contactDetails.subscribe((details) => this.followContactDetails(details ?? null)));
    this.subscriptions.add(
      addresses.subscribe((saved) => (this.addresses = this.settingsService.filterDuplicateAddresses(saved))),
    );
    this.subscriptions.add(billingAccounts.subscribe((accounts) => (this.billingAccounts = accounts ?? [])));
    this.getContactOptions();
  }

  getContactOptions(): void {
    this.subscriptions.add(
      this.appStateSelectors.contactOptions.subscribe((options) => {
        this.contactOptions = options ?? new ContactOptions();
        // An existing form is patched and not replaced, so the page stays bound to the same
        // controls.
        if (this.contactOptionsForm) this.updateContactOptionsForm(this.contactOptionsForm);
        else void this.addContactOptionsForm();
      }),
    );
  }

  // --- Forms ---

  createSettingsForm(): SettingsForm {
    // Names and mail address are read under either of two spellings. Only null and undefined move
    // on to the second; an empty string is kept.
    const user = this.authentication;
    // The number from the contact details comes before the one in the user.
    const phone = this.phoneFormatterService.format(this.userPhone ?? user?.phone);
    return new FormRecord<FormControl>({
      firstname: new FormControl(user?.firstname ?? user?.firstName, [Validators.required, Validators.maxLength(30)]),
      lastname: new FormControl(user?.lastname ?? user?.lastName, [Validators.required, Validators.maxLength(30)]),
      emailaddress: new FormControl(user?.emailaddress ?? user?.email, [
        Validators.required,
        Validators.email,
        Validators.maxLength(60),
      ]),
      contactdetails: new FormControl(phone, [Validators.required, Validators.minLength(14), Validators.maxLength(14)]),
      optin: new FormControl(),
    });
  }

  createPasswordForm(): FormGroup {
    return new FormGroup({
      currentpassword: new FormControl('', Validators.required),
      newpassword: new FormControl('', newPasswordRules),
      newpasswordconfirm: new FormControl('', [Validators.required, matchFieldValidator('newpassword')]),
    });
  }

  createContactOptionsForm(): Promise<FormGroup> {
    return this.settingsService.createContactOptionsForm(this.authentication, this.contactOptions);
  }

  createMFAForm(): void {
    this.mfaSettingsForm = new FormGroup({
      mfaDeliveryPreference: new FormControl(this.authentication?.mfaDeliveryPreference),
      mfaOptIn: new FormControl(this.authentication?.mfaOptIn),
    });
  }

  toggleSettingsEditMode(): void {
    this.settingsEditMode = !this.settingsEditMode;
  }

  onPhoneChange(typed: string | null): void {
    const phone = this.phoneFormatterService.format(typed) ?? '';
    // Typing "6145550177" patches in "(614) 555 0177". A value that is already formatted is left
    // alone, so an event caused by the patch itself goes no further.
    if (phone !== typed) this.settingsForm?.patchValue({ contactdetails: phone });
  }

  reformatBday(event: Event): void {
    if (this.settingsForm) this.dashboardService.reformatBday(event, this.settingsForm);
  }

  formatExpiration(expiry: string): string {
    return this.dashboardService.formatExpiration(expiry);
  }

  // --- The profile ---

  submit(event?: Event | null, contactOptionsOnly = false): void {
    event?.preventDefault();
    // Nothing is sent from an invalid form, and the messages of the last attempt stay, as they are
    // cleared only below.
    if (!this.settingsForm?.valid) return;
    this.settingsError = this.settingsSuccess = null;
    // Without APIv5, a mere change of choices must not send the names that the guest may be typing
    // at the moment; `getUpdateContactOptionsUser` takes them from the state.
    const isClassicChoice = contactOptionsOnly && !settingsStore.supportsAPIv5;
    const profile = isClassicChoice ? this.getUpdateContactOptionsUser() : this.getUpdateUser();
    // Travels inside the profile, so it needs no request of its own.
    if (settingsStore.salesForceProfile) profile.quorva = salesForceProfile(this.values());
    this.settingsBusy = this.saveProfile(profile, contactOptionsOnly);
  }

  mfaOptionsUpdate(): void {
    this.submit();
  }

  getUpdateUser(): UserProfile {
    // The user is passed along for the mail address, which is taken from there when the form has
    // none.
    return profileUpdate(this.values(), this.appStateSelectors.snapshot.authentication);
  }

  /** For the older accounts, which keep the guest's choices apart from the profile. */
  getUpdateContactOptionsUser(): UserProfile {
    const { authentication, sessionmUser } = this.appStateSelectors.snapshot;
    // With this provider the mail address is read from its own user record and not from the
    // signed-in user.
    const isSessionM = settingsStore.ssoProvider === SsoProviderType.SESSIONM;
    return new UserProfile({
      firstname: authentication?.firstname,
      lastname: authentication?.lastname,
      emailaddress: isSessionM ? sessionmUser?.email : authentication?.emailaddress,
      opted_in: this.settingsForm?.value['optin'],
      contactnumber: this.phoneFormatterService.format(this.userPhone) ?? null,
    });
  }

  handleUpdateUserSuccess(): void {
    // for brands that lead on from here
  }

  /**
   * Subclasses extend this: they call it first and may then replace the text it has set.
   */
  handleUpdateUserError(failure: unknown): void {
    this.settingsError = this.utilService.extractErrorMessage(failure);
  }

  /** Sends the profile and resolves with what the last step has stored. */
  protected async sendProfile(profile: UserProfile): Promise<StateAction<{ contactdetails?: string }> | undefined> {
    // The phone waits for the profile, so a refused profile sends no phone. With APIv5 the answer
    // to the profile is enough and no second request is made.
    const saved = await this.appStateActions.updateUser(profile);
    return settingsStore.supportsAPIv5 ? saved : this.sendPhone(profile);
  }

  protected sendPhone({ contactnumber }: UserProfile): Promise<StateAction<ContactDetails> | undefined> {
    // `profileUpdate` has reduced the number to its digits, or to null when the field was empty.
    return this.appStateActions.updateContactDetails(new ContactDetails({ contactdetails: contactnumber }));
  }

  // --- Choices and password ---

  submitContactOptions(event: Event): void {
    event.preventDefault();
    const form = this.contactOptionsForm;
    if (!form?.valid) {
      if (form) this.formService.dirtyForm(form);
      return;
    }
    this.contactOptionsError = this.contactOptionsSuccess = null;
    // There are three ways to save. APIv5 sends the two wishes as a small profile, tracked in
    // `settingsBusy`. With `salesForceProfile` they go through `submit`, which also needs a valid
    // settings form. Otherwise they have a request of their own, tracked in `contactOptionsBusy`.
    if (settingsStore.supportsAPIv5) {
      // `optIns` turns an absent choice into false; `saveOptIns` then puts the stored value in
      // place of any choice that the guest hasn't touched.
      this.settingsBusy = this.saveOptIns(new UserProfile(optIns(form.value)));
      return;
    }
    if (settingsStore.salesForceProfile) return this.submit(null, true);
    this.contactOptionsBusy = this.saveContactOptions(new ContactOptionsUpdate(form.value));
  }

  handleContactOptionsErr(failure: unknown): void {
    this.contactOptionsError = failure;
  }

  submitPassword(event: Event): void {
    event.preventDefault();
    const form = this.passwordForm;
    if (!form?.valid) {
      if (form) this.formService.dirtyForm(form);
      return;
    }
    this.passwordError = this.passwordSuccess = null;
    // The form itself is handed over, because `followGuest` may put a new one into `passwordForm`
    // while the request runs.
    this.passwordBusy = this.savePassword(form);
  }

  handleUpdatePasswordErr(failure: unknown): void {
    // `typeof null` is "object" as well, but spreading null adds nothing, so the result still has
    // its message.
    const record = typeof failure === 'object' ? failure : {};
    // The message comes last, so that it replaces one that the failure brings along.
    this.passwordError = { ...record, message: this.text(passwordFailure(failure)) };
  }

  // --- What the guest has saved ---

  deleteFavoriteLocation(store: Restaurant): void {
    // The request starts while the arguments are worked out; `remove` only follows how it ends.
    this.favAddressBusy = this.remove('favAddress', this.appStateActions.deleteFavoriteLocation(store));
  }

  deleteBillingAccount(account: BillingAccount): void {
    this.walletBusy = this.remove('billingAccounts', this.appStateActions.deleteUserBillingAccount(account));
  }

  updateDefaultBillingAccount(account: BillingAccount): void {
    // What is already the default needs no request.
    if (account.isdefault) return;
    // Both outcomes resolve, so waiting for `walletBusy` doesn't throw; a failure is only logged.
    this.walletBusy = this.appStateActions.updateDefaultUserBillingAccount(account).then(
      () => undefined,
      (failure: unknown) => this.loggerService.error('default payment not changed', failure),
    );
  }

  /** `quiet` shows neither that it runs nor how it ended. */
  deleteUserDeliveryAddress(address: Address, quiet = false): void {
    // The request goes out in either mode; `quiet` decides only what the page tells about it.
    const removal = this.appStateActions.deleteUserDeliveryAddress(address);
    if (!quiet) {
      this.addressBusy = this.remove('addresses', removal);
      return;
    }
    this.addressesSuccess = this.addressesError = null;
    // Nobody waits for this promise, so without the handler a failure would be an unhandled
    // rejection.
    removal.catch((failure: unknown) => this.loggerService.error('address not removed', failure));
  }

  async onDeleteUserDeliveryAddress(address: Address): Promise<void> {
    if (await this.confirmRemoval('Remove_Address')) this.deleteUserDeliveryAddress(address);
  }

  async onDeleteBillingAccount(account: BillingAccount): Promise<void> {
    if (await this.confirmRemoval('Remove_Payment_Method')) this.deleteBillingAccount(account);
  }

  // --- The page ---

  handleOnLogout(): void {
    void this.dashboardService.handleOnLogout();
  }

  async doRefresh(): Promise<void> {
    await this.orderService.doRefresh();
    // The pull-down indicator stays until the refresh has ended. A brand's template may have no
    // `#refresher`, hence the optional call.
    this.refresher?.complete();
  }

  openBrowser(address: string): void {
    void this.nativeShellService.launchBrowser(address);
  }

  openEmail(address = settingsStore.URLs?.guestRelations): void {
    // Without an address from the caller or the settings, nothing opens.
    if (address) void this.settingsService.openEmail(address);
  }

  routeUserOnLogout(): void {
    void this.router.navigateByUrl('/');
  }

  protected text(key: string): string {
    return this.translateService.instant(key);
  }

  /** For what the guest has confirmed, and would else take for done. */
  protected tellFailure(failure: unknown): void {
    // The reason is passed on to the notice, as a removal has no form beside which it could stand.
    const reason = this.utilService.extractErrorMessage(failure);
    this.noticeService.somethingWrong(reason);
  }

  /** The guest has signed out, or another one is at the device. */
  protected forgetGuest(): void {
    // Null tells the subscriptions to build a form anew: `addContactOptionsForm` assigns only
    // where none exists. The saved lists aren't cleared here, since they follow the state through
    // their own subscriptions.
    this.settingsForm = this.passwordForm = this.contactOptionsForm = this.mfaSettingsForm = null;
    this.userPhone = this.userZip = this.userBday = null;
    // The next guest must not find the form open for editing.
    this.settingsEditMode = false;
    this.settingsError = this.settingsSuccess = this.contactOptionsError = this.contactOptionsSuccess = null;
    this.passwordError = this.passwordSuccess = this.billingAccountsError = this.billingAccountsSuccess = null;
    this.addressesError = this.addressesSuccess = this.favAddressError = this.favAddressSuccess = null;
  }

  protected followGuest(user: User | null): void {
    const session = this.sessionIdentity.current;
    // Checked before the new session is stored. A renewed user of the same session keeps the forms
    // and messages; a missing user clears them even if the session is the same.
    if (!user || session !== this.session) this.forgetGuest();
    this.session = session;
    this.authentication = user;
    if (!user) {
      // A hidden page stays where it is, or it would pull the guest away from the page in front.
      if (this.isShown) this.routeUserOnLogout();
      return;
    }
    const { appStateActions: actions } = this;
    // All five reads start at once. Their results aren't used here but reach the page through the
    // subscriptions, in whatever order they come.
    const reads = [
      actions.getUserFavoriteLocations(),
      actions.getUserAddresses(),
      actions.getUserBillingAccounts(),
      actions.getContactOptions(),
      actions.getContactDetails(),
    ];
    for (const read of reads) {
      // Each read has its own handler, so one that fails neither stops the others nor ends as an
      // unhandled rejection.
      (read as Promise<unknown>).catch(() => {
        // the page shows what the state holds
      });
    }
    this.passwordForm = this.createPasswordForm();
    if (settingsStore.supportsQuorvaMFA) this.createMFAForm();
  }

  /** They come again whenever the session is renewed, which must not wipe what the guest is typing. */
  private followContactDetails(details: ContactDetails | null): void {
    this.contactDetails = details;
    // Absent details leave the known phone and the form as they are.
    if (!details) return;
    // Has to precede the new form, which takes its number from here.
    this.userPhone = details.contactdetails ?? null;
    if (!this.settingsForm?.dirty) this.settingsForm = this.createSettingsForm();
  }

  private async addContactOptionsForm(): Promise<void> {
    const { session } = this;
    // Without a guest no form is made; it is built at a later emission of the contact options.
    if (!this.authentication) return;
    const form = await this.createContactOptionsForm();
    // Two emissions may both start building before the first form is ready. The first one stays,
    // since the guest may have touched it already, and a form made for another session is dropped.
    if (session === this.session) this.contactOptionsForm ??= form;
  }

  private updateContactOptionsForm(form: FormGroup): void {
    const { optin, emailreceipts, sms_opt_in } = this.contactOptions;
    const { emailOptIn, smsOptIn } = this.authentication ?? {};
    // With APIv5 the wishes about receipts and texts come from the user, otherwise from the
    // contact options; `optin` comes from the latter in both cases. `patchValue` skips names that
    // the form doesn't have.
    form.patchValue(
      settingsStore.supportsAPIv5
        ? { optin, emailreceipts: emailOptIn, sms_opt_in: smsOptIn }
        : { optin, emailreceipts, sms_opt_in },
    );
  }

  private values(): SettingsValues {
    // `submit` has checked that the settings form exists. The other two may still be missing,
    // which `profileUpdate` takes as nothing said.
    return {
      profile: this.settingsForm!.value,
      contactOptions: this.contactOptionsForm?.value,
      mfa: this.mfaSettingsForm?.value,
    };
  }

  private async saveProfile(profile: UserProfile, contactOptionsOnly: boolean): Promise<void> {
    const { session } = this;
    // Angular builds a new value object whenever a control changes, so comparing the reference
    // later tells whether the guest went on typing during the save.
    const typed: unknown = this.settingsForm?.value;
    try {
      await this.addPresentChoices(profile);
      // The wait may have lasted seconds, and the profile of a former guest must not be sent in
      // the session of the next.
      if (session !== this.session) return;
      const saved = await this.sendProfile(profile);
      if (session !== this.session) return; // the forms are another guest's by now
      // Only choices were changed here, so success is shown beside them and the settings form
      // stays untouched.
      if (settingsStore.salesForceProfile && contactOptionsOnly) {
        this.contactOptionsSuccess = true;
        return;
      }
      this.settingsSuccess = true;
      // Anything typed since the start is not stored yet, so the form is then left as it is, still
      // dirty.
      if (this.settingsForm?.value === typed) {
        this.settingsForm = this.createSettingsForm(); // what the guest has typed is stored now
        // Prefers the number that the last step reports as stored. It is patched in because
        // `userPhone`, which the new form reads, may still hold the former one; the patch leaves
        // the form pristine.
        const phone = saved?.payload?.contactdetails ?? profile.contactnumber;
        this.settingsForm.patchValue({ contactdetails: this.phoneFormatterService.format(phone) });
      }
      this.handleUpdateUserSuccess();
    } catch (failure) {
      this.handleUpdateUserError(failure);
    }
  }

  /** By themselves: consent can be withdrawn whatever else the profile lacks. */
  private async saveOptIns(choices: UserProfile): Promise<void> {
    // An async function runs at once up to its first `await`. This therefore reads the former save
    // before `submitContactOptions` puts the new promise in its place; read any later, it would
    // wait for itself.
    const { session, settingsBusy: former } = this;
    this.settingsError = this.settingsSuccess = null;
    try {
      // A former save that fails or hangs must not block this one, so both cases end as null.
      const formerEnds = inTime(Promise.resolve(former), PATIENCE, null).catch(() => null);
      // The two waits run side by side, each with the same limit of 8 seconds, so they do not add
      // up to 16. `addPresentChoices` has to be called before the wait, while the dirty marks
      // still tell what this press has changed.
      await Promise.all([this.addPresentChoices(choices), formerEnds]); // the last press has the last word
      if (session !== this.session) return;
      // An update that resolves with nothing is not shown as saved.
      if (await this.appStateActions.updateUser(choices)) this.settingsSuccess = true;
    } catch (failure) {
      this.handleUpdateUserError(failure);
    }
    this.contactOptionsForm?.markAsPristine(); // shows what is saved by now
  }

  /** Choices that the guest hasn't touched here are sent as they stand there; when nobody can tell, they are left out. */
  private async addPresentChoices(profile: UserProfile): Promise<void> {
    if (!settingsStore.supportsAPIv5) return;
    // Told before the answer: another save may end meanwhile, and what it has sent counts as untouched then.
    const [keepsMail, keepsPush] = ['marketing_email_subscription', 'marketing_pn_subscription'].map(
      (name) => this.contactOptionsForm?.get(name)?.dirty,
    );
    // The read follows the refresh from the page's opening, and one time limit covers both
    // together.
    const read = this.opening.then(() => this.quorvaSSOProvider.getUser(this.authentication, true));
    // Failure and timeout both give null, which makes the untouched choices below undefined.
    const saved: Partial<User> | null = await inTime(read, PATIENCE, null).catch(() => null);
    // If the guest has touched only the mail choice, that one goes out as chosen, while the push
    // choice gets the stored value whatever the form shows.
    if (!keepsMail) profile.marketing_email_subscription = saved?.emailOptIn;
    if (!keepsPush) profile.marketing_pn_subscription = saved?.pushOptIn;
  }

  private async saveContactOptions(options: ContactOptionsUpdate): Promise<void> {
    try {
      await this.appStateActions.updateContactOptions(options);
      this.contactOptionsSuccess = true;
    } catch (failure) {
      this.loggerService.error('contact options not saved', failure);
      // Goes through the overridable method, so that a brand can show the failure its own way.
      this.handleContactOptionsErr(failure);
    }
  }

  private async savePassword(form: FormGroup): Promise<void> {
    try {
      await this.appStateActions.updatePassword(new PasswordChange(form.value));
      // Empties the fields only after the password was accepted; after a refusal they stay for
      // another try.
      form.reset();
      this.passwordSuccess = true;
    } catch (failure) {
      this.handleUpdatePasswordErr(failure);
    }
  }

  private async remove(what: 'addresses' | 'billingAccounts' | 'favAddress', removal: Promise<unknown>): Promise<void> {
    // The names are put together from `what`: "addresses" sets `addressesSuccess` and
    // `addressesError`. A new kind needs two fields that follow this pattern.
    this[`${what}Success`] = this[`${what}Error`] = null;
    try {
      await removal;
      this[`${what}Success`] = true;
    } catch (failure) {
      this.loggerService.error(`${what}: not removed`, failure);
      this[`${what}Error`] = failure;
      // The failure ends here, so the busy promise resolves either way and callers look at the
      // success field instead.
      this.tellFailure(failure);
    }
  }

  private confirmRemoval(what: 'Remove_Address' | 'Remove_Payment_Method'): Promise<boolean> {
    return this.appStateActions.ask({
      title: this.text(`Common.Labels.${what}`),
      description: this.text(`Common.Labels.${what}_Description`),
      button: this.text('Common.Labels.Remove'),
      closeButton: this.text('Common.Labels.Cancel'),
    });
  }
}
