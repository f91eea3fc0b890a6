import { Injectable, type OnDestroy, inject } from '@angular/core';
import { Subscription } from 'rxjs';
import { AccountProfile } from '../../core/models/account-profile';
import type { ParPaymentCard } from '../../core/models/par-payment-card';
import { PunchhUser } from '../../core/models/punchh-user';
import type { UnifiedReward } from '../../core/models/unified-reward';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { SessionIdentity } from '../../core/state/session-identity';
import { CustomAnalyticsService } from '../../shell/services/analytics/custom-analytics-service';
import { ParPaymentApiService } from '../scan-to-pay/par-payment-api-service';
import { type ParPaymentCardEvent, ParPaymentCardEventType } from '../scan-to-pay/par-payment-card-event';
import { ScanCodeService } from '../scan-to-pay/scan-code-service';
import { upf1 } from '../scan-to-pay/scan-constants';
import { isTrue } from '../scan-to-pay/scan-options';
import { validPreferredCard } from './scan-page-rules';
import { ScanSwitchSaver } from './scan-switch-saver';
import { ShownScanCode } from './shown-scan-code';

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
  private readonly scanCodeService = inject(ScanCodeService);
  private readonly sessionIdentity = inject(SessionIdentity);

  isScanToggled = false;
  parPaymentCards: ParPaymentCard[] = [];
  preferredCard: ParPaymentCard | null = null;
  preferredReward: UnifiedReward | null = null;
  /** The first load of cards has ended, with or without them. */
  initialPaymentCardsLoaded = false;

  private readonly session = this.sessionIdentity.current;
  private readonly scanCode = new ShownScanCode(this.scanCodeService);
  private readonly switchSaver = new ScanSwitchSaver(
    (state) => this.persistScanToggleToApi(state),
    () => this.revertScanToggleFromProfile(),
  );
  private readonly subscriptions = new Subscription();
  private isSwitchKnown = false;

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
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
    if (this.isSwitchKnown) this.switchSaver.save(this.isScanToggled); // a switch never read would overwrite the guest's
    this.scanCodeService.cleanup();
  }

  get scanCodeToken(): string | null {
    return this.scanCode.token;
  }

  /** Without a choice, the loyalty code does. */
  get spendsSomething(): boolean {
    return !!this.preferredReward || (!!this.preferredCard && this.isScanToggled);
  }

  /** False once the guest has signed out: what comes now is nobody's. */
  isOwnSession(): boolean {
    return this.session === this.sessionIdentity.current;
  }

  /** For the given card and reward, else for those chosen; a card counts while the switch is on. */
  generateScanCode(cardUuid: string | null = null, reward: UnifiedReward | null = null): Promise<void> {
    const card = this.isScanToggled ? (cardUuid ?? this.preferredCard?.uuid ?? null) : null;
    return this.scanCode.request(card, reward ?? this.preferredReward);
  }

  async loadPaymentCards(): Promise<void> {
    this.keepCards(await this.parPaymentApiService.getCreditCards());
  }

  // --- The switch, which the guest's profile keeps ---

  readScanToggle(): void {
    this.isSwitchKnown = true;
    this.isScanToggled = isTrue(this.profileAnswers()[upf1]);
  }

  setScanToggle(state: boolean): void {
    this.isScanToggled = state;
    this.switchSaver.saveSoon(state);
  }

  /** After a failure: at once, and in place of what still waits to be saved. */
  switchOff(): void {
    this.isScanToggled = false;
    this.switchSaver.save(false);
  }

  async persistScanToggleToApi(state: boolean): Promise<void> {
    if (!this.isOwnSession()) return;
    const profileFieldAnswers = { ...this.profileAnswers(), [upf1]: String(state) };
    await this.appStateActions.updateUser(new AccountProfile({ profileFieldAnswers }));
  }

  revertScanToggleFromProfile(): void {
    this.readScanToggle();
    if (this.spendsSomething) this.generateScanCode().catch(() => null); // logged with the request
  }

  // --- Cards ---

  /** Does what the guest has decided in the dialog of saved cards; whether that dialog is to open again. */
  async handlePaymentResponse({ type, aurusResponse, card }: ParPaymentCardEvent): Promise<boolean> {
    if (type === ParPaymentCardEventType.CardAdded) return this.handleCardAdded(aurusResponse!);
    if (type === ParPaymentCardEventType.CardToRemove) return this.handleCardRemoved(card!);
    await this.handleCardUpdated(card!);
    return false;
  }

  async handleCardAdded({ one_time_token, card_holder_name }: Record<string, any>): Promise<boolean> {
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

  /** Gives the card to pay with. */
  private keepCards(cards: ParPaymentCard[]): ParPaymentCard | null {
    if (!this.isOwnSession()) return null;
    const preferred = validPreferredCard(cards);
    this.localAppStateActions.setParPaymentCards(cards);
    this.localAppStateActions.setPreferredCard(preferred);
    return preferred;
  }

  private payWith(card: ParPaymentCard | null): Promise<void> {
    this.setScanToggle(!!card);
    return this.generateScanCode(card?.uuid);
  }

  /** Read anew each time: other pages change the profile, too. */
  private profileAnswers(): Record<string, string> {
    return new PunchhUser(this.appStateSelectors.snapshot.authentication).profile_field_answers ?? {};
  }
}
