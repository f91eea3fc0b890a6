/*
 * Draws the Ionic frame around the router outlet and sets the start of the app going. The
 * constructor subscribes to router, state and window events and queues the first tasks;
 * `initializeApp` goes on once the platform is ready, loading kiosk and phone code only where it
 * applies. Queued tasks are names of `StartTasks` methods, which `run` imports when the queue
 * calls them. `leaveOrder` and `rememberWay` share `leftOrder`, so that an order being left isn't
 * stored as the way back.
 */
import { CUSTOM_ELEMENTS_SCHEMA, Component, Injector, NgZone, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router, RoutesRecognized } from '@angular/router';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { Platform } from '@ionic/angular/platform';
import { filter, fromEvent, pairwise } from 'rxjs';
import { hasPhoneShell } from '../../core/flows/phone-shell';
import { PaintService } from '../../core/services/page/paint-service';
import { SeoService } from '../../core/services/page/seo-service';
import { storedTrip } from '../../core/services/vendors/stored-trip';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { showsOrder } from '../../core/util/addresses/order-pages';
import type { StartTasks } from './start-tasks';
import { markStartupStep } from './start-steps';
import { StartupQueue } from './startup-queue';

/**
 * One hundredth of the window's height as a CSS length: a window 800 pixels high gives `8px`, so
 * 100 times the variable fills it.
 */
const noteHeight = () =>
  document.documentElement.style.setProperty('--crossplatform-vh', `${window.innerHeight / 100}px`);

/** The root of every page. It starts what the app needs: at once, when the device is ready, or when the guest can order. */
@Component({
  selector: 'app-root',
  imports: [IonRouterOutlet],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: `<ion-app
    class="ion-page md"
    [class.kiosk]="isKiosk"
    [class.mobile-app]="isMobileApp && onBoardingComplete"
  >
    <ion-router-outlet [animated]="isMobileApp" />
  </ion-app>`,
})
export class AppComponent {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly paintService = inject(PaintService);
  private readonly seoService = inject(SeoService);
  private readonly startupQueue = inject(StartupQueue);
  private readonly router = inject(Router);
  private readonly platform = inject(Platform);
  private readonly injector = inject(Injector);
  private readonly zone = inject(NgZone);

  /**
   * Read once, when the component is created: the settings must be filled by then, and a missing
   * one counts as false.
   */
  protected readonly isMobileApp = settingsStore.isMobileApp === true;
  protected readonly isKiosk = settingsStore.isKiosk === true;
  private readonly requireOnBoarding = this.isMobileApp && settingsStore.requireOnBoarding === true;
  /**
   * True from the start where no on-boarding is required; otherwise false until the stored
   * settings say it is complete. The template holds back the `mobile-app` class until then.
   */
  protected onBoardingComplete = !this.requireOnBoarding;
  /**
   * Set only while `leaveOrder` is navigating away; undefined at other times.
   */
  private leftOrder?: string;
  private hasMarkedFirstNavigationEnd = false;

