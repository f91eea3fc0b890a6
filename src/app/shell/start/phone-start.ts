import { Location } from '@angular/common';
import { Injectable, Injector, NgZone, inject } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import { App } from '@capacitor/app';
import { Keyboard } from '@capacitor/keyboard';
import { PushNotifications } from '@capacitor/push-notifications';
import { StatusBar, Style } from '@capacitor/status-bar';
import { AlertController } from '@ionic/angular/alert-controller';
import { ModalController } from '@ionic/angular/modal-controller';
import { Platform } from '@ionic/angular/platform';
import { filter, first } from 'rxjs';
import { NativeShellService } from '../../core/flows/native-shell-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { isBrandSite } from '../../core/util/addresses/web-address';
import { LoggerService } from '../../core/util/logger-service';
import { PushNotificationService } from '../services/notifications/push-notification-service';
import { AppLinkService } from './deep-links/app-link-service';
import { ForcedUpdateService } from './forced-update-service';
import { markStartupStep } from './start-steps';
import { StartupQueue } from './startup-queue';

/** What only the phone app does at its start. In a browser its plugins refuse, and the app goes on without them. */
@Injectable({ providedIn: 'root' })
export class PhoneStart {
  private readonly nativeShellService = inject(NativeShellService);
  private readonly pushNotificationService = inject(PushNotificationService);
  private readonly appLinkService = inject(AppLinkService);
  private readonly forcedUpdateService = inject(ForcedUpdateService);
  private readonly startupQueue = inject(StartupQueue);
  private readonly modalController = inject(ModalController);
  private readonly alertController = inject(AlertController);
  private readonly platform = inject(Platform);
  private readonly router = inject(Router);
  private readonly location = inject(Location);
  private readonly ngZone = inject(NgZone);
  private readonly injector = inject(Injector);
  private readonly loggerService = inject(LoggerService).for('PhoneStart');

  /** What every deployment does that runs inside a phone's shell. */
  startShell(): void {
    void this.listen();
    void this.dressStatusBar();
    document.addEventListener('click', (event) => this.keepLinkInApp(event));
    this.platform.resume.subscribe(() => {
      PushNotifications.removeAllDeliveredNotifications().catch(noMatter);
      this.forcedUpdateService.remind();
    });
    this.nativeShellService.initializePunchhHeaders();
  }

  /** What the phone app does besides. */
  async startApp(onBoardingComplete: boolean): Promise<void> {
    if (this.pushNotificationService.isAvailable) void this.pushNotificationService.start();
    this.router.events
      .pipe(filter((event) => event instanceof NavigationStart))
      .subscribe(() => Keyboard.hide().catch(noMatter));
    this.startupQueue.deferStartupTask('remote-config-init', () => this.forcedUpdateService.checkVersion());
    await this.openFirstPage(onBoardingComplete ? '/menu' : '/order/app-home');
    this.startupQueue.deferStartupTask('radar-mobile-init', () => this.startRadar());
    // No link interrupts the onboarding; but a new guest's password mail can't wait for the next start.
    this.injector
      .get(AppStateSelectors)
      .mobileAppSettings.pipe(first((settings) => onBoardingComplete || settings?.onboardingComplete === true))
      .subscribe(() => void this.appLinkService.listenForDeeplinks());
  }

  /** Android's back button closes what lies on top, goes back, and at last leaves the app. */
  async goBack(canGoBack: boolean): Promise<void> {
    const onTop = (await this.modalController.getTop()) ?? (await this.alertController.getTop());
    if (onTop) {
      await onTop.dismiss();
      return;
    }
    const drawer = document.querySelector('.c-navbar__drawer.active');
    if (drawer) drawer.querySelector<HTMLElement>('.c-navbar__drawer__close')?.click();
    else if (canGoBack) this.location.back();
    else await App.exitApp();
  }

  private async listen(): Promise<void> {
    try {
      await App.addListener('backButton', ({ canGoBack }) =>
        this.ngZone.run(() =>
          this.goBack(canGoBack).catch((failure: unknown) => this.loggerService.error('back button', failure)),
        ),
      );
    } catch (failure) {
      this.loggerService.error('the phone is not listened to', failure);
    }
  }

  /** Plain links to the brand's sites, also in managed content: like those that the phone hands to the app. */
  private keepLinkInApp(event: MouseEvent): void {
    const link = (event.target as Element).closest<HTMLAnchorElement>('a[href]');
    if (event.defaultPrevented || !link || !isBrandSite(link.href)) return;
    event.preventDefault();
    void this.appLinkService.follow(link.href);
  }

  private async dressStatusBar(): Promise<void> {
    try {
      await StatusBar.setStyle({ style: Style.Light });
      if (!this.platform.is('android')) await StatusBar.setBackgroundColor({ color: '#ffffff' });
    } catch {
      noMatter();
    }
  }

  private async openFirstPage(address: string): Promise<void> {
    markStartupStep('initial-mobile-navigation-start');
    try {
      await this.router.navigateByUrl(address, { replaceUrl: true }); // going back from it leaves the app
      markStartupStep('initial-mobile-navigation-complete');
      requestAnimationFrame(() => this.startupQueue.markInitialInteractive('mobile-navigation-complete-frame'));
      setTimeout(() => this.startupQueue.markInitialInteractive('mobile-navigation-fallback'), 400);
    } catch (failure) {
      this.loggerService.error('errrrr: ', failure);
    }
  }

  private async startRadar(): Promise<void> {
    try {
      const { Radar } = await import('../../core/services/vendors/radar-plugin');
      await Radar.initialize({ publishableKey: settingsStore.radarKey ?? '' });
      markStartupStep('radar-mobile-initialized');
      const { RadarTripService } = await import('../../orders/arrival/radar-trip-service');
      // It hears of arrivals from now on, also of a trip begun before the app was closed; in a browser it has to look.
      void this.injector.get(RadarTripService).resumeTrip();
    } catch (failure) {
      this.loggerService.error('Error initializing Radar mobile:', failure);
    }
  }
}

/** A bar, a keyboard or a list of messages that stays as it is. */
function noMatter(): void {
  return;
}
