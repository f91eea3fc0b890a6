import type { ElementRef } from '@angular/core';
import { type AfterViewInit, Component, Input, type OnInit, type Type, ViewChild, inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { combineLatest, debounceTime, filter, first, fromEvent, map, merge, timer } from 'rxjs';
import { CustomUtilService } from '../../core/flows/custom-util-service';
import type { AdminOption } from '../../core/models/screens/admin-option';
import { AlertContent } from '../../core/models/screens/alert-content';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import { PunchhUser } from '../../core/models/providers/punchh-user';
import type { UnifiedReward } from '../../core/models/loyalty/unified-reward';
import type { User } from '../../core/models/guests/user';
import { EventStateActions } from '../../core/state/event-state-actions';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { ShortDayPipe } from '../../core/util/time/short-day-pipe';
import { CustomAnalyticsService } from '../../shell/services/analytics/custom-analytics-service';
import { BusyDirective } from '../../ui/busy/busy-directive';
import type { DialogOptions, Dismissal } from '../../ui/dialog/dialog-opener';
import { focusWhenPresented } from '../../ui/dialog/focus-when-presented';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { CustomManageParPaymentsComponent } from '../scan-to-pay/cards/custom-manage-par-payments-component';
import { CustomManageRewardOfferComponent } from '../scan-to-pay/offers/custom-manage-reward-offer-component';
import { ParPaymentModalView } from '../scan-to-pay/modal-views';
import { type ParPaymentCardEvent, ParPaymentCardEventType } from '../scan-to-pay/cards/par-payment-card-event';
import { ParRewardService } from '../scan-to-pay/offers/par-reward-service';
import { PaymentError, PaymentErrorSource } from '../scan-to-pay/cards/payment-error';
import { QrCodeComponent } from '../scan-to-pay/code/qr-code-component';
import { scan_header_copy, scan_subheader_copy } from '../scan-to-pay/scan-constants';
import { activeOption, getsNewScanPage } from '../scan-to-pay/scan-options';
import { ToggleButtonComponent } from '../scan-to-pay/toggle-button-component';
import { CustomEarnPointModalComponent } from './custom-earn-point-modal-component';
import { ScanChoice } from './scan-choice';
import { type WantedReward, errorTexts, wantedReward } from './scan-page-rules';
import { ScanReceiptPageBase } from './scan-receipt-page-base';

/** The admin options come a moment after the app has started; without them the page decides alone. */
const OPTIONS_PATIENCE = 3000;
const WAKE_PAUSE = 300;

/** What the guest was doing when it failed. */
type ErrorContext = 'initial' | 'payment' | 'reward';

/**
 * What a guest holds up to the scanner at the till. One code pays with a saved card, redeems a reward and collects points;
 * guests who don't have that yet see their loyalty code, which only collects.
 */
@Component({
  selector: 'app-custom-scan-receipt',
  imports: [BusyDirective, QrCodeComponent, ShortDayPipe, SvgIconComponent, ToggleButtonComponent, TranslatePipe],
  providers: [ScanChoice],
  templateUrl: './custom-scan-receipt-component.html',
  styleUrl: './custom-scan-receipt-component.scss',
  host: { '[class.in-modal]': 'inModalView' },
})
export class CustomScanReceiptComponent extends ScanReceiptPageBase implements OnInit, AfterViewInit {
  private readonly customAnalyticsService = inject(CustomAnalyticsService);
  private readonly customUtilService = inject(CustomUtilService);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  private readonly parRewardService = inject(ParRewardService);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  protected readonly choice = inject(ScanChoice);

  /** In a dialog: with a close button. */
  @Input() inModalView = false;
  @ViewChild('heading') private readonly heading?: ElementRef<HTMLElement>;

  /** The guest gets the code that pays and redeems. */
  showNewScanPage = false;
  isCateringPage = false;
  configuredScanHeader: string | null = null;
  configuredScanSubHeader: string | null = null;
  adminOptions: AdminOption[] = [];
  /** The signed-in guest's record, from which `punchhUser` is made. */
  lastPunchhProfile: User | null = null;
  validRewards: UnifiedReward[] = [];
  /** Covers the page until it is settled. */
  scanPageLoading: Promise<unknown> | null = null;

  /** Rewards are being read anew, before the code is. */
  protected checks = 0;

  /** What a link has asked for, until it is applied. */
  private routeReward: WantedReward | null = null;
  private isHandlingError = false;
  private hasCheckedNewUser = false;

  /** The guest's loyalty code: the till credits their points by it. */
  get legacyScanQrData(): string | null {
    return (this.punchhUser && (this.punchhUser.user_as_qrcode ?? this.lastPunchhProfile?.qrCode)) || null;
  }

  /** None while the choice has no code: with the loyalty code the till would neither take the reward nor charge the card. */
  get scanQrData(): string | null {
    return this.choice.spendsSomething ? this.choice.scanCodeToken : this.legacyScanQrData;
  }

  /** The balance, which brings them, could not be read: that doesn't say that there are none. */
  protected get areRewardsUnknown(): boolean {
    return this.choice.initialPaymentCardsLoaded && !this.appStateSelectors.snapshot.punchhUser?.balance;
  }

  override ngOnInit(): void {
    super.ngOnInit();
    this.isCateringPage = this.customUtilService.isCateringPage();
    this.setupSubscriptions();
    this.refreshScanCodeListeners();
  }

  ngAfterViewInit(): void {
    if (this.inModalView) focusWhenPresented(this.host, () => this.heading?.nativeElement);
  }

  /** Only in a dialog. The base's listeners are for receipt forms: here guest and rewards are followed from the start. */
  override ionViewWillEnter(): void {
    void this.setBrightness();
  }

  override ngOnDestroy(): void {
    super.ngOnDestroy();
    this.parRewardService.cleanup();
  }

  setupSubscriptions(): void {
    const { adminOptions } = this.localAppStateSelectors;
    const withoutOptions = timer(OPTIONS_PATIENCE).pipe(map(() => []));
    const loadedOptions = merge(adminOptions.pipe(filter(({ length }) => length > 0)), withoutOptions).pipe(first());
    const guest = this.appStateSelectors.authentication.pipe(first((user) => !!user));
    const listeners = [
      combineLatest([guest, loadedOptions]).subscribe(([user, options]) => this.receiveGuest(user!, options)),
      this.parRewardService.validRewards$.subscribe((rewards) => {
        this.validRewards = rewards;
        this.checkAndApplyRouteReward();
      }),
      // Also tells when the guest comes back to a page that still stands, with the code of the last visit.
      this.route.queryParams.subscribe(({ punchhRewardId, punchhRedeemableId }) => {
        if (!punchhRewardId && !punchhRedeemableId) return void this.renewScanCode();
        this.routeReward = { rewardId: punchhRewardId ?? null, redeemableId: punchhRedeemableId ?? null };
        this.checkAndApplyRouteReward();
      }),
    ];
    for (const listener of listeners) this.subscriptions.add(listener);
  }

  /** The guest takes the phone out again at the till: by then the code may have ended. */
  refreshScanCodeListeners(): void {
    const seen = fromEvent(document, 'visibilitychange').pipe(filter(() => !document.hidden));
    this.subscriptions.add(
      merge(this.platform.resume, seen, this.choice.codeEnded)
        .pipe(
          debounceTime(WAKE_PAUSE),
          filter(() => !document.hidden && this.isInView()),
        )
        .subscribe(() => this.renewScanCode()),
    );
  }

  /** The till may have taken the reward meanwhile; and a code that has ended gives way to a new one. */
  async renewScanCode(): Promise<void> {
    const { choice } = this;
    if (!this.showNewScanPage || !choice.initialPaymentCardsLoaded) return;
    if (!choice.preferredReward) void choice.renewQuietly(); // a card needn't wait for the balance
    this.checks++;
    const isChecked = await choice.checkReward().finally(() => this.checks--);
    // Unchecked, a new code could spend the points for the same reward once more.
    if (isChecked || !choice.preferredReward?.points) await choice.renewQuietly();
  }

  /** Chooses the page for this guest, once. */
  checkNewUser(guest: PunchhUser): void {
    if (this.hasCheckedNewUser) return;
    this.hasCheckedNewUser = true;
    this.choice.readScanToggle();
    if (getsNewScanPage(this.adminOptions, guest)) {
      this.showNewScanPage = true;
      this.loadCards();
    } else {
      this.choice.initialPaymentCardsLoaded = true;
      this.customAnalyticsService.s2pScreenView('off');
    }
  }

  loadCards(): void {
    void this.cover(this.loadInitialData());
  }

  async loadInitialData(): Promise<void> {
    const { choice } = this;
    try {
      const isChecked = await choice.checkReward();
      if (!isChecked && choice.preferredReward?.points) choice.forgetReward(); // of an earlier visit, and maybe spent
      await choice.loadPaymentCards();
      if (!choice.preferredCard && choice.isScanToggled) choice.setScanToggle(false);
      const applied = await this.triggerScanCodeForHomePageReward();
      if (!applied && choice.spendsSomething) await this.requestFirstCode();
      const { parPaymentCards, isScanToggled } = choice;
      this.customAnalyticsService.s2pScreenView(!parPaymentCards.length ? 'new' : isScanToggled ? 'on' : 'off');
    } catch (failure) {
      this.handleError(failure, choice.areCardsUnknown ? undefined : 'initial');
    } finally {
      choice.initialPaymentCardsLoaded = true;
      this.checkAndApplyRouteReward();
    }
  }

  async onScanToggle(state: boolean): Promise<void> {
    const { choice } = this;
    this.report('s2p_toggle_change', { toggle_action: state ? 'on' : 'off' });
    if (state && !choice.preferredCard) {
      choice.setScanToggle(false);
      return this.openManagePaymentsModal();
    }
    choice.setScanToggle(state);
    if (!choice.spendsSomething) return;
    const since = Date.now();
    try {
      await this.cover(choice.changeCode(since));
    } catch (failure) {
      choice.switchOff();
      if (choice.preferredReward) await this.cover(choice.changeCode(since)).catch(() => choice.forgetReward());
      if (state) this.handleError(failure, 'payment');
      else if (!choice.preferredReward) this.handleError(failure, 'reward');
    }
  }

  async openManagePaymentsModal(view = ParPaymentModalView.PAYMENT_SELECTION): Promise<void> {
    if (!this.isInView()) return;
    const props = { currentSlideIndex: view };
    const { data: event, role } = await this.openDialog<ParPaymentCardEvent>(
      CustomManageParPaymentsComponent,
      'par-payments-title',
      { componentProps: props, backdropDismiss: false },
    );
    if (!event) {
      if (role !== 'duplicate' && !this.choice.preferredCard) this.choice.setScanToggle(false);
      return;
    }
    try {
      if (await this.cover(this.choice.handlePaymentResponse(event))) void this.openManagePaymentsModal();
    } catch (failure) {
      if (event.type === ParPaymentCardEventType.CardAdded) this.customAnalyticsService.s2pCardError(failure);
      this.handleError(failure, 'payment');
    }
  }

  async onViewRewardsOffers(): Promise<void> {
    if (!this.isInView()) return;
    const props = { validRewards: this.validRewards };
    const { data: reward } = await this.openDialog<UnifiedReward>(
      CustomManageRewardOfferComponent,
      'reward-offer-title',
      { componentProps: props, backdropDismiss: false },
    );
    if (!reward) return;
    this.focusRewardButton();
    const since = Date.now();
    try {
      await this.cover(this.choice.addReward(reward));
    } catch (failure) {
      this.choice.forgetReward();
      await this.cover(this.choice.checkReward(since)); // the list to choose from was out of date
      this.handleError(failure, 'reward');
    }
  }

  async readRewards(): Promise<void> {
    await this.cover(this.choice.checkReward());
    this.focusRewardButton();
  }

  async removePreferredReward(): Promise<void> {
    this.focusRewardButton();
    await this.cover(this.choice.removePreferredReward()).catch((failure: unknown) => this.handleError(failure));
  }

  /** A reward that a link asks for, once it is known what the guest can get. */
  checkAndApplyRouteReward(): void {
    if (!this.routeReward || !this.showNewScanPage || !this.choice.initialPaymentCardsLoaded) return;
    void this.cover(this.triggerScanCodeForHomePageReward());
  }

  /** The reward that was applied. Whether there is one or not, the address is done with it. */
  async triggerScanCodeForHomePageReward(): Promise<UnifiedReward | null> {
    const wanted = this.routeReward;
    if (!wanted) return null;
    this.routeReward = null;
    const reward = wantedReward(this.validRewards, wanted) ?? null;
    if (reward) {
      await this.choice.addReward(reward).catch((failure: unknown) => {
        this.choice.forgetReward(); // shown as chosen, it would be missing at the till
        this.handleError(PaymentError.fromScanCodeGenError(failure));
      });
    }
    const [path, query] = this.router.url.split('?');
    // The guest may be on another page by now.
    if (query?.includes('punchhRe')) void this.router.navigateByUrl(path, { replaceUrl: true });
    return reward;
  }

  async showManualBarcodeEntry(): Promise<void> {
    const htmlAttributes = { 'aria-describedby': 'earn-point-modal-desc' };
    try {
      await this.openDialog(CustomEarnPointModalComponent, 'earn-point-modal-title', { htmlAttributes });
    } catch (failure) {
      this.loggerService.error('Error opening barcode entry:', failure);
    }
  }

  triggerCtaClickEvent(link_text: string, event_name = 'cta_click'): void {
    this.report(event_name, { link_text });
  }

  /** One alert at a time. When the guest has read it, it leads back to where things can be put right. */
  handleError(error: unknown, context?: ErrorContext): void {
    if (this.isHandlingError || !this.isInView() || !this.choice.isOwnSession()) return;
    this.isHandlingError = true;
    const { title, message } = errorTexts(error);
    let isOpen = true;
    const callback = (answer: boolean | { role?: string }): void => {
      if (!isOpen) return; // the alert tells the answer, and then that it has gone
      isOpen = this.isHandlingError = false;
      if (answer === true || (typeof answer === 'object' && answer.role === 'backdrop')) this.leadBack(error, context);
    };
    this.appStateActions.openAlertModal(new AlertContent({ title, description: [message], button: 'OK', callback }));
  }

  private async requestFirstCode(): Promise<void> {
    try {
      await this.choice.generateScanCode();
    } catch (failure) {
      this.choice.setScanToggle(false);
      throw failure;
    }
  }

  private leadBack(error: unknown, context?: ErrorContext): void {
    if (context === 'reward') void this.onViewRewardsOffers();
    if (context === 'initial') void this.openManagePaymentsModal();
    if (context !== 'payment') return;
    const isForm = error instanceof PaymentError && error.source === PaymentErrorSource.IFRAME;
    void this.openManagePaymentsModal(
      isForm ? ParPaymentModalView.ADD_NEW_CARD : ParPaymentModalView.PAYMENT_SELECTION,
    );
  }

  private receiveGuest(user: User, options: AdminOption[]): void {
    this.adminOptions = options;
    this.configuredScanHeader = activeOption(options, scan_header_copy);
    this.configuredScanSubHeader = activeOption(options, scan_subheader_copy);
    this.lastPunchhProfile = user;
    this.punchhUser = new PunchhUser(user);
    if (!this.isCateringPage) this.checkNewUser(this.punchhUser);
  }

  /** The button that was pressed gives way to its counterpart: the keyboard goes on from there. */
  private focusRewardButton(): void {
    setTimeout(() => this.host.querySelector<HTMLElement>('.round')?.focus({ preventScroll: true }));
  }

  /** Guests who have gone on to another page are left in peace: the page shows how things stand when they return. */
  private isInView(): boolean {
    return this.host.isConnected && !this.host.closest('.ion-page-hidden');
  }

  /** Resolves when the dialog is off the screen. */
  private async openDialog<T>(
    component: Type<unknown>,
    titleId: string,
    options: Partial<DialogOptions>,
  ): Promise<Dismissal<T>> {
    const dismissal = await this.dialogOpener.open<T>({
      component,
      cssClass: 'sheet',
      ...options,
      htmlAttributes: { 'aria-labelledby': titleId, ...options.htmlAttributes },
    });
    await dismissal.gone;
    return dismissal;
  }

  private cover<T>(work: Promise<T>): Promise<T> {
    this.scanPageLoading = work;
    return work;
  }

  private report(event_name: string, params: Record<string, string>): void {
    this.eventStateActions.genericEvent(new GenericTrackingEvent({ event_name, params }));
  }
}
