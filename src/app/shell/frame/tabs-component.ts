/*
 * Keeps the frame's state in step with the router, the app's store and the device: the selected
 * tab, the tab bar, the connection and the open alert. The constructor subscribes to router and
 * store at once, ngOnInit adds network and keyboard when the platform is ready, and ngOnDestroy
 * ends all these subscriptions together. A finished or failed navigation works out tab bar and
 * selected tab anew. An alert goes from the state to initAlertModal, which loads the dialog's
 * code, shows it and closes the alert in the state.
 */
import { type AfterViewInit, Component, Injector, type OnDestroy, type OnInit, inject } from '@angular/core';
import { NavigationEnd, NavigationError, Router } from '@angular/router';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { Subscription } from 'rxjs';
import type { AlertContent } from '../../core/models/screens/alert-content';
import type { User } from '../../core/models/guests/user';
import { type NetworkStatus, keyboardOpen, networkStatus } from '../../core/services/device-status';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { LoggerService } from '../../core/util/logger-service';
import { StatusBannerComponent } from '../../orders/status-banner/status-banner-component';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { SiteLinkDirective } from '../../ui/site-links/site-link-directive';
import { loadAgain } from '../start/start-failure';
import { markStartupStep } from '../start/start-steps';
import { CustomNavbarModule } from './header/custom-navbar-module';

/** A place of the app that the tab bar leads to. */
export interface FrameTab {
  /**
   * Also decides special treatment: "order" starts selected and takes location addresses, while
   * "home" and "account" need a session.
   */
  id: string;
  display: string;
  selected: boolean;
  icon: string;
  /** Address without the leading slash. */
  path: string;
  /** Addresses at which the tab is the selected one. */
  activeRoutes: string[];
}

/** Widest window with a tab bar. */
const TAB_BAR_WIDTH = 1024;

/** A lost connection is told in an alert, so its code must be there by then; the first page doesn't wait for it. */
const ALERT_PRELOAD = 5000;

/**
 * Both are needed before an alert can show: the service opens it and is handed the component
 * class.
 */
const alertParts = () =>
  Promise.all([import('../../ui/alert/alert-service'), import('../../ui/alert/custom-alert-component')]);

