import { Injectable, type OnDestroy, inject } from '@angular/core';
import { Subject, Subscription } from 'rxjs';
import { AccountProfile } from '../../core/models/guests/account-profile';
import type { ParPaymentCard } from '../../core/models/loyalty/par-payment-card';
import { PunchhUser } from '../../core/models/providers/punchh-user';
import type { UnifiedReward } from '../../core/models/loyalty/unified-reward';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { SessionIdentity } from '../../core/state/session-identity';
import { inTime } from '../../core/util/in-time';
import { CustomAnalyticsService } from '../../shell/services/analytics/custom-analytics-service';
import { ParPaymentApiService } from '../scan-to-pay/cards/par-payment-api-service';
import {
  type CardApproval,
  type ParPaymentCardEvent,
  ParPaymentCardEventType,
} from '../scan-to-pay/cards/par-payment-card-event';
import { ParRewardService } from '../scan-to-pay/offers/par-reward-service';
import { ScanCodeService } from '../scan-to-pay/code/scan-code-service';
import { upf1 } from '../scan-to-pay/scan-constants';
import { isTrue } from '../scan-to-pay/scan-options';
import { validPreferredCard } from './scan-page-rules';
import { ScanSwitchSaver } from './scan-switch-saver';
import { PATIENCE, ShownScanCode } from './shown-scan-code';

/**
 * What the guest's next code spends at the till: a card while the switch is on, a reward, or both. Lives and ends with its
 * page. Operations that need a new code reject with a `PaymentError` when there is none.
 */
@Injectable()
export class ScanChoice implements OnDestroy {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly customAnalyticsService = inject(CustomAnalyticsService);
  private readonly localAppStateActions = inject(LocalAppStateActions);
  private readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  private readonly parPaymentApiService = inject(ParPaymentApiService);
  private readonly parRewardService = inject(ParRewardService);
  private readonly scanCodeService = inject(ScanCodeService);
  private readonly sessionIdentity = inject(SessionIdentity);

  isScanToggled = false;
  parPaymentCards: ParPaymentCard[] = [];
  preferredCard: ParPaymentCard | null = null;
  preferredReward: UnifiedReward | null = null;
  /** The first load of cards has ended, with or without them. */
  initialPaymentCardsLoaded = false;
  /** The list could not be read, which doesn't say that there are none. */
  areCardsUnknown = false;
  /** The code on screen has reached its end. */
  readonly codeEnded = new Subject<void>();

  private readonly session = this.sessionIdentity.current;
  private readonly scanCode = new ShownScanCode(this.scanCodeService, () => this.codeEnded.next());
  private readonly switchSaver = new ScanSwitchSaver(
    (state) => this.persistScanToggleToApi(state),
    () => this.revertScanToggleFromProfile(),
  );
  private readonly subscriptions = new Subscription();
  private isSwitchKnown = false;
  /** Until then the switch follows the profile, of which the page may have begun with an old copy. */
  private isSwitchTouched = false;
  private codeRequests = 0;

  constructor() {
    const { parPaymentCards, preferredCard, preferredReward } = this.localAppStateSelectors;
    this.subscriptions.add(parPaymentCards.subscribe((cards) => (this.parPaymentCards = cards ?? [])));
    this.subscriptions.add(preferredReward.subscribe((reward) => (this.preferredReward = reward ?? null)));
    this.subscriptions.add(
      preferredCard.subscribe((card) => {
        this.preferredCard = card ?? null;
        if (!card && this.isScanToggled && this.initialPaymentCardsLoaded) this.setScanToggle(false);
      }),
    );
    this.subscriptions.add(this.appStateSelectors.authentication.subscribe(() => this.followProfile()));
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
    if (this.isSwitchTouched) this.switchSaver.save(this.isScanToggled); // else it could overwrite another device's
    this.scanCode.forget();
    this.scanCodeService.cleanup();
  }

  get scanCodeToken(): string | null {
    return this.scanCode.tokenFor(this.payingCard, this.preferredReward);
  }

  get isAskingForCode(): boolean {
    return this.codeRequests > 0;
  }

  /** Without a choice, the loyalty code does. */
  get spendsSomething(): boolean {
    return !!this.preferredReward || (!!this.preferredCard && this.isScanToggled);
  }

  /** False once the guest has signed out: what comes now is nobody's. */
  isOwnSession(): boolean {
    return this.session === this.sessionIdentity.current;
  }

  async generateScanCode(since?: number): Promise<void> {
    this.codeRequests++;
    await this.scanCode.request(this.payingCard, this.preferredReward, since).finally(() => this.codeRequests--);
  }

  /**
   * For a choice that the guest has changed. The till may have taken the reward meanwhile; while nobody can tell, there is no
   * new code for one that costs points, which would be spent once more. All steps share the patience of a guest who waits
   * `since` then, until the line has answered: the code then has its own.
   */
  async changeCode(since = Date.now()): Promise<void> {
    this.codeRequests++;
    try {
      const isChecked = !this.preferredReward || (await this.checkReward(since));
      if (this.spendsSomething && (isChecked || !this.preferredReward?.points))
        await this.generateScanCode(isChecked ? Date.now() : since);
    } finally {
      this.codeRequests--;
    }
  }

  /** For what the guest hasn't asked for: the page shows when there is no code. */
  async renewQuietly(): Promise<void> {
    if (this.spendsSomething) await this.generateScanCode().catch(() => null); // logged with the request
  }

