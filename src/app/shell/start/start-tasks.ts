import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { AppleNamesService } from '../../core/flows/apple-names-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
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
  private readonly appleNamesService = inject(AppleNamesService);
  private readonly customOptionsApiService = inject(CustomOptionsApiService);
  private readonly trackingEventService = inject(TrackingEventService);
  private readonly customAnalyticsService = inject(CustomAnalyticsService);
  private readonly translateService = inject(TranslateService);
  private readonly router = inject(Router);
  private readonly loggerService = inject(LoggerService).for('StartTasks');

  startTracking(): Promise<void> {
    return this.trackingEventService.init([this.customAnalyticsService]);
  }

  loadTagManager(): void {
    const { enableGTMTracking, tagManagerIds } = settingsStore;
    if (enableGTMTracking && Array.isArray(tagManagerIds)) loadTagManager(tagManagerIds);
  }

  loadAdminOptions(): Promise<void> {
    return this.customOptionsApiService.loadOptions();
  }

  restoreNames(): Promise<void> {
    return this.appleNamesService.checkNameForBlank();
  }

  /** Leads signed-in guests without a favourite store to the rest of their profile. */
  askForWholeProfile(): void {
    this.appStateSelectors.punchhUser.subscribe((user) => {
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
