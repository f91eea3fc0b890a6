/*
 * Starting and sending are two separate paths here. initProvider checks the settings, waits for
 * the platform, switches the service on, picks an event builder and then keeps the user id in step
 * with the signed-in guest. logEvent hands each event to send, which cleans, logs and forwards it
 * without making the caller wait. A start that fails leaves the inherited initialized flag unset,
 * so a later call can try again.
 */
import { DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { distinctUntilChanged, map } from 'rxjs';
import { FirebaseAnalytics } from '../../../core/services/vendors/firebase-analytics-plugin';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { LoggerService, logDebugOnly } from '../../../core/util/logger-service';
import { stripEmptyFields } from '../../../core/util/forms/strip-empty-fields';
import type { AnalyticsEventBuilder, OutgoingEvent } from './analytics-event-builder';
import { AnalyticsProviderBase } from './analytics-provider-base';

const DEBUG_ONLY = '(this message will not be shown in production)';

/** Sends events through Firebase Analytics: the phone's own, or its web version. */
@Injectable({ providedIn: 'root' })
export class QuorvaFirebaseAnalyticsService extends AnalyticsProviderBase {
  override readonly channel = 'firebase';
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly platform = inject(Platform);
  private readonly destroyRef = inject(DestroyRef);
  private readonly loggerService = inject(LoggerService).for('QuorvaFirebaseAnalyticsService');

  override async initProvider(force = false, builder?: AnalyticsEventBuilder): Promise<boolean> {
    if (this.initialized) return true;
    const { enableFirebaseAnalytics, firebaseInitOptions, isMobileApp } = settingsStore;
    // In a browser the init options are required as well: the feature switched on without them
    // ends here, while the mobile app goes on. With force, neither is checked.
    if (!force && !(enableFirebaseAnalytics && (isMobileApp || firebaseInitOptions))) return false;
    await this.platform.ready();
    if (!(await this.enable())) return false;
    this.eventBuilder = builder ?? (await this.chooseBuilder());
    // Other changes to the guest's record repeat nothing, since userguids are what is compared;
    // signing out does count, as a change to undefined. The DestroyRef is passed in because after
    // an await there is no injection context left to find it in.
    this.appStateSelectors.authentication
      .pipe(
        map((guest) => guest?.userguid),
        distinctUntilChanged(),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((userId) => this.setUserId(userId));
    return (this.initialized = true);
  }

  override logEvent(event: OutgoingEvent | null | undefined): void {
    if (event) void this.send(event.name!, event.params ?? {});
  }

  private async send(name: string, params: OutgoingEvent): Promise<void> {
    // Nobody awaits this promise, so a failure that escaped the catch would surface as an
    // unhandled rejection.
    try {
      stripEmptyFields(params);
      // The pattern isn't anchored, so it matches anywhere in a name. For these events the id is
      // read afresh from the snapshot and set ahead of the event.
      if (/logout|sign_out|login|sign_up/.test(name)) {
        this.setUserId(this.appStateSelectors.snapshot.authentication?.userguid);
      }
      this.loggerService.debug('Event', name, JSON.stringify(params));
      await FirebaseAnalytics.logEvent({ name, params });
    } catch (failure) {
      this.loggerService.error('Error logging event', name, failure);
      logDebugOnly(`${DEBUG_ONLY}... error logging `, name, ' to firebase: ', failure);
    }
  }

  private setUserId(userId: string | undefined): void {
    FirebaseAnalytics.setUserId({ userId: userId ?? null }).catch(() => {
      // the events still count, for a guest unknown
    });
  }

  /** In a browser the service has to be told first whose events it gets. */
  private async enable(): Promise<boolean> {
    // Kept as functions so that attempt makes the call inside its own try, and so that enabling
    // can be run a second time.
    const enable = () => FirebaseAnalytics.setEnabled({ enabled: true });
    const initialize = () => FirebaseAnalytics.initializeFirebase(settingsStore.firebaseInitOptions ?? {});
    if (await attempt(enable, 'failed to enable() Firebase Analytics for web: ')) return true;
    // Initializing with web options is the browser's remedy; in the app a failed first try is
    // final.
    if (settingsStore.isMobileApp) return false;
    if (!(await attempt(initialize, 'failed to init Firebase Analytics for web: '))) return false;
    logDebugOnly(
      `${DEBUG_ONLY} success re-trying to initialize Firebase Analtics for web - will re-try to enable()`, // sic
    );
    if (!(await attempt(enable, 'failed again to enable() Firebase Analytics for web: '))) return false;
    logDebugOnly(`${DEBUG_ONLY} enabled Firebase Analytics for web`);
    return true;
  }

  /**
   * The builders are imported on demand, so just the chosen one is loaded. Without a setting that
   * contains "4v2" it is GA4EventBuilder.
   */
  private async chooseBuilder(): Promise<AnalyticsEventBuilder> {
    if (settingsStore.gaEventBuilder?.includes('4v2')) {
      const { GA4v2EventBuilder } = await import('./ga4v2-event-builder');
      return new GA4v2EventBuilder(this.appStateSelectors, 'firebase');
    }
    return new (await import('./ga4-event-builder')).GA4EventBuilder();
  }
}

/**
 * Turns a throw or a rejection into false, which lets enable go through its steps without a try
 * around each.
 */
async function attempt(work: () => Promise<void>, complaint: string): Promise<boolean> {
  try {
    await work();
    return true;
  } catch (failure) {
    logDebugOnly(`${DEBUG_ONLY} ${complaint}`, failure);
    return false;
  }
}
