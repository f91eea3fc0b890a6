/*
 * Events become records in the page's data layer, which holds them until a container reads them.
 * The constructor puts the current user id there first; initProvider then loads the containers,
 * picks a builder and begins to follow later changes of guest. Records pass through logEvent,
 * which cleans them, adds the user id where a sign-in or sign-out is reported and keeps failures
 * from the caller.
 */
import { DestroyRef, Injectable, Injector, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { distinctUntilChanged, map, skip } from 'rxjs';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { LoggerService } from '../../../core/util/logger-service';
import { stripEmptyFields } from '../../../core/util/forms/strip-empty-fields';
import { UtilService } from '../../../core/util/util-service';
import type { AnalyticsEventBuilder, OutgoingEvent } from './analytics-event-builder';
import { AnalyticsProviderBase } from './analytics-provider-base';
import { dataLayer, loadTagManager } from './tag-manager';

/** Milliseconds that the page gets for itself before the containers load. */
const LOAD_DELAY = 500;

/** Sends events through the tag manager's data layer. */
@Injectable({ providedIn: 'root' })
export class QuorvaGtmService extends AnalyticsProviderBase {
  override readonly channel = 'gtm';
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly utilService = inject(UtilService);
  private readonly injector = inject(Injector);
  private readonly destroyRef = inject(DestroyRef);
  private readonly loggerService = inject(LoggerService).for('QuorvaGtmService');

  /**
   * Runs as soon as the service is created, ahead of the container scripts that initProvider adds,
   * so the id is in the list before them.
   */
  constructor() {
    super();
    dataLayer().push({ user_id: this.appStateSelectors.snapshot.authentication?.userguid });
  }

  override async initProvider(force = false, builder?: AnalyticsEventBuilder): Promise<boolean> {
    if (this.initialized) return true;
    const { enableGTMTracking, tagManagerIds } = settingsStore;
    // An empty array is enough to start: no container is loaded, yet events still go into the data
    // layer. With force the ids may be missing altogether, hence the second array check below.
    if (!force && !(enableGTMTracking && Array.isArray(tagManagerIds))) return false;
    await new Promise((resolve) => setTimeout(resolve, LOAD_DELAY));
    if (Array.isArray(tagManagerIds)) loadTagManager(tagManagerIds);
    this.eventBuilder = builder ?? (await this.chooseBuilder());
    this.followGuest();
    return (this.initialized = true);
  }

  push(record: OutgoingEvent | null | undefined): void {
    this.logEvent(record);
  }

  override logEvent(record: OutgoingEvent | null | undefined): void {
    if (!record) return;
    try {
      stripEmptyFields(record);
      // The id is added after the stripping, so the key stays in the record even if a logout
      // leaves no guest and its value is undefined. A record without an event name matches
      // nothing.
      if (/login|logout|sign_up/.test(record.event ?? '')) {
        const guest = this.appStateSelectors.snapshot.authentication;
        record['user_id'] = guest?.userguid ?? guest?.userId;
      }
      this.loggerService.debug('Event', record, JSON.stringify(record));
      // The data layer merges records: without this, members of the last e-commerce event would stay.
      if (settingsStore.supportsNullificationOfAnalyticsEcom && record.ecommerce) dataLayer().push({ ecommerce: null });
      // The record itself goes into the list, not a copy, so it shouldn't be changed after this.
      dataLayer().push(record);
    } catch (failure) {
      this.loggerService.error('Event', record, failure);
    }
  }

  /**
   * The first value is skipped because the constructor has pushed an id already. After that, a
   * guest update with the same userguid as the one before adds no record, and signing out pushes
   * undefined.
   */
  private followGuest(): void {
    this.appStateSelectors.authentication
      .pipe(
        skip(1),
        map((guest) => guest?.userguid),
        distinctUntilChanged(),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((user_id) => dataLayer().push({ user_id }));
  }

  private async chooseBuilder(): Promise<AnalyticsEventBuilder> {
    // The tag manager's own setting wins over the general one: "3" here and "4v2" there gives the
    // GA3 builder. So does any value without "4v2", and no setting at all.
    const format = settingsStore.gtmGAVersion ?? settingsStore.gaEventBuilder ?? '3';
    if (format.includes('4v2')) {
      const { GA4v2EventBuilder } = await import('./ga4v2-event-builder');
      return new GA4v2EventBuilder(this.appStateSelectors, 'gtm');
    }
    const { GA3EventBuilder } = await import('./ga3-event-builder');
    const platform = this.utilService.getPlatform();
    if (!settingsStore.isMobileApp) return new GA3EventBuilder(platform);
    // Loaded inside the app alone, so a browser doesn't fetch the native modules. The service's
    // class is known just from here on, which is why it comes from the injector and not from a
    // field.
    const { NativeShellService } = await import('../../../core/flows/native-shell-service');
    const { App } = await import('@capacitor/app');
    const { version } = await App.getInfo();
    return new GA3EventBuilder(platform, this.injector.get(NativeShellService).device?.osVersion, version);
  }
}
