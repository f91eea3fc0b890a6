/*
 * Takes a receipt's code from the form, the phone's scanner or a web scanner in a dialog, and
 * trades it for points. Both scan routes write `barcodeNumber` into `receiptForm` and call
 * `submitBarcode`, which may go through `openLocationFinder` and come back with `locationId`
 * filled. `checkIn` reads the same form, so values must be in it before the call. Success clears
 * the form and reads the points anew; a refusal ends in an alert. Subscriptions and brightness
 * belong to the page in view and change with its enter and leave hooks.
 */
import { Directive, ElementRef, type OnDestroy, type OnInit, type Type, ViewChild, inject } from '@angular/core';
import { FormBuilder, type FormGroup, Validators } from '@angular/forms';
import { ModalController } from '@ionic/angular/modal-controller';
import { Platform } from '@ionic/angular/platform';
import { Subscription } from 'rxjs';
import { PunchhApiService } from '../../api/loyalty/punchh-api-service';
import { PunchhLoyaltyService } from '../../api/loyalty/punchh-loyalty-service';
import { DashboardService } from '../../core/flows/dashboard/dashboard-service';
import { AlertContent } from '../../core/models/screens/alert-content';
import type { PunchhUser } from '../../core/models/providers/punchh-user';
import type { PurchasableReward } from '../../core/models/loyalty/purchasable-reward';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { environment } from '../../core/settings/environment';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { FormService } from '../../core/util/forms/form-service';
import { LoggerService } from '../../core/util/logger-service';
import { UtilService } from '../../core/util/util-service';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { PunchhScanModalComponent } from '../punchh/punchh-scan-modal-component';
import { PunchhService } from '../punchh/punchh-service';
import { ScreenBrightness } from '../scan-to-pay/code/screen-brightness-plugin';
import { receiptRefusal } from './receipt-failure';
import { BarcodeScanner, QrScanner } from './scanner-plugins';

/** Two dialogs must not change places in the same moment. */
const DIALOG_PAUSE = 250;

type Coordinates = Pick<Restaurant, 'latitude' | 'longitude'>;

/** What any receipt screen needs: the form, the scanners, and what happens with a receipt's code. */
@Directive()
export abstract class ScanReceiptPageBase implements OnInit, OnDestroy {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly dashboardService = inject(DashboardService);
  protected readonly formBuilder = inject(FormBuilder);
  protected readonly formService = inject(FormService);
  protected readonly modalController = inject(ModalController);
  protected readonly dialogOpener = inject(DialogOpener);
  protected readonly platform = inject(Platform);
  protected readonly punchhApiService = inject(PunchhApiService);
  protected readonly punchhLoyaltyService = inject(PunchhLoyaltyService);
  protected readonly punchhService = inject(PunchhService);
  protected readonly utilService = inject(UtilService);
  protected readonly loggerService = inject(LoggerService).for('ScanReceiptPage');
  protected readonly environment = environment;
  protected readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /**
   * Undefined while the template shows no element named `refresher`, hence the optional call in
   * `doRefresh`.
   */
  @ViewChild('refresher') refresher?: { complete(): unknown };

  /**
   * Field initialisers run in order, so `formBuilder` has to stay above this one.
   */
  receiptForm: FormGroup = this.createForm();
  scannerNotSupported = false;
  /** Before the code came on screen. */
  currentBrightness = 0.8;
  /** By price. */
  purchasableRewards?: PurchasableReward[];
  punchhUser?: PunchhUser | null;

  /** Listeners of a page in view; they end when it is left. */
  protected subscriptions = new Subscription();
  /**
   * Tells `setBrightness`, once the plugin has answered, whether the page is still in view.
   */
  private isShown = false;

  createForm(): FormGroup {
    return this.formBuilder.group({
      barcodeNumber: ['', [Validators.required, Validators.maxLength(16)]],
      appCode: [''],
      locationId: ['', Validators.required],
    });
  }

  ngOnInit(): void {
    // Built again here because the first call ran before a subclass had its own fields; an
    // override of `createForm` can read them now.
    this.receiptForm = this.createForm();
  }

  ionViewWillEnter(): void {
    this.subscriptions.unsubscribe();
    // A closed `Subscription` ends at once whatever is added to it, so each entry needs a new one.
    this.subscriptions = new Subscription();
    const { purchasableRewards, punchhUser } = this.appStateSelectors;
    this.subscriptions.add(
      purchasableRewards.subscribe((rewards) => {
        // An empty answer keeps the list that is already on screen.
        if (rewards) this.purchasableRewards = this.sortRewards(rewards, true);
      }),
    );
    this.subscriptions.add(punchhUser.subscribe((guest) => (this.punchhUser = guest)));
    void this.setBrightness();
  }