  async loadPaymentCards(): Promise<void> {
    try {
      this.keepCards(await this.parPaymentApiService.getCreditCards());
    } catch (failure) {
      this.areCardsUnknown = true;
      throw failure;
    }
  }

  // --- The switch, which the guest's profile keeps ---

  readScanToggle(): void {
    this.isSwitchKnown = true;
    this.isScanToggled = isTrue(this.profileAnswers()[upf1]);
  }

  setScanToggle(state: boolean): void {
    this.isSwitchTouched = true;
    this.isScanToggled = state;
    this.switchSaver.saveSoon(state);
  }

  /** After a failure: at once, and in place of what still waits to be saved. */
  switchOff(): void {
    this.isSwitchTouched = true;
    this.isScanToggled = false;
    this.switchSaver.save(false);
  }

  async persistScanToggleToApi(state: boolean): Promise<void> {
    if (!this.isOwnSession()) return;
    const profileFieldAnswers = { ...this.profileAnswers(), [upf1]: String(state) };
    await this.appStateActions.updateUser(new AccountProfile({ profileFieldAnswers }));
  }

  /** Maybe only the answer was lost: the switch follows the profile again, which is read anew. */
  revertScanToggleFromProfile(): void {
    this.isSwitchTouched = false;
    this.appStateActions.refreshQuorvaUser().catch(() => this.followProfile());
  }

  private followProfile(): void {
    if (!this.isSwitchKnown || this.isSwitchTouched || !this.isOwnSession()) return;
    const before = this.payingCard;
    this.readScanToggle();
    if (this.initialPaymentCardsLoaded && this.payingCard !== before) void this.renewQuietly();
  }

  // --- Cards ---

  /** Does what the guest has decided in the dialog of saved cards; whether that dialog is to open again. */
  async handlePaymentResponse({ type, aurusResponse, card }: ParPaymentCardEvent): Promise<boolean> {
    if (type === ParPaymentCardEventType.CardAdded) return this.handleCardAdded(aurusResponse!);
    if (type === ParPaymentCardEventType.CardToRemove) return this.handleCardRemoved(card!);
    await this.handleCardUpdated(card!);
    return false;
  }

  async handleCardAdded({ one_time_token, card_holder_name }: CardApproval): Promise<boolean> {
    const cards = await this.parPaymentApiService.addNewCreditCard(one_time_token, card_holder_name, true);
    this.customAnalyticsService.s2pAddPayment();
    await this.payWith(this.keepCards(cards));
    return cards.length > 1;
  }

  async handleCardUpdated(card: ParPaymentCard): Promise<void> {
    this.customAnalyticsService.s2pChangeCard();
    if (card.preferred) return this.payWith(card);
    await this.payWith(this.keepCards(await this.parPaymentApiService.updatePaymentCardPreference(card.uuid, true)));
  }

  async handleCardRemoved({ uuid }: ParPaymentCard): Promise<boolean> {
    const wasPreferred = uuid === this.preferredCard?.uuid;
    const cards = await this.parPaymentApiService.removePaymentCard(uuid);
    this.customAnalyticsService.s2pCardRemove();
    const next = this.keepCards(cards);
    if (wasPreferred && (next || this.preferredReward)) await this.payWith(next);
    return cards.length > 0;
  }

  // --- Rewards ---

  addReward(reward: UnifiedReward): Promise<void> {
    this.localAppStateActions.setPreferredReward(reward);
    this.parRewardService.noteChoice();
    this.customAnalyticsService.s2pDiscountAdd(reward);
    return this.generateScanCode();
  }

  async removePreferredReward(): Promise<void> {
    if (this.preferredReward) this.customAnalyticsService.s2pDiscountRemove(this.preferredReward);
    this.forgetReward();
    if (this.spendsSomething) await this.generateScanCode();
  }

  forgetReward(): void {
    this.localAppStateActions.setPreferredReward(null);
  }

  /** Reads the rewards anew and lets go of the chosen one if the till has taken it. Tells whether that could be seen. */
  async checkReward(since = Date.now()): Promise<boolean> {
    const patience = since + PATIENCE - Date.now();
    const isFresh = await inTime(this.parRewardService.loadRewards(), patience, null).catch(() => false);
    if (isFresh && this.preferredReward && this.parRewardService.isUsedUp(this.preferredReward)) {
      this.forgetReward();
      this.scanCodeService.forgetRewardCodes();
      this.scanCode.forget();
    }
    return isFresh;
  }

  /** A card counts while the switch is on. */
  private get payingCard(): string | null {
    return (this.isScanToggled && this.preferredCard?.uuid) || null;
  }

  /** Gives the card to pay with. */
  private keepCards(cards: ParPaymentCard[]): ParPaymentCard | null {
    if (!this.isOwnSession()) return null;
    this.areCardsUnknown = false;
    const preferred = validPreferredCard(cards);
    this.localAppStateActions.setParPaymentCards(cards);
    this.localAppStateActions.setPreferredCard(preferred);
    return preferred;
  }

  private payWith(card: ParPaymentCard | null): Promise<void> {
    this.setScanToggle(!!card);
    return this.changeCode();
  }

  /** Read anew each time: other pages change the profile, too. */
  private profileAnswers(): Record<string, string> {
    return new PunchhUser(this.appStateSelectors.snapshot.authentication).profile_field_answers ?? {};
  }
}