/** The frame around every page: site header, offline notice, the page itself, tab bar. */
@Component({
  selector: 'app-tabs',
  imports: [
    CustomNavbarModule,
    IonRouterOutlet,
    SiteLinkDirective,
    StatusBannerComponent,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './tabs-component.html',
  styleUrl: './tabs-component.scss',
  host: { '(window:resize)': 'onResize()', '[class.with-tab-bar]': 'tabBarShown && !isKeyboardOpen' },
})
export class TabsComponent implements OnInit, AfterViewInit, OnDestroy {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly appActions = inject(AppStateActions);
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  private readonly platform = inject(Platform);
  private readonly logger = inject(LoggerService).for('TabsComponent');

  protected readonly isMobileApp = settingsStore.isMobileApp === true;

  tabs: FrameTab[] = [];
  showTabs = false;
  /**
   * In a browser this is true from the start. In the mobile app it holds the tab bar back until
   * the stored settings report a finished onboarding.
   */
  onBoardingComplete = !this.isMobileApp;
  isKeyboardOpen = false;
  isAndroid = false;
  networkStatus?: NetworkStatus;
  authentication: User | null = null;
  hasActiveOrders = false;
  /** The page that could not be fetched. The frame says so itself, since the alert's code may be missing too. */
  protected unloadedAddress?: string;
  protected readonly loadAgain = loadAgain;

  /**
   * A subscription added after unsubscribe ends at once, so an ngOnInit that resumes after the
   * frame is gone leaves no listener behind.
   */
  private readonly subs = new Subscription();
  private alert?: ReturnType<typeof alertParts>;

  constructor() {
    // Comes before the subscriptions, as it makes new tabs with "order" selected and would wipe
    // out an earlier selection.
    this.genTabs();
    this.subs.add(this.appStateSelectors.authentication.subscribe((user) => (this.authentication = user ?? null)));
    this.subs.add(inject(LocalAppStateSelectors).hasActiveOrders.subscribe((has) => (this.hasActiveOrders = has)));
    this.subs.add(
      this.router.events.subscribe((event) => {
        // A cancelled navigation is passed over, so the tabs stay as they were.
        if (!(event instanceof NavigationEnd || event instanceof NavigationError)) return;
        // The next navigation that succeeds clears the address again.
        this.unloadedAddress = event instanceof NavigationError ? event.url : undefined;
        if (event instanceof NavigationError) this.logger.error('A page could not be opened', event.error);
        this.setTabsInView();
        // Takes the router's address after redirects: "/" ends at "/menu" and so selects "order".
        this.selectTab(this.router.url);
      }),
    );
    this.subs.add(
      this.appStateSelectors.mobileAppSettings.subscribe(
        (settings) => (this.onBoardingComplete = !this.isMobileApp || settings?.onboardingComplete === true),
      ),
    );
    this.getAlertState();
  }

  async ngOnInit(): Promise<void> {
    markStartupStep('tabs-init');
    await this.platform.ready();
    markStartupStep('tabs-platform-ready');
    this.isAndroid = this.platform.is('android');
    this.addNetworkListener();
    this.addKeyboardListeners();
  }

  ngAfterViewInit(): void {
    // Runs just before the next paint, so listeners hear of it when the view has been built.
    requestAnimationFrame(() => {
      markStartupStep('main-ui-interactive');
      window.dispatchEvent(new CustomEvent('quorva-main-ui-interactive'));
    });
    setTimeout(() => void this.loadAlert().catch(() => undefined), ALERT_PRELOAD); // the first alert tries again
  }

  ngOnDestroy(): void {
    this.subs.unsubscribe();
  }

  /**
   * Before the first report the status is undefined, which does not count as offline.
   */
  get offline(): boolean {
    return this.networkStatus?.connected === false;
  }

  get tabBarShown(): boolean {
    return this.showTabs && this.onBoardingComplete;
  }

  genTabs(): void {
    const tab = (id: string, display: string, icon: string, path: string, ...activeRoutes: string[]): FrameTab => ({
      ...{ id, display, icon, path, activeRoutes },
      selected: id === 'order',
    });
    this.tabs = [
      tab('home', 'Home', 'nav-home', 'my-rewards', '/order/my-rewards', '/my-rewards'),
      tab('whats-hot', "What's Hot", 'nav-whats-hot', 'whats-hot', '/whats-hot'),
      tab('order', 'Order', 'nav-order', 'menu', '/menu'),
      tab('scan', 'Scan', 'nav-scan', 'account/scan-receipt', '/account/scan-receipt'),
      tab('account', 'Profile', 'nav-profile', 'account/settings', '/account/settings'),
    ];
  }

  /**
   * Compares the whole address, query included: "/account/settings" selects a tab,
   * "/account/settings?force=1" none. For "order" the beginning is enough, so
   * "/location/dayton/menu" and "/locations" select it, too.
   */
  selectTab(address: string): void {
    for (const tab of this.tabs) {
      tab.selected = tab.activeRoutes.includes(address) || (tab.id === 'order' && /^\/(location|menu)/.test(address));
    }
  }

  /**
   * Depends on both width and address, so it runs after navigations and on resize. A window of
   * exactly 1024 pixels still fits; in the mobile app the width does not count.
   */
  setTabsInView(): void {
    const fits = this.isMobileApp || matchMedia(`(max-width: ${TAB_BAR_WIDTH}px)`).matches;
    this.showTabs = fits && !this.routeIncludes(['signup', 'login']);
  }

  routeIncludes(texts: string[]): boolean {
    return texts.some((text) => this.router.url.includes(text));
  }

  onResize(): void {
    this.setTabsInView();
  }

  /**
   * Marks the tab at once, before the page is there. When the navigation ends, selectTab decides
   * again by address: a guest sent from "home" to "/account/dashboard" ends with no tab selected,
   * as no tab lists that address.
   */
  tabClick(tab: FrameTab): void {
    for (const other of this.tabs) other.selected = other === tab;
    this.routeToTab(tab);
  }

  routeToTab(tab: FrameTab): void {
    void this.router.navigateByUrl(this.addressOf(tab));
  }

  /** Guests without a session find their dashboard in place of what belongs to an account. */
  protected addressOf(tab: FrameTab): string {
    const needsSession = tab.id === 'home' || tab.id === 'account';
    return needsSession && !this.authentication ? '/account/dashboard' : `/${tab.path}`;
  }

  /** Alerts are shown here and nowhere else; pages store them in the state. */
  getAlertState(): void {
    this.subs.add(
      this.appStateSelectors.alertContent.subscribe((content) => {
        if (content) void this.initAlertModal(content);
      }),
    );
  }

  async initAlertModal(content: AlertContent): Promise<void> {
    const { once, name } = content;
    // Falsy without "once" or without a name, so such alerts show each time they are raised.
    const seen = once && name && this.appStateSelectors.snapshot.shownModals?.includes(name);
    try {
      // Still passes through the finally block below; without that the state would keep a skipped
      // alert open.
      if (seen) return;
      // Noted before the code loads, so the name counts as shown even if the loading fails.
      if (once && name) this.appActions.shownModal(name);
      const [{ AlertService }, { CustomAlertComponent }] = await this.loadAlert();
      // The service is asked of the injector here, since its class is known only after the import.
      await this.injector.get(AlertService).constructAlertModal(content, CustomAlertComponent);
    } catch (failure) {
      this.logger.error('The alert could not be loaded', failure);
      content.callback?.({ data: undefined, role: 'unavailable' }); // who waits for an answer must not wait for ever
    } finally {
      this.appActions.closeAlertModal();
    }
  }

  /** One promise for all: alerts raised while it loads must keep their order. */
  private loadAlert(): ReturnType<typeof alertParts> {
    // A failed load is forgotten, so the next call imports again, and the error is thrown on so
    // that the present caller learns of it.
    return (this.alert ??= alertParts().catch((failure: unknown) => {
      this.alert = undefined;
      throw failure;
    }));
  }

  addNetworkListener(): void {
    this.subs.add(networkStatus(this.isMobileApp).subscribe((status) => (this.networkStatus = status)));
  }

  addKeyboardListeners(): void {
    // In a browser isKeyboardOpen stays false, and the host's class follows tabBarShown alone.
    if (!this.isMobileApp) return;
    const told = this.platform.is('ios') ? 'before' : 'after';
    this.subs.add(keyboardOpen(told).subscribe((open) => (this.isKeyboardOpen = open)));
  }
}
