/*
 * Lets a signed-in guest see and change their profile, favourite store, addresses and cards. The
 * base class keeps the forms and the outcome of each action; this class adds loyalty data, dialogs
 * and the handling of focus. Both are filled from `followGuest` and emptied by `forgetGuest`, and
 * overrides call the base first because they build on the fields it sets. Answers may arrive after
 * the guest has changed, so the session or user object from before a wait is compared with the
 * present one before loyalty data is kept.
 */
import { Component, ElementRef, type OnInit, inject } from '@angular/core';
import { FormControl, FormRecord, ReactiveFormsModule, type ValidatorFn, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { CustomUtilService } from '../../core/flows/custom-util-service';
import { AccountProfile } from '../../core/models/guests/account-profile';
import type { Address } from '../../core/models/places/address';
import type { AdminOption } from '../../core/models/screens/admin-option';
import type { BillingAccount } from '../../core/models/payment/billing-account';
import type { ParPaymentCard } from '../../core/models/loyalty/par-payment-card';
import { PunchhUser } from '../../core/models/providers/punchh-user';
import type { Restaurant } from '../../core/models/stores/restaurant';
import type { User } from '../../core/models/guests/user';
import type { UserProfile } from '../../core/models/guests/user-profile';
import { BrowserLauncherService } from '../../core/services/page/browser-launcher-service';
import { announce } from '../../core/services/page/announce';
import { focusPageHeading, focusText } from '../../core/services/page/page-heading';
import { SeoService } from '../../core/services/page/seo-service';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { addressText, townText } from '../../core/util/addresses/address-text';
import { PhonePipe } from '../../core/util/forms/phone-pipe';
import { validPreferredCard } from '../../loyalty/receipts/scan-page-rules';
import { ParPaymentApiService } from '../../loyalty/scan-to-pay/cards/par-payment-api-service';
import { getsNewScanPage } from '../../loyalty/scan-to-pay/scan-options';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { StoreCurrencyPipe } from '../../ui/currency/store-currency-pipe';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { dialogScript } from '../../ui/dialog/dialog-script';
import { CustomFooterComponent } from '../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../ui/footer/show-footer-directive';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { AccountFieldComponent } from '../fields/account-field-component';
import { refusalText } from '../fields/refusals';
import { birthdayFromProfile, notInFutureValidator, strictDateValidator } from '../profile/birthdays';
import { chooseFavoriteStore } from '../profile/choose-favorite-store';
import { FavoriteStoreComponent } from '../profile/favorite-store-component';
import { lockedFields, settingsFields } from './settings-fields';
import { type SettingsForm, SettingsPageBase } from './settings-page-base';

/** Guests look around before they are asked for their birthday. */
const BIRTHDAY_QUESTION_DELAY = 2000;

/** "Your Profile": everything that a signed-in guest has told or saved. */
@Component({
  selector: 'app-custom-settings',
  imports: [
    AccountFieldComponent,
    BusyDirective,
    CustomFooterComponent,
    FavoriteStoreComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    PhonePipe,
    ReactiveFormsModule,
    ShowFooterDirective,
    StoreCurrencyPipe,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-settings-component.html',
  styleUrl: './custom-settings-component.scss',
})
export class CustomSettingsComponent extends SettingsPageBase implements OnInit {
  private readonly customUtilService = inject(CustomUtilService);
  private readonly customIonicService = inject(BrowserLauncherService);
  private readonly quorvaLocationService = inject(QuorvaLocationService);
  private readonly parPaymentApiService = inject(ParPaymentApiService);
  private readonly localAppStateActions = inject(LocalAppStateActions);
  private readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  private readonly modalController = inject(ModalController);
  private readonly dialogOpener = inject(DialogOpener);
  private readonly seoService = inject(SeoService);
  private readonly route = inject(ActivatedRoute);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly addressText = addressText;
  protected readonly townText = townText;

  readonly fields = settingsFields;
  readonly lockedFields = lockedFields;
  punchhUser?: PunchhUser;
  /** The favourite that the loyalty profile names. */
  punchhFavLocation: Restaurant | null = null;
  parPaymentCards: ParPaymentCard[] = [];
  adminOptions: AdminOption[] = [];
  /**
   * Keeps a renewed session from reading the cards again. It is set back when the reading fails or
   * the guest goes.
   */
  hasCheckedNewUser = false;
  isCateringPage = false;
  private birthdayQuestion?: ReturnType<typeof setTimeout>;

  /**
   * Cards and options are subscribed to before `super.ngOnInit()` subscribes to the guest. When
   * the state already holds everything, `adminOptions` is thus filled by the time `followGuest`
   * calls `checkNewUser`.
   */
  override ngOnInit(): void {
    this.isCateringPage = this.customUtilService.isCateringPage();
    const { parPaymentCards, adminOptions } = this.localAppStateSelectors;
    this.subscriptions.add(parPaymentCards.subscribe((cards) => (this.parPaymentCards = cards ?? [])));
    this.subscriptions.add(
      adminOptions.subscribe((options) => {
        this.adminOptions = options ?? [];
        if (this.punchhUser) this.checkNewUser(this.punchhUser); // the options may come after the guest
      }),
    );
    super.ngOnInit();
    // The parameter is followed for as long as the page lives, so a link with
    // `force=complete-profile` also works when the page is already open.
    this.subscriptions.add(
      this.route.queryParams.subscribe(({ force }) => {
        if (force === 'complete-profile') void this.openCompleteProfile();
      }),
    );
  }

  /**
   * Each visit starts the birthday timer anew, and leaving stops it.
   */
  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.seoService.addSeoData(this.route);
    this.awaitBirthdayQuestion();
  }

  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    // Stops a question that is still waiting. A callback that already runs is beyond this call and
    // checks `isShown` itself.
    clearTimeout(this.birthdayQuestion);
  }

  // --- The profile ---

  override createSettingsForm(): SettingsForm {
    // The callers set `authentication` and `userPhone` beforehand. The phone is taken from
    // `userPhone` alone, so building the form earlier would show an outdated number.
    const user = this.authentication;
    const name = [Validators.required, Validators.maxLength(30), this.noWhitespaceValidator()];
    // Equal minimum and maximum demand an exact length: 14 for a phone such as "(614) 555 0177",
    // 10 for a date such as "05/17/1990". Both validators let an empty value pass, so the phone is
    // also `required`, while the birthday may stay empty.
    const [phoneLength, dateLength] = [14, 10].map((length) => [
      Validators.minLength(length),
      Validators.maxLength(length),
    ]);
    return new FormRecord<FormControl>({
      firstname: new FormControl(user?.firstname, name),
      lastname: new FormControl(user?.lastname, name),
      emailaddress: new FormControl(user?.emailaddress, [
        Validators.required,
        Validators.email,
        Validators.maxLength(60),
      ]),
      contactdetails: new FormControl(this.phoneFormatterService.format(this.userPhone), [
        Validators.required,
        ...phoneLength,
      ]),
      optin: new FormControl(),
      birthday: new FormControl(birthdayFromProfile(user?.birthday), [
        ...dateLength,
        strictDateValidator,
        notInFutureValidator,
      ]),
    });
  }

  /**
   * An empty value passes, since `Validators.required` already reports it. Three blanks satisfy
   * `required` but trim to nothing, and so fail here; a guest sees one message at a time.
   */
  noWhitespaceValidator(): ValidatorFn {
    return ({ value }) => (value && !String(value).trim() ? { whitespace: true } : null);
  }

  /**
   * Closing drops what was not saved: the form opens with what the profile holds. The button that was pressed is
   * gone afterwards, so the focus moves on with the guest.
   */
  override toggleSettingsEditMode(): void {
    // The base flips the mode first, so the lines below see the new one.
    super.toggleSettingsEditMode();
    // A new form is also pristine, which lets later news of the guest fill it again.
    if (!this.settingsEditMode) this.settingsForm = this.createSettingsForm();
    const next = this.settingsEditMode ? '#firstname' : '#edit-contact-info';
    // The element belongs to the new mode and is not drawn yet, so it is looked up only after the
    // view has been updated.
    setTimeout(() => this.host.querySelector<HTMLElement>(next)?.focus());
  }

  override handleUpdateUserError(failure: unknown): void {
    super.handleUpdateUserError(failure);
    // The first source with any text wins: the refusal, then the brand's own extraction, then the
    // message that the base has just set. An empty string counts as no text because of `||`.
    this.settingsError =
      refusalText(failure) || this.customUtilService.extractErrorMessage(failure) || this.settingsError;
    // Puts the choices back to what is stored, so that the page does not show a consent that was
    // not saved.
    this.showSavedChoices();
    // choices and favourite store are changed further down the page
    setTimeout(() => this.host.querySelector('.notice')?.scrollIntoView({ behavior: 'smooth', block: 'center' }));
  }

  /** The phone goes once more by itself: not every account service takes it with the profile. */
  protected override async sendProfile(profile: UserProfile) {
    // A refused profile rejects here, and the phone is not sent then. Otherwise the answer to the
    // phone request is returned, from which `saveProfile` takes the number it shows.
    await this.appStateActions.updateUser(profile);
    return this.sendPhone(profile);
  }

  // --- What the guest has saved ---

  override async onDeleteUserDeliveryAddress(address: Address): Promise<void> {
    const question = 'Are you sure you would like to remove this saved address?';
    // Looked up before the question opens, because the focus is still on the pressed button then
    // and tells which row is meant.
    const neighbour = neighbourRow();
    if (!(await this.agreesToRemove('Remove_Address', question))) return;
    this.deleteUserDeliveryAddress(address);
    // The deletion returns nothing but leaves its promise in `addressBusy`. That promise resolves
    // after a failure too, so `addressesSuccess` has to tell how it ended.
    await this.addressBusy;
    if (this.addressesSuccess) await this.leaveRow(neighbour, `address ${addressText(address)}`);
  }

  override async onDeleteBillingAccount(account: BillingAccount): Promise<void> {
    const question = 'Are you sure you would like to remove this payment method?';
    // As with addresses, the row must be found while its button still has the focus.
    const neighbour = neighbourRow();
    if (!(await this.agreesToRemove('Remove_Payment_Method', question))) return;
    this.deleteBillingAccount(account);
    await this.walletBusy;
    // After a failure the row is still there with its button, so the focus can stay.
    if (this.billingAccountsSuccess) await this.leaveRow(neighbour, `payment method ending in ${account.cardsuffix}`);
  }

  /** Reads the cards for paying at the till, once the guest is known to have that. */
  checkNewUser(guest: PunchhUser): void {
    // Called for the guest as well as for the options, because either may come last. It does
    // nothing on the catering page or when the cards have already been asked for.
    if (this.hasCheckedNewUser || this.isCateringPage || !getsNewScanPage(this.adminOptions, guest)) return;
    // Set before the request starts, so that another emission in the meantime does not send a
    // second one.
    this.hasCheckedNewUser = true;
    void this.loadCards();
  }

  async loadCards(): Promise<void> {
    try {
      // The result isn't needed here: `keepCards` stores the list, and the subscription in
      // `ngOnInit` brings it to the page.
      await this.keepCards(this.parPaymentApiService.getCreditCards());
    } catch (failure) {
      this.hasCheckedNewUser = false; // they are read when the guest comes back
      this.loggerService.error('cards not loaded', failure);
    }
  }

  async onDeleteParCard(card: ParPaymentCard): Promise<void> {
    const text = (name: string) => this.text(`Loyalty_Info.scan_receipt.select_payment.remove_card.${name}`);
    const agreed = await this.appStateActions.ask({
      title: text('title'),
      description: text('confirmation'),
      button: text('confirm'),
      closeButton: text('cancel'),
    });
    if (!agreed) return;
    // The failure is caught before the promise is stored, so whoever waits for `settingsBusy` gets
    // no rejection from a failed removal. The guest is told instead.
    this.settingsBusy = this.removeParCard(card).catch((failure: unknown) => {
      this.loggerService.error('card not removed', failure);
      this.tellFailure(failure);
    });
  }

  async removeParCard({ uuid }: ParPaymentCard): Promise<void> {
    // The removal answers with a card list, which replaces the stored one without another read.
    const cards = await this.keepCards(this.parPaymentApiService.removePaymentCard(uuid));
    // Null means that the session has changed, and the preferred card of the next guest must not
    // be touched. An empty list is not null: it still goes through, so that the preferred card is
    // worked out anew after the last removal.
    if (cards) this.localAppStateActions.setPreferredCard(this.getValidPreferredCard(cards));
    await new Promise((resolve) => setTimeout(resolve, 200)); // the list is drawn anew below the overlay
  }

  getValidPreferredCard(cards: ParPaymentCard[]): ParPaymentCard | null {
    return validPreferredCard(cards);
  }

  // --- The favourite store ---

  async openLightweightLocFinder(): Promise<void> {
    const store = await chooseFavoriteStore(this.dialogOpener);
    if (!store) return;
    // Kept so that `saveFavoriteLocation` can put it back when the save is refused.
    const before = this.punchhFavLocation;
    // The choice is shown at once, before it is saved.
    this.punchhFavLocation = store;
    // The profile names a favourite by its `extref`; without one there is nothing to send.
    if (store.extref) await this.saveFavoriteLocation(store, before);
  }

  /** One favourite must remain, so the guest can only put another in its place. */
  async removeLocation(): Promise<void> {
    const agreed = await this.appStateActions.ask({
      title: this.text('Location.favorite_location'),
      description: this.text('Location.must_have_favorite'),
      button: 'Change Favorite Location',
      closeButton: this.text('Common.Labels.Cancel'),
    });
    if (agreed) await this.openLightweightLocFinder();
  }

  // --- Dialogs and links ---

  async handleChangeMyPassword(): Promise<void> {
    // The password dialog is loaded only when it is asked for. Without a script, nothing opens.
    const script = await dialogScript(import('../passwords/custom-forgot-password-component'));
    if (!script) return;
    // The dialog works on the page's own `passwordForm`, the one that `submitPassword` reads.
    await this.dialogOpener.open({
      component: script.CustomForgotPasswordComponent,
      componentProps: { currentMode: 'reset', resetPasswordForm: this.passwordForm },
      cssClass: 'forgot-password',
      htmlAttributes: { 'aria-label': 'Create A New Password' },
    });
  }

  /** Asks for birthday and favourite store; unless it is only for the birthday, the guest goes on from here afterwards. */
  async openCompleteProfile(birthdayOnly = false): Promise<void> {
    const script = await dialogScript(import('../profile/custom-complete-profile-component'));
    if (!script) return;
    // `backdropDismiss: false` keeps a tap beside the dialog from closing it.
    const { abandoned } = await this.dialogOpener.open({
      component: script.CustomCompleteProfileComponent,
      componentProps: { showBirthdayModal: true }, // else it would lead on, too, and to another page
      cssClass: 'fav-location',
      backdropDismiss: false,
      htmlAttributes: { 'aria-label': this.text('Account.complete_your_profile') },
    });
    // Whoever gives up stays on this page, and so does a guest who was asked by the timer while
    // looking around.
    if (abandoned || birthdayOnly) return;
    // An empty `redirect` falls back to the store search, too.
    await this.router.navigateByUrl(this.appStateSelectors.snapshot.redirect || '/location');
  }

  launchBrowser(address = ''): void {
    void this.customIonicService.launchBrowser(address);
  }

  protected birthdayText(): string {
    return birthdayFromProfile(this.userBday);
  }

  protected override followGuest(user: User | null): void {
    // Has to come first: it clears what belongs to another session and sets `authentication`,
    // which the form and the favourite lookup below read.
    super.followGuest(user);
    if (!user) return;
    this.punchhUser = new PunchhUser(user);
    // These three are set before the form is built, since `createSettingsForm` reads the phone
    // from `userPhone`.
    this.userPhone = user.phone ?? null;
    this.userZip = user.zipCode ?? null;
    this.userBday = user.birthday ?? null;
    // The same guest comes again whenever the user object is renewed. A dirty form holds unsaved
    // typing and is kept; a pristine one is replaced with the newer data.
    if (!this.settingsForm?.dirty) this.settingsForm = this.createSettingsForm();
    if (!this.contactOptionsForm?.dirty) this.showSavedChoices(); // the guest may have changed them elsewhere
    this.checkNewUser(this.punchhUser);
    // Not awaited, so a slow store lookup holds nothing up. The lookup checks by itself whether
    // its answer is still wanted.
    void this.findFavoriteLocation(user);
  }

  protected override forgetGuest(): void {
    super.forgetGuest();
    // Without it, options that arrive after the sign-out would be checked against the former
    // guest.
    this.punchhUser = undefined;
    this.punchhFavLocation = null;
    // The next guest's cards have to be read anew.
    this.hasCheckedNewUser = false;
  }

  /** Null when the guest has signed out before the answer came. */
  private async keepCards(request: Promise<ParPaymentCard[]>): Promise<ParPaymentCard[] | null> {
    // Taken before the request. If it differs afterwards, the cards belong to a former guest and
    // are not stored.
    const { session } = this;
    const cards = await request;
    if (session !== this.session) return null;
    this.localAppStateActions.setParPaymentCards(cards);
    return cards;
  }

  /** Never over another dialog: the guest may be typing there. */
  private awaitBirthdayQuestion(): void {
    this.birthdayQuestion = setTimeout(async () => {
      // Ends the waiting for good on this visit: no new timer is set when nobody is signed in or
      // the birthday is known.
      if (!this.authentication || this.authentication.birthday) return;
      const dialog = await this.modalController.getTop();
      // The page may have been left while `getTop` was pending, and `clearTimeout` no longer helps
      // then.
      if (!this.isShown) return;
      // Tries again after another full delay. If a dialog is open until second 5, the checks at
      // about 2 and 4 seconds find it, and the question comes at about 6.
      if (dialog || this.appStateSelectors.snapshot.openAlert) this.awaitBirthdayQuestion();
      else void this.openCompleteProfile(true);
    }, BIRTHDAY_QUESTION_DELAY);
  }

  /** Of several favourites, the last counts. */
  private async findFavoriteLocation(user: User): Promise<void> {
    // "12,,40," splits into "12", "", "40" and ""; the empty parts are dropped and "40" is left as
    // the last. Null gives an empty text, and so no reference at all.
    const reference = String(user.favouriteLocationExtrefs ?? '')
      .split(',')
      .filter(Boolean)
      .at(-1);
    // Saves a lookup when the profile names no store or the one already shown, as after a renewed
    // session.
    if (!reference || this.punchhFavLocation?.extref === reference) return;
    // A failed lookup counts as no store, so that the fallback below applies.
    const store = await this.quorvaLocationService.locationByRef(reference).catch(() => null);
    // Compares the user object and not the session: a renewed user has started a lookup of its
    // own, so the older answer is dropped. When the store isn't found, the first of the saved
    // favourites stands in, or null if there are none.
    if (user === this.authentication) this.punchhFavLocation = store ?? this.favoriteLocations[0] ?? null;
  }

  private async saveFavoriteLocation(store: Restaurant, before: Restaurant | null): Promise<void> {
    // Clears the former outcome, so that an old message isn't taken for the answer to this save.
    this.settingsError = this.settingsSuccess = null;
    try {
      // Carries only the favourite, so unsaved typing in the form does not go along with it.
      await this.appStateActions.updateUser(new AccountProfile({ favouriteLocationExtrefs: store.extref }));
    } catch (failure) {
      // The page has shown the new store already, so a refusal must bring back the former one.
      this.punchhFavLocation = before;
      this.handleUpdateUserError(failure);
      return;
    }
    this.settingsSuccess = true;
    // Not awaited, and a failure is only logged: the favourite counts as saved once the profile
    // has it.
    this.appStateActions.addFavoriteLocation(store).catch((failure: unknown) => {
      this.loggerService.error('err adding loc to olo faves', failure);
    });
  }

  private showSavedChoices(): void {
    // A choice that is absent counts as not given, as does each of them when nobody is signed in.
    const { emailOptIn = false, pushOptIn = false } = this.authentication ?? {};
    // `patchValue` leaves the dirty marks alone, as well as controls that aren't named here.
    this.contactOptionsForm?.patchValue({
      marketing_email_subscription: emailOptIn,
      marketing_pn_subscription: pushOptIn,
    });
  }

  /** The pressed button goes with its row: the guest goes on at the row beside it, unless they have gone elsewhere. */
  private async leaveRow(neighbour: HTMLElement | null, name: string): Promise<void> {
    // A removal may end after the page was left, and must not pull the focus away from the page
    // that is shown by then.
    if (!this.isShown) return;
    announce(this.translateService.instant('Common.Labels.removed', { name }));
    // The focus means something only once the question has closed and the list is redrawn; until
    // then it may still be in the dialog or on the row that goes.
    await this.dialogOpener.closed;
    await new Promise((resolve) => setTimeout(resolve)); // until the list is drawn anew
    // A browser falls back to `body` when the focused element is removed. Any other element, apart
    // from the page's heading, means that the guest has moved on and is left there.
    if (!document.activeElement?.matches('body, h1')) return;
    // Without a neighbour the list had no other row, so the heading takes the focus.
    if (neighbour) focusText(neighbour);
    else focusPageHeading();
  }

  private agreesToRemove(what: 'Remove_Address' | 'Remove_Payment_Method', description: string): Promise<boolean> {
    return this.appStateActions.ask({ title: this.text(`Common.Labels.${what}`), description, button: 'Yes, Remove' });
  }
}

/** The one that takes the place of the row with the focus, once that is removed. */
function neighbourRow(): HTMLElement | null {
  // The next row comes first, then the previous one: of A, B and C, removing B leads to C, and
  // removing C leads to B. A single row, or a focus outside any list, gives null.
  const row = document.activeElement?.closest('li');
  return (row?.nextElementSibling ?? row?.previousElementSibling ?? null) as HTMLElement | null;
}
