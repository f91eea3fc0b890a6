/*
 * Sends a HEAD request to the API host after each completed navigation, if the settings ask for
 * it. The constructor decides once whether to listen to the router, so the service has to be
 * injected before the first navigation it should report, and later changes to those settings have
 * no effect.
 */
import { PlatformLocation } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';
import { settingsStore } from '../../../core/settings/settings-store';
import { LoggerService } from '../../../core/util/logger-service';
import { withoutApiSegment } from '../../request/addresses';
import { ApiHelper } from '../../request/api-helper';

/** Tells the API's host about every page the guest opens, so that its bot defence knows them. Works from its creation. */
@Injectable({ providedIn: 'root' })
export class CloudflareNotifyService {
  private readonly apiHelper = inject(ApiHelper);
  private readonly router = inject(Router);
  private readonly platformLocation = inject(PlatformLocation);
  private readonly loggerService = inject(LoggerService).for('CloudflareNotifyService');

  constructor() {
    const isServed = settingsStore.isMobileApp || !location.hostname.includes('localhost');
    if (!settingsStore.notifyCloudflareOnRouteChange || !isServed) return;
    const navigations = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
    // Without an argument takeUntilDestroyed needs an injection context, so this call has to stay
    // in the constructor.
    navigations.pipe(takeUntilDestroyed()).subscribe(() => this.notify());
  }

  private notify(): void {
    const url = withoutApiSegment(settingsStore.apiBaseUrl!) + (this.platformLocation.pathname || this.router.url);
    this.apiHelper.quorvaRequest({ method: 'head', url }).subscribe({
      // Handled here because RxJS reports an error without a handler as uncaught.
      error: (failure: unknown) => this.loggerService.error('error notifying cf ', failure),
    });
  }
}
