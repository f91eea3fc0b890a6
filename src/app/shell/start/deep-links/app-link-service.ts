import { Location } from '@angular/common';
import { Injectable, NgZone, inject } from '@angular/core';
import { Router } from '@angular/router';
import { App } from '@capacitor/app';
import { parseAddress } from '../../../api/request/addresses';
import { GenericTrackingEvent } from '../../../core/models/events/generic-tracking-event';
import { BrowserLauncherService } from '../../../core/services/page/browser-launcher-service';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { EventStateActions } from '../../../core/state/event-state-actions';
import { isBrandSite, toUrl } from '../../../core/util/addresses/web-address';
import { tabStorage } from '../../../core/util/browser-storage';
import { LoggerService } from '../../../core/util/logger-service';
import { DialogOpener } from '../../../ui/dialog/dialog-opener';
import { FROM_LINK } from '../../frame/guards/page-of-link';
import { isInApp } from '../../frame/tabs-page-routing-module';
import { deepLinkAddress } from './deep-link-address';

const CODE_PATH = '/DL/';
const CAMPAIGN_PARAMETERS = ['campaign_id', 'campaign', 'utm_source', 'utm_medium', 'utm_term', 'utm_content'];

/** Opens the links to the brand's site that the phone hands to the app. */
@Injectable({ providedIn: 'root' })
export class AppLinkService {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly router = inject(Router);
  private readonly browserLauncherService = inject(BrowserLauncherService);
  private readonly dialogOpener = inject(DialogOpener);
  private readonly ngZone = inject(NgZone);
  private readonly loggerService = inject(LoggerService).for('AppLinkService');

  /** Once for each start of the app. A link that started it is still waiting to be opened. */
  async listenForDeeplinks(): Promise<void> {
    try {
      await App.addListener('appUrlOpen', ({ url }) => this.ngZone.run(() => void this.openLink(url)));
    } catch (failure) {
      this.loggerService.error('links are not listened to', failure);
    }
  }

  async openLink(link: string): Promise<void> {
    this.noteCampaign(parseAddress(link).searchParams);
    await this.follow(link);
  }

  /** Also for links within the app, such as those of a promotion. Closes what lies over the page. */
  async follow(link: string): Promise<void> {
    const url = parseAddress(link);
    if (isOnlyOnSite(url)) return this.browserLauncherService.launchBrowser(link, true);
    this.dialogOpener.leaveAll();
    await this.router.navigateByUrl(this.addressFor(url), { info: FROM_LINK });
  }

  /** A code stands for a page; any other link of the brand's, such as that of a password mail, names it itself. */
  private addressFor({ href, pathname, search, hash }: URL): string {
    if (!isBrandSite(href)) return '/menu';
    if (pathname.startsWith(CODE_PATH)) {
      return deepLinkAddress(pathname.slice(CODE_PATH.length), this.appStateSelectors.snapshot);
    }
    return isInApp(pathname) ? Location.stripTrailingSlash(pathname + search + hash) : '/menu';
  }

  /** Kept for as long as the app runs: a sign-up or an order that follows is credited to the campaign. */
  private noteCampaign(query: URLSearchParams): void {
    const session_id = Number(tabStorage.get('deeplink_session_id')) || Date.now();
    tabStorage.set('deeplink_session_id', String(session_id));
    const values = CAMPAIGN_PARAMETERS.map((name) => [name, query.get(name) ?? 'not set']);
    const params = { ...Object.fromEntries(values), session_id };
    tabStorage.setJson('campaignAnalyticsData', params);
    this.eventStateActions.genericEvent(new GenericTrackingEvent({ event_name: 'deeplink_open', params }));
  }
}

/** The app has no page for it: the brand's site has others, and catering has all of its own but the guests' accounts. */
function isOnlyOnSite({ href, hostname, pathname }: URL): boolean {
  if (!isBrandSite(href) || pathname.startsWith(CODE_PATH)) return false;
  const isForCatering = hostname === toUrl(settingsStore.cateringbaseUrl ?? '')?.hostname;
  if (isForCatering && !pathname.startsWith('/account/')) return true;
  return pathname !== '/' && !isInApp(pathname);
}
