import { DestroyRef, Injectable, Injector, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { type Observable, filter, take } from 'rxjs';
import { OloOrderingService } from '../../../api/clients/olo-ordering-service';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { EventStateActions } from '../../../core/state/event-state-actions';
import { EventStateSelectors } from '../../../core/state/event-state-selectors';
import { openingQuery } from '../../../core/util/addresses/web-address';
import { failureNumber } from '../../../core/util/failures';
import { LoggerService, logDebugOnly } from '../../../core/util/logger-service';
import type { AnalyticsProviderBase } from './analytics-provider-base';
import { QuorvaFirebaseAnalyticsService } from './quorva-firebase-analytics-service';
import { QuorvaGtmService } from './quorva-gtm-service';

/** The streams of events, and what a provider does with each. */
const OPERATIONS = {
  addedToBasket: 'addedToBasket',
  removedFromBasket: 'removedFromBasket',
  productClicked: 'productClicked',
  productImpressions: 'productImpressions',
  productViewed: 'productViewed',
  checkoutClicked: 'checkoutClicked',
  checkout: 'checkoutConversion',
  confirmation: 'confirmation',
  orderCancelled: 'orderCancelled',
  pageViewed: 'pageViewed',
  accountCreated: 'accountCreated',
  accountLogin: 'accountLogin',
  accountUpdated: 'accountUpdated',
  locationSearched: 'locationSearched',
  storeViewed: 'storeViewed',
  genericTrackingEvent: 'genericTrackingEvent',
  cartViewed: 'cartViewed',
  menuViewed: 'menuViewed',
  discountAdded: 'discountAdded',
  startOrder: 'startOrder',
} as const;

const LISTS = ['addedToBasket', 'removedFromBasket', 'productImpressions'];

/** Milliseconds after which the work that nobody waits for begins. */
const LATER = 2500;

/** The ordering service's number for a referral that it knows, and will not take. */
const REFERRAL_REFUSED = 14;

/**
 * Hands every event of the state to the analytics providers. It also brings the referral of guests who came by a friend's
 * link into their basket.
 */
@Injectable({ providedIn: 'root' })
export class TrackingEventService {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly eventStateSelectors = inject(EventStateSelectors);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly platform = inject(Platform);
  private readonly injector = inject(Injector);
  private readonly destroyRef = inject(DestroyRef);
  private readonly loggerService = inject(LoggerService).for('TrackingEventService');

  private readonly analyticProviders: AnalyticsProviderBase[] = [];
  /** Those that have a provider, or had one that didn't start. */
  private readonly channels = new Set<string>();
  private initialized = false;

  constructor() {
    if (settingsStore.canTrackRWGToken) setTimeout(() => this.initRWGTokenTracking(), LATER);
    if (!settingsStore.disableAnalyticsAutoInit) setTimeout(() => void this.init(), LATER);
  }

  /**
   * Starts the given providers and those that the settings name, one for each channel. One that doesn't start is left out.
   * From then on they get every event, beginning with the last of each kind.
   */
  async init(providers: AnalyticsProviderBase[] = []): Promise<void> {
    const again = this.initialized;
    this.initialized = true;
    await this.platform.ready();
    const added = [...providers, ...this.chosenProviders()].filter(
      ({ channel }) => !this.channels.has(channel) && this.channels.add(channel),
    );
    const started = await Promise.all(added.map((provider) => this.start(provider)));
    this.analyticProviders.push(...added.filter((_, index) => started[index]));

    if (again) {
      return logDebugOnly(
        '(this message will not be shown in production) TrackingEventService init was called more than once! If this was intentional, carry on',
      );
    }
    for (const name of Object.keys(OPERATIONS) as (keyof typeof OPERATIONS)[]) {
      (this.eventStateSelectors[name] as Observable<unknown>)
        .pipe(
          filter((payload) => (LISTS.includes(name) ? Array.isArray(payload) : payload != null)),
          takeUntilDestroyed(this.destroyRef),
        )
        .subscribe((payload) => this.forward(name, payload));
    }
  }

  initRWGTokenTracking(): void {
    this.eventStateActions.setRWGToken(openingQuery().get('rwg_token'));
    this.appStateSelectors.basket
      .pipe(filter(Boolean), take(1), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => void this.handleRWG());
  }

  /** Brings the referral, if there is one, into the open basket. */
  async handleRWG(): Promise<void> {
    const { rwgToken } = this.eventStateSelectors.snapshot;
    const { basket } = this.appStateSelectors.snapshot;
    if (!rwgToken || !basket?.id) return;
    try {
      await this.oloOrderingService.submitBasketReferralCode({ id: basket.id }, rwgToken);
    } catch (failure) {
      this.loggerService.error('referral not taken', failure);
      if (failureNumber(failure) === REFERRAL_REFUSED) this.eventStateActions.setRWGToken(null);
    }
  }

  private forward(name: keyof typeof OPERATIONS, payload: unknown): void {
    if (name === 'checkoutClicked') void this.handleRWG();
    for (const provider of this.analyticProviders) {
      try {
        provider[OPERATIONS[name]](payload as never);
      } catch (failure) {
        this.loggerService.error(`${name} not reported`, failure);
      }
    }
    if (name === 'checkout') this.eventStateActions.setRWGToken(null);
  }

  private async start(provider: AnalyticsProviderBase): Promise<boolean> {
    try {
      await provider.initProvider();
      return provider.hasInitialized();
    } catch (failure) {
      this.loggerService.error(`analytics through ${provider.channel} not started`, failure);
      return false;
    }
  }

  private chosenProviders(): AnalyticsProviderBase[] {
    const { enableGTMTracking, enableFirebaseAnalytics } = settingsStore;
    return [
      ...(enableGTMTracking ? [this.injector.get(QuorvaGtmService)] : []),
      ...(enableFirebaseAnalytics ? [this.injector.get(QuorvaFirebaseAnalyticsService)] : []),
    ];
  }
}