  constructor() {
    markStartupStep('app-component-ctor-start');
    // In the phone app this event is the one signal that this class passes to the queue; on the
    // web the end of the first navigation gives one too.
    fromEvent(window, 'quorva-main-ui-interactive')
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.startupQueue.markInitialInteractive('tabs-event'));
    if (this.requireOnBoarding) {
      this.appStateSelectors.mobileAppSettings
        .pipe(takeUntilDestroyed())
        .subscribe((settings) => (this.onBoardingComplete = settings?.onboardingComplete === true));
    }
    // Has to be called from the constructor, since `takeUntilDestroyed()` without an argument
    // needs an injection context.
    this.rememberWay();
    this.appStateSelectors.guestChanged.pipe(takeUntilDestroyed()).subscribe(() => this.leaveOrder());
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd),
        takeUntilDestroyed(),
      )
      .subscribe((event) => this.pageChanged(event));

    // Queued before `initializeApp` is called, so these names come ahead of those that wait for
    // the platform.
    this.deferStartupTask('tracking-init', 'startTracking');
    if (!this.isMobileApp) this.deferStartupTask('gtm-init', 'loadTagManager');
    this.deferStartupTask('cms-options-load', 'loadAdminOptions');
    this.deferStartupTask('debug-are-you-here-modal', 'showAreYouHere');
    void this.initializeApp();
    markStartupStep('app-component-ctor-end');
  }

  private async initializeApp(): Promise<void> {
    await this.platform.ready();
    markStartupStep('platform-ready');
    if (settingsStore.requireCompleteProfile) this.deferStartupTask('complete-profile', 'askForWholeProfile');
    // Looks at the state as it is now: a guest who signs in later doesn't get this task queued.
    if (this.appStateSelectors.snapshot.authentication) this.deferStartupTask('name-restore', 'restoreNames');
    this.deferStartupTask('banner-timers', 'resumeBannerTimers');
    if (settingsStore.useCustomKioskKeyboard) {
      const { KioskKeyboardService } = await import('../services/kiosk/kiosk-keyboard-service');
      this.injector.get(KioskKeyboardService).initializeKioskKeyboard();
    }
    if (this.isKiosk) {
      const { KioskStart } = await import('./kiosk-start');
      this.injector.get(KioskStart).start();
    }
    // Where only `hasPhoneShell` holds, the shell is started but `startApp` is not, and the web
    // branch below runs as well.
    if (this.isMobileApp || hasPhoneShell(this.platform)) {
      (await import('@ionic/core/components/ion-app.js')).defineCustomElement();
      const phoneStart = this.injector.get((await import('./phone-start')).PhoneStart);
      phoneStart.startShell();
      if (this.isMobileApp) await phoneStart.startApp(this.onBoardingComplete);
    }
    if (!this.isMobileApp) {
      // Nobody without a trip under way is asked for their position, nor for the download.
      this.startupQueue.deferStartupTask('radar-web-init', async () => {
        // The trip is looked up when the queue runs the task, not when it is queued.
        if (storedTrip()) await this.run('startRadar');
      });
    }
  }

  /** Where the guest goes back to after signing in: the page before, unless that was part of signing in. */
  private rememberWay(): void {
    // `RoutesRecognized` comes before the guards and before the new page is shown, so the way back
    // is already set when a sign-in page opens. `pairwise` stays silent until the second
    // navigation, when there is a page before.
    this.router.events
      .pipe(
        filter((event) => event instanceof RoutesRecognized),
        pairwise(),
        takeUntilDestroyed(),
      )
      .subscribe(([{ urlAfterRedirects: before }]) => {
        if (!/^\/(account|oauth)/.test(before) && before !== this.leftOrder) this.appStateActions.setRedirect(before);
      });
  }

  /** An order neither stays on screen for the next guest, nor is it their way back. */
  private leaveOrder(): void {
    const { url } = this.router;
    // The confirmation stays while the session's last order is known; the comparison is exact, so
    // an address with a query doesn't count.
    const isKept = url === '/order/confirmation' && !!this.appStateSelectors.snapshot.lastSessionOrder;
    if (!showsOrder(url) || isKept) return;
    // Must be set before navigating: the router reports the recognized route during the call, and
    // `rememberWay` compares the address then.
    this.leftOrder = url;
    // Replaces the history entry, so going back doesn't reopen the order. `finally` clears the
    // mark even if the navigation fails, and the same address can be remembered again later.
    void this.router.navigateByUrl('/', { replaceUrl: true }).finally(() => (this.leftOrder = undefined));
  }

  private pageChanged({ urlAfterRedirects }: NavigationEnd): void {
    if (!this.hasMarkedFirstNavigationEnd) {
      this.hasMarkedFirstNavigationEnd = true;
      // For example, `/oauth/callback?code=abc` is marked as `/oauth/callback`.
      const [url] = urlAfterRedirects.split(/[?#]/); // the query of some links holds a secret
      markStartupStep('first-navigation-end', { url });
      if (!this.isMobileApp) this.startupQueue.markInitialInteractive('first-navigation-end-web');
    }
    this.seoService.updateOpenGraphData();
    // A system dialog isn't part of the page that opened it, and would stay.
    if (this.appStateSelectors.snapshot.openAlert) void document.querySelector('ion-alert')?.dismiss();
    // Once the page is painted: before, the browser would have to lay it out twice.
    this.zone.runOutsideAngular(() => void this.paintService.painted().then(noteHeight));
  }

  /**
   * `name` is the label in the queue, `task` the method to call; the compiler checks the latter
   * against `StartTasks`.
   */
  private deferStartupTask(name: string, task: keyof StartTasks): void {
    this.startupQueue.deferStartupTask(name, () => this.run(task));
  }

  /** The tasks come in a download of their own, after the first screen. */
  private async run(task: keyof StartTasks): Promise<void> {
    // The module loader keeps the file, so later tasks don't download it again.
    const { StartTasks } = await import('./start-tasks');
    await this.injector.get(StartTasks)[task]();
  }
}
