/*
 * Shows a guest's loyalty messages and lets the guest follow or dismiss them. A subscription made
 * at construction keeps the profile and its filtered messages up to date, but the first screen is
 * chosen when the page is entered, which also reads the profile if a signed-in guest has none yet.
 * From then on, a new profile or a change of session chooses the screen again. Links go to the
 * browser or, cut down to a path, to the router; a dismissal is stored on the device before the
 * service is told.
 */
import { Component, type OnDestroy, ViewChild, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { combineLatest, distinctUntilChanged, map } from 'rxjs';
import { NativeHttpClient } from '../../api/interceptors/native/native-http-client';
import type { AppMessage } from '../../core/models/loyalty/app-message';
import type { PunchhUser } from '../../core/models/providers/punchh-user';
import { BrowserLauncherService } from '../../core/services/page/browser-launcher-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { apiPath } from '../../core/util/addresses/api-path';
import { LoggerService } from '../../core/util/logger-service';
import { webAddress } from '../../core/util/addresses/web-address';
import { RowPagesDirective } from '../../ui/carousel/row-pages-directive';
import { SeoPageBase } from '../../ui/seo-page-base';
import { currentMessages } from './app-messages';
import { dismissedMessages, rememberDismissed } from './dismissed-messages';

/**
 * With fewer real messages than this, the whole set of samples is added: 3 become 7, while 4 stay
 * 4.
 */
const SAMPLES_BELOW = 4;
/** What stands before the path of a full address, also of one written without its "https://". */
const SITE = /^(https?:\/\/[^/?#]+|[\w-]+(\.[\w-]+)+)/i;
/** Where links lead that guests without a session can't follow. */
const GUEST_PATHS: Record<string, string> = {
  '/home': '/home/guest',
  '/account/settings': '/account/login',
  '/rewards': '/rewards/guest',
};

/** The "What's Hot" tab: what the loyalty programme has to tell this guest, as cards in a row. */
@Component({
  selector: 'whats-hot-component',
  imports: [IonContent, RowPagesDirective],
  templateUrl: './whats-hot-component.html',
  styleUrl: './whats-hot-component.scss',
})
export class WhatsHotComponent extends SeoPageBase implements OnDestroy {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly browserLauncherService = inject(BrowserLauncherService);
  private readonly nativeHttpClient = inject(NativeHttpClient);
  private readonly router = inject(Router);
  private readonly loggerService = inject(LoggerService).for('WhatsHotComponent');

  whatsHot: AppMessage[] = [];
  /** Absent until the page has been shown. */
  screen?: 'waiting' | 'sign-in' | 'empty' | 'messages';
  readonly defaultRoute = '/menu';

  private punchhUser?: PunchhUser | null;
  /**
   * Only signing in or out counts; a session replaced by another one doesn't filter the messages
   * anew.
   */
  private readonly isSignedIn = this.appStateSelectors.authentication.pipe(map(Boolean), distinctUntilChanged());
  /**
   * The first values may come at once, during construction. The fields that showMessagesOf writes
   * must therefore stand above this one, or their initial values would overwrite what it has set.
   */
  private readonly listening = combineLatest([this.appStateSelectors.punchhUser, this.isSignedIn]).subscribe(([user]) =>
    this.showMessagesOf(user),
  );

  @ViewChild(RowPagesDirective) private readonly row?: RowPagesDirective;

  async ionViewDidEnter(): Promise<void> {
    this.chooseScreen();
    if (this.screen === 'waiting') await this.readProfile();
    // Checked before the import, so production doesn't load the samples.
    if (settingsStore.envName === 'prod') return;
    const { SAMPLE_MESSAGES } = await import('./sample-messages');
    // They last until the next profile, which replaces the whole row.
    if (this.whatsHot.length < SAMPLES_BELOW) this.whatsHot = [...this.whatsHot, ...SAMPLE_MESSAGES];
  }

  ngOnDestroy(): void {
    this.listening.unsubscribe();
  }

  /** Pages outside win over our own, whatever their order, except on a kiosk. */
  async orderNowCta({ cta }: AppMessage): Promise<void> {
    const linksOf = (wanted: string) => (cta ?? []).filter(({ type }) => type === wanted).map(({ link }) => link);
    // The first link that webAddress accepts, so an unusable one doesn't block a later one.
    const outside = linksOf('external_web_link').find(webAddress);
    if (outside && !settingsStore.isKiosk) return this.browserLauncherService.launchBrowser(outside);
    // Only the first inside link counts.
    const [inside] = linksOf('internal_web_link');
    try {
      const path = inside && (await this.convertToInternalPath(inside));
      // No link, or one that names just the site, leads to the default route.
      await this.router.navigateByUrl(path || this.defaultRoute);
    } catch (failure) {
      this.loggerService.error('The link of a message was not followed', failure);
    }
  }

  /** Rejects when the store of the guest's bag can't be loaded. */
  async convertToInternalPath(link: string): Promise<string> {
    const [, path, search] = /^([^?#]*)(.*)/.exec(link.trim().replace(SITE, ''))!;
    const { authentication, basket } = this.appStateSelectors.snapshot;
    if (!path) return '';
    if (path === '/') return '/my-rewards';
    // Only the bare menu is tied to the bag's store; deeper paths stay as they are.
    if (path === '/menu' && basket) {
      const store = await this.appStateActions.getLocation(basket.vendorid!, false);
      return `/location/${store!.slug}/menu${search}`;
    }
    // A replaced path drops its search: signed out, "/account/settings?a=1" becomes
    // "/account/login". Signed-in guests keep path and search.
    return (!authentication && GUEST_PATHS[path]) || path + search;
  }

  /**
   * A refusal changes nothing. After a yes the id is stored first, because each new profile is
   * filtered by that list and may still contain the message.
   */
  async dismissCta({ message_id }: AppMessage): Promise<void> {
    const isSure = await this.appStateActions.ask({
      title: 'DISMISS',
      description: "Once you dismiss this message it won't reappear. Dismiss for good?",
      button: 'Dismiss',
      closeButton: 'Go Back',
      cssClass: 'whats-hot-dismiss-modal',
    });
    if (!isSure) return;
    rememberDismissed(this.punchhUser?.email, message_id);
    this.whatsHot = this.whatsHot.filter((message) => message.message_id !== message_id);
    // A new profile would choose the screen, but none comes with a dismissal, so the last message
    // has to do it here.
    if (!this.whatsHot.length) this.screen = 'empty';
    await this.dropMessage(message_id);
  }

  defaultRouting(): void {
    void this.router.navigateByUrl(this.defaultRoute);
  }

  startOrderNow(): void {
    this.defaultRouting();
  }

  login(): void {
    void this.router.navigateByUrl('/account/login');
  }

  createAccount(): void {
    void this.router.navigateByUrl('/account/signup');
  }

  /** Finds the bullets, and the one that tells where the row stands. */
  swiperAccessibilitySupport(): void {
    this.row?.settle();
  }

  /**
   * Without a profile the row becomes empty. The time is taken once per profile, so a message that
   * runs out later stays until the next one comes.
   */
  private showMessagesOf(user: PunchhUser | null | undefined): void {
    this.punchhUser = user;
    const messages: AppMessage[] = user?.balance?.messages ?? [];
    this.whatsHot = currentMessages(messages, dismissedMessages(user?.email), Date.now());
    // Before the first visit there is no screen to correct, and ionViewDidEnter chooses it.
    if (this.screen) this.chooseScreen();
  }

  /**
   * A profile outweighs the session: only without one does the snapshot decide between waiting and
   * the invitation to sign in.
   */
  private chooseScreen(): void {
    if (this.punchhUser) this.screen = this.whatsHot.length ? 'messages' : 'empty';
    else this.screen = this.appStateSelectors.snapshot.authentication ? 'waiting' : 'sign-in';
  }

  /** After a reload the messages are still on their way, or their read has failed. */
  private async readProfile(): Promise<void> {
    await this.appStateActions.getPunchhUser().catch(() => null); // logged with the request
    // The profile may have arrived through the subscription and chosen a screen, which must not be
    // overwritten.
    if (this.screen === 'waiting') this.screen = 'empty';
  }

  /** Nobody waits for the service: on this device the message is gone already. */
  private async dropMessage(id: number): Promise<void> {
    // The message is already stored as dismissed, so without a token the service just isn't told.
    const token = this.appStateSelectors.snapshot.authenticationOauth?.token;
    if (!token) return;
    const url = apiPath`${settingsStore.apiBaseUrl}/punchh/api2/mobile/message_readerships/${id}`;
    const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` };
    const data = JSON.stringify({ client: settingsStore.punchhClientId });
    try {
      const { status } = await this.nativeHttpClient.sendRequest(url, {
        url,
        method: 'delete',
        params: {},
        headers,
        data,
      });
      // An answer can arrive and still be a refusal; throwing sends it to the same log as a failed
      // request.
      if (status >= 400) throw new Error(`Answer ${status}`);
    } catch (failure) {
      this.loggerService.error('*** WHATS HOT DELETE ERROR:', failure);
    }
  }
}
