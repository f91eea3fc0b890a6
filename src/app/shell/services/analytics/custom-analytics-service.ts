/*
 * Sends the brand's own tracking events through one underlying provider, picked once when the
 * service is created. Starting up, the readiness check and the final sending are handed to that
 * provider, while the event builder is made here and passed to it at start-up. The s2p methods and
 * the removal of a discount wrap their name and params in a GenericTrackingEvent and pass it to
 * the inherited tracking method. The test event goes through the event state actions instead. The
 * fields build on one another, so their order of declaration matters.
 */
import { Injectable, inject } from '@angular/core';
import type { DiscountAddedEvent } from '../../../core/models/events/discount-added-event';
import { RewardSourceType } from '../../../core/models/enumerations';
import { GenericTrackingEvent } from '../../../core/models/events/generic-tracking-event';
import type { UnifiedReward } from '../../../core/models/loyalty/unified-reward';
import { ProductService } from '../../../core/services/product-service';
import { StoreCurrencyService } from '../../../core/services/store-currency-service';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { EventStateActions } from '../../../core/state/event-state-actions';
import { textAt, valueAt } from '../../../core/util/outside-data';
import type { OutgoingEvent } from './analytics-event-builder';
import { AnalyticsProviderBase } from './analytics-provider-base';
import { CustomAnalyticsEventBuilder } from './custom-analytics-event-builder';
import { QuorvaFirebaseAnalyticsService } from './quorva-firebase-analytics-service';
import { QuorvaGtmService } from './quorva-gtm-service';

/** The brand's analytics: its own events, through Firebase in the phone app and through the tag manager elsewhere. */
@Injectable({ providedIn: 'root' })
export class CustomAnalyticsService extends AnalyticsProviderBase {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly eventStateActions = inject(EventStateActions);
  /**
   * Both the condition and the inject call run while the instance is being constructed, the one
   * phase in which a field may call inject. The choice isn't made again afterwards, and only the
   * chosen provider is requested here.
   */
  private readonly provider: AnalyticsProviderBase = settingsStore.isMobileApp
    ? inject(QuorvaFirebaseAnalyticsService)
    : inject(QuorvaGtmService);
  /**
   * Must stay below provider and above eventBuilder: field initializers run from top to bottom,
   * and the builder's constructor takes this value.
   */
  override readonly channel = this.provider.channel;
  protected override readonly eventBuilder = new CustomAnalyticsEventBuilder(
    this.appStateSelectors,
    this.channel,
    inject(ProductService),
    inject(StoreCurrencyService),
  );

  override initProvider(): Promise<boolean> {
    // The provider gets this service's builder rather than being left to choose one, so
    // initProvider has to be called for it to learn of the brand's events.
    return this.provider.initProvider(true, this.eventBuilder);
  }

  override hasInitialized(): boolean {
    return this.provider.hasInitialized();
  }

  override logEvent(event: OutgoingEvent | null | undefined): void {
    this.provider.logEvent(event);
  }

  /** Goes the way of every event, and so to every provider. */
  sendTestEvent(example: string): void {
    this.eventStateActions.genericEvent(new GenericTrackingEvent({ event: 'test', params: { example } }));
  }

  s2pScreenView(toggle_state: string): void {
    this.report('s2p_screen_view', { toggle_state });
  }

  s2pAddPayment(): void {
    this.report('s2p_add_payment');
  }

  s2pChangeCard(): void {
    this.report('s2p_change_card');
  }

  s2pCardRemove(): void {
    this.report('s2p_card_remove');
  }

  /**
   * The error may have any shape, so its parts are read by key instead of through a type. A
   * userMessage is preferred, and message steps in only when the first read gives null or
   * undefined.
   */
  s2pCardError(error: unknown): void {
    this.report('s2p_card_error', {
      error_message: textAt(error, 'userMessage') ?? textAt(error, 'message'),
      error_code: valueAt(error, 'status'),
      error_type: textAt(error, 'source'),
    });
  }

  s2pDiscountAdd(reward: UnifiedReward): void {
    this.report('s2p_discount_add', rewardParams(reward));
  }

  s2pDiscountRemove(reward: UnifiedReward): void {
    this.report('s2p_discount_remove', rewardParams(reward));
  }

  /** Once the discount is gone, so the bag no longer knows its code. */
  discountRemoved(event: DiscountAddedEvent): void {
    const { discount_amount, discount_name } = event;
    // A missing discount_event leaves this undefined, which counts as a coupon below. With
    // "reward_applied" the type is "rewards" and the id comes from loyalty_value; with
    // "promo_applied" the type is "coupon" and the id comes from discount_id.
    const isReward = event.discount_event?.includes('reward');
    this.report('discount_remove', {
      discount_type: isReward ? 'rewards' : 'coupon',
      discount_amount,
      discount_id: isReward ? event.loyalty_value : event.discount_id,
      discount_name,
    });
  }

  /**
   * Events without details get an empty params object, not undefined.
   */
  private report(event: string, params: Record<string, unknown> = {}): void {
    this.genericTrackingEvent(new GenericTrackingEvent({ event, params }));
  }
}

/**
 * A reward's points stand in the amount field, so a reward with 100 points reports discount_amount
 * 100. Any type other than PURCHASABLE_REWARD is reported as a coupon.
 */
function rewardParams({ type, points, id, name }: UnifiedReward) {
  return {
    discount_type: type === RewardSourceType.PURCHASABLE_REWARD ? 'rewards' : 'coupon',
    discount_amount: points,
    discount_id: id,
    discount_name: name,
  };
}