  ionViewWillLeave(): void {
    // Must come first: a brightness reading still on its way then finds the page left and doesn't
    // light the screen.
    this.isShown = false;
    this.subscriptions.unsubscribe();
    if (!environment.isMobileApp || !this.currentBrightness) return;
    ScreenBrightness.setBrightness({ brightness: this.currentBrightness }).catch((failure: unknown) =>
      this.loggerService.error('screen brightness not set back', failure),
    );
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  /** Full light for the scanner at the till. The phone app only. */
  async setBrightness(): Promise<void> {
    if (!environment.isMobileApp) return;
    this.isShown = true;
    try {
      const { brightness } = await ScreenBrightness.getBrightness();
      // The page may have been left during the wait; full light set now would come after the leave
      // hook had put the old value back.
      if (!brightness || !this.isShown) return;
      // Kept before the screen is raised, else the value to go back to would be 1.
      this.currentBrightness = brightness;
      await ScreenBrightness.setBrightness({ brightness: 1 });
    } catch (failure) {
      this.loggerService.error('screen brightness not set', failure);
    }
  }

  /** On iPhones only the system's own browser lends pages the camera. */
  canScanBarcode(): boolean {
    if (!environment.supportsBarcodeScanning) return false;
    // Browsers on iOS share Apple's vendor string, so the user agent has to tell them apart:
    // Safari passes, while Chrome ('CriOS') and Firefox ('FxiOS') don't.
    if (environment.isMobileApp || !this.platform.is('ios')) return true;
    // eslint-disable-next-line @typescript-eslint/no-deprecated -- nothing newer tells it, and browsers keep it
    return /Apple/.test(navigator.vendor) && !/CriOS|FxiOS/.test(navigator.userAgent);
  }

  async scanBarcode(): Promise<void> {
    if (!environment.isMobileApp) return this.openWebScannerModal();
    try {
      const { text } = await BarcodeScanner.scan();
      this.receiptForm.patchValue({ barcodeNumber: text });
    } catch (failure) {
      // Ends here, so that a failed scan doesn't submit what the form held before. `submitBarcode`
      // stands outside the `try`, which keeps its failures from counting as scanner trouble.
      return this.reportScanner(failure);
    }
    await this.submitBarcode();
  }

  async openWebScannerModal(): Promise<void> {
    let code: string | undefined;
    try {
      const { data, gone } = await this.dialogOpener.open<string>({
        component: PunchhScanModalComponent,
        cssClass: 'scan-modal',
      });
      // The submission may open a dialog of its own, so this waits for `gone` first.
      await gone;
      code = data;
    } catch (failure) {
      return this.reportScanner(failure);
    }
    if (!code) return; // closed without a scan
    // The dialog can hand back a failure as text in place of a code; any text with 'ERROR' in
    // capitals counts as one and never reaches the form.
    if (code.includes('ERROR')) return this.reportScanner(code);
    this.receiptForm.patchValue({ barcodeNumber: code });
    await this.submitBarcode();
  }

  /** Shows the camera; what it sees is read by nobody yet. The phone app only. */
  async scanQRCode(): Promise<void> {
    if (!environment.isMobileApp) return;
    try {
      await QrScanner.prepare();
      // A rejected `show` falls back to the back camera. Only if that fails too, or `prepare` did,
      // is the scanner reported.
      await QrScanner.show().catch(() => QrScanner.useBackCamera());
    } catch (failure) {
      this.reportScanner(failure);
    }
  }

  /**
   * Collects the points of the receipt in the form. Where the restaurant must be known and isn't, `locationPicker` asks for
   * it first. `closeModal`: the form stands in a dialog that closes with the answer.
   */
  async submitBarcode(
    location?: Coordinates | null,
    locationPicker?: Type<unknown>,
    closeModal = false,
    locationRequired = true,
  ): Promise<void> {
    const { barcodeNumber, locationId } = this.receiptForm.value;
    if (!barcodeNumber) return this.formService.dirtyForm(this.receiptForm);
    // The finder calls this method again once `locationId` is filled, and the second pass goes on
    // to `checkIn`. With `locationRequired` false, the receipt goes out with a null location.
    if (!locationId && locationRequired) return this.openLocationFinder(locationPicker, closeModal);
    let answer: { points_earned?: number };
    try {
      answer = await this.checkIn(location);
    } catch (failure) {
      if (closeModal) await this.closeModal();
      // The code stays for another try, but the restaurant is asked for again, as it may have been
      // the wrong one.
      this.receiptForm.patchValue({ locationId: '' });
      // Not awaited: the caller's promise resolves before the alert opens.
      setTimeout(() => this.handleErr(failure), DIALOG_PAUSE);
      return;
    }
    await this.submitBarcodeSuccess(answer, closeModal);
  }

  async submitBarcodeSuccess(answer: { points_earned?: number }, closeModal = false): Promise<void> {
    if (closeModal) await this.closeModal();
    // Emptied before the slower refresh, so the same receipt isn't sent again from the form
    // meanwhile.
    this.receiptForm.patchValue({ barcodeNumber: '', locationId: '' });
    this.appStateActions.openAlertModal(this.createBarcodeSuccessModalContent(answer));
    await this.refreshPoints();
  }

  async openLocationFinder(locationPicker?: Type<unknown>, closeModal = false): Promise<void> {
    // Without a picker there is nobody to ask: nothing is sent, and the code stays in the form.
    if (!locationPicker) return;
    const { data: location, gone } = await this.dialogOpener.open<Restaurant>({
      component: locationPicker,
      cssClass: 'scan-receipt-location-modal',
      componentProps: {
        inModalView: true,
        showTabs: false,
        showSubtabs: false,
        shownThroughModal: true,
        modalMessage: 'Please select the location associated to your receipt.',
      },
    });
    await gone;
    // Closed without a choice, or a restaurant without an `extref`: the code stays in the form,
    // unsent.
    if (!location?.extref) return;
    this.receiptForm.patchValue({ locationId: location.extref });
    await new Promise((resolve) => setTimeout(resolve, DIALOG_PAUSE));
    // The restaurant goes along for its coordinates, since the form holds only its `extref`.
    await this.submitBarcode(location, locationPicker, closeModal);
  }

  async submitAppCode(): Promise<void> {
    const { appCode } = this.receiptForm.value;
    if (!appCode) return;
    try {
      await this.punchhApiService.submitAppCodePunchh({ code: appCode });
    } catch (failure) {
      this.loggerService.error('error submitting app code: ', failure);
      // The code stays in the form for correction; only success clears it.
      return this.handleErr(failure);
    }
    const text = 'You earned some glints with the App Code Redemption!';
    this.appStateActions.openAlertModalWith('Success!', text, 'Thanks');
    this.receiptForm.patchValue({ appCode: '' });
    await this.refreshPoints();
  }

  handleErr(failure: unknown): void {
    this.appStateActions.openAlertModalWith("Sorry Something's Wrong", this.messageOf(failure), 'Ok');
  }

  async doRefresh(): Promise<void> {
    try {
      await this.punchhService.doRefresh();
    } finally {
      // Ends the pull-down spinner after a failure as well, which still reaches the caller.
      this.refresher?.complete();
    }
  }

  sortRewards<T extends PurchasableReward>(rewards: T[], byPrice: boolean): T[] {
    return this.dashboardService.sortRewards(rewards, byPrice);
  }

  createBarcodeSuccessModalContent({ points_earned }: { points_earned?: number }): AlertContent {
    return new AlertContent({
      title: 'Success!',
      button: 'Thanks',
      description: [`You earned ${points_earned} points!`],
    });
  }

  /** Where the screen stands in a dialog of its own. */
  dismissModal(result?: unknown): void {
    // Looks upwards from this element, so it closes the dialog around this screen and no other;
    // outside a dialog nothing happens. `closeModal` goes through the controller instead.
    void this.host.closest('ion-modal')?.dismiss(result);
  }

  protected checkIn(location?: Coordinates | null): Promise<{ points_earned?: number }> {
    const { barcodeNumber, locationId } = this.receiptForm.value;
    return this.punchhApiService.submitBarcodePunchh({
      bar_code: barcodeNumber,
      location_id: locationId || null,
      latitude: location?.latitude?.toString() ?? null,
      longitude: location?.longitude?.toString() ?? null,
    });
  }

  /** Past the answers that are kept: they are from before the receipt. The points are collected, whatever happens here. */
  protected async refreshPoints(): Promise<void> {
    try {
      // The profile comes first; if it fails, neither list is requested. The two lists don't
      // depend on each other and load together.
      await this.punchhLoyaltyService.getLoyaltyProfile(null, '0');
      await Promise.all([this.appStateActions.getWalletRewards('0'), this.appStateActions.getPurchasableRewards('0')]);
    } catch (failure) {
      this.loggerService.error('points not read anew', failure);
    }
  }

  protected messageOf(failure: unknown): string {
    // The service's own words come first: `errors.base` of ['Too old. ', 'Try another.'] gives
    // 'Too old. Try another.'. The general text serves where `base` is no array.
    return receiptRefusal(failure) ?? this.utilService.extractErrorMessage(failure);
  }

  protected async closeModal(): Promise<void> {
    // A failed dismissal is only logged, so the answer to the receipt is still shown.
    await this.modalController
      .dismiss(false)
      .catch((failure: unknown) => this.loggerService.error('dialog not closed', failure));
  }

  private reportScanner(failure: unknown): void {
    this.loggerService.error('scanner not available', failure);
    this.scannerNotSupported = true;
  }
}
