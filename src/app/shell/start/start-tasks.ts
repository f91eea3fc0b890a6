/*
 * Gathers separate jobs of the start; none of the methods calls another, so a caller may run them
 * in whatever order it likes. Three of them fetch their service with a dynamic import and then
 * take it from the injector, so that code is loaded only when the job gets that far. Settings
 * decide about the tag manager and the debug question, while state streams decide about the banner
 * timers and the profile page. A rejected job passes its failure to the caller, except
 * `startRadar`, which logs it.
 */
import { Injectable, Injector, inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { LoggerService } from '../../core/util/logger-service';
import { CustomOptionsApiService } from '../services/admin-options-service';
import { CustomAnalyticsService } from '../services/analytics/custom-analytics-service';
import { loadTagManager } from '../services/analytics/tag-manager';
import { TrackingEventService } from '../services/analytics/tracking-event-service';

/** Work of the start that no first screen waits for. */
@Injectable({ providedIn: 'root' })
export class StartTasks {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  private readonly customOptionsApiService = inject(CustomOptionsApiService);
  private readonly trackingEventService = inject(TrackingEventService);
  private readonly customAnalyticsService = inject(CustomAnalyticsService);
  private readonly translateService = inject(TranslateService);
  private readonly router = inject(Router);
  private readonly injector = inject(Injector);
  private readonly loggerService = inject(LoggerService).for('StartTasks');

  startTracking(): Promise<void> {
    return this.trackingEventService.init([this.customAnalyticsService]);
  }

  loadTagManager(): void {
    // Both conditions must hold: tracking is switched on and the ids are a list. The call after
    // them goes to the imported function of the same name, not back to this method.
    const { enableGTMTracking, tagManagerIds } = settingsStore;
    if (enableGTMTracking && Array.isArray(tagManagerIds)) loadTagManager(tagManagerIds);
  }

  loadAdminOptions(): Promise<void> {
    return this.customOptionsApiService.loadOptions();
  }

  async restoreNames(): Promise<void> {
    // The class arrives with this import, so it can't be a field like the services above; a static
    // import for `inject` would pull its code into the start.
    const { AppleNamesService } = await import('../../core/flows/apple-names-service');
    return this.injector.get(AppleNamesService).checkNameForBlank();
  }

  /** Orders under way keep the time in the status banner that they had before the reload. */
  async resumeBannerTimers(): Promise<void> {
    // Takes the first value of the stream and lets go of it; orders that become active later don't
    // bring this method back. Without active orders the banner's code isn't fetched.
    if (!(await firstValueFrom(this.localAppStateSelectors.hasActiveOrders))) return;
    const { StatusBannerService } = await import('../../orders/status-banner/status-banner-service');
    this.injector.get(StatusBannerService).resumeTimers();
  }

  /** A dine-in guest may have been on the way when the page was left. */
  async startRadar(): Promise<void> {
    // The order matters: the trip service is loaded and created only after `initialize` has
    // resolved. If an import or the initialization fails, the failure is logged and no trip is
    // resumed.
    try {
      const { Radar } = await import('../../core/services/vendors/radar-plugin');
      await Radar.initialize({ publishableKey: settingsStore.radarKey ?? '' });
      const { RadarTripService } = await import('../../orders/arrival/radar-trip-service');
      void this.injector.get(RadarTripService).resumeTrip();
    } catch (failure) {
      this.loggerService.error('Error initializing Radar: ', failure);
    }
  }

  /** Leads signed-in guests without a favourite store to the rest of their profile. */
  askForWholeProfile(): void {
    this.appStateSelectors.punchhUser.subscribe((user) => {
      // Runs for each user that the stream emits, against the address at that moment. An absent
      // list and `[]` both count as no favourite and lead to the settings page, while `[7]` stays
      // put. Guests on a sign-up or sign-in page are left there.
      if (!user || user.favourite_location_ids?.length || /signup|signin/.test(this.router.url)) return;
      void this.router.navigate(['/account/settings'], { queryParams: { force: 'complete-profile' } });
    });
  }

  /** Shows the question that dine-in guests get on arrival, for looking at it without an order. */
  showAreYouHere(): void {
    if (!settingsStore.debugLaunchAreYouHereModal) return;
    const vendorId = settingsStore.debugAreYouHereVendorId?.trim();
    if (!vendorId) {
      this.loggerService.warn(
        '[debug] debugLaunchAreYouHereModal is true but debugAreYouHereVendorId is empty — set a vendor GUID in environment',
      );
      return;
    }
    // Called inside the timer below, so the texts are looked up when the question opens; `instant`
    // doesn't wait for a translation that is still loading. The name built there matters too:
    // `CustomAlertComponent` cuts the store's id out of it, so ` 1001 ` is trimmed and becomes
    // `are-you-here-1001`.
    const text = (name: string) => this.translateService.instant(`Alert_Action.are_you_here.${name}`);
    setTimeout(() => {
      this.loggerService.log('[debug] Opening Are You Here modal for vendor', vendorId);
      void this.appStateActions.ask({
        title: text('title'),
        description: text('description'),
        button: text('buttonLabel'),
        closeButton: text('closeButton'),
        name: `are-you-here-${vendorId}`,
      });
    }, 600);
  }
}
