import { Injectable, Injector, type OnDestroy, inject } from '@angular/core';
import type { DeviceInfo } from '@capacitor/device';
import type { AlertButton } from '@ionic/angular';
import { Platform } from '@ionic/angular/platform';
import { TranslateService } from '@ngx-translate/core';
import { BehaviorSubject, type Subscription, firstValueFrom } from 'rxjs';
import type { AlertContent } from '../models/screens/alert-content';
import { MobileAppSettings } from '../models/screens/mobile-app-settings';
import { BrowserLauncherService } from '../services/page/browser-launcher-service';
import { keyboardOpen } from '../services/device-status';
import { settingsStore } from '../settings/settings-store';
import { AppStateActions } from '../state/actions/app-state-actions';
import { AppStateSelectors } from '../state/app-state-selectors';
import { LoggerService } from '../util/logger-service';
import { compareVersions } from '../util/versions';
import { openPage } from '../util/addresses/web-address';

/** What pages need of the phone around the app. In a browser most of it falls back to what browsers do. */
@Injectable({ providedIn: 'root' })
export class NativeShellService implements OnDestroy {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly browserLauncherService = inject(BrowserLauncherService);
  private readonly translateService = inject(TranslateService);
  private readonly platform = inject(Platform);
  private readonly injector = inject(Injector);
  private readonly loggerService = inject(LoggerService).for('NativeShellService');

  private readonly isInShell = Boolean(settingsStore.isMobileApp && this.platform.is('hybrid'));
  private readonly keyboard = new BehaviorSubject(false);
  private following?: Subscription;

  /** The phone; absent in a browser, and until the phone has answered. */
  device?: DeviceInfo;
  /** Whether the phone's keyboard is open. */
  readonly keyboardOpen = this.keyboard.asObservable();
  /** The installed version is no longer served. */
  updateRequired = false;

  constructor() {
    if (settingsStore.isMobileApp) void this.readDevice();
    if (this.isInShell) this.followKeyboard();
  }

  ngOnDestroy(): void {
    this.killSubs();
  }

  killSubs(): void {
    this.following?.unsubscribe();
    this.keyboard.complete();
  }

  /** Opens a page outside the app: over it in the phone app, in a new tab on the web. */
  launchBrowser(address: string): Promise<void> {
    return this.browserLauncherService.launchBrowser(address, true);
  }

  /**
   * Whether the guest's position may be read; asks for it unless `noPrompt` is set. With `offerSettings`, a guest who once
   * refused may change that in the system's settings.
   */
  async requestLocationPermission(offerSettings = false, noPrompt = false, appDetails = false): Promise<boolean> {
    const { Geolocation } = await import('@capacitor/geolocation');
    const state = (await Geolocation.checkPermissions()).location.toLowerCase();
    if (state.startsWith('prompt')) {
      return !noPrompt && (await Geolocation.requestPermissions()).location === 'granted';
    }
    if (state !== 'denied') return true;
    if (!offerSettings || !(await this.askToGoToSettings('location', appDetails))) return false;
    try {
      await this.waitForResume();
      return (await Geolocation.checkPermissions()).location === 'granted';
    } catch (failure) {
      this.loggerService.error('location permission not read', failure);
      return false;
    }
  }

  /** True when the guest wanted the settings and they opened. */
  async askToGoToSettings(kind: 'location' | 'notification', appDetails = false): Promise<boolean> {
    const agreed = await this.appStateActions.ask({
      title: 'Open In Settings?',
      description: `It looks like you've denied ${kind} services already. Would you like to open system settings to enable ${kind} services?`,
      button: 'Yes',
      closeButton: 'No',
    });
    return agreed && this.openAppSettings(appDetails);
  }

  async openAppSettings(appDetails = false): Promise<boolean> {
    try {
      const { SystemSettings } = await import('./native-plugins');
      const optionAndroid = appDetails ? 'application_details' : 'location';
      return (await SystemSettings.open({ optionIOS: 'app', optionAndroid })).status;
    } catch {
      return false; // a browser has no such settings
    }
  }

  /** Resolves when the guest comes back to the app. */
  async waitForResume(): Promise<void> {
    await firstValueFrom(this.platform.resume);
  }

  compareVersions(a: string, operator: string, b: string): boolean {
    return compareVersions(a, operator, b);
  }

  /** Keeps the phone's id and user agent as the loyalty service wants them with its requests. */
  initializePunchhHeaders(): void {
    if (settingsStore.punchh) this.keepDeviceHeaders('initializePunchhHeaders');
  }

  initializeParHeaders(): void {
    if (settingsStore.par) this.keepDeviceHeaders('initializeParHeaders');
  }

  /** Tells the guest that this version is no longer served, and leads them to the app's store page. */
  async notifyForcedUpdate(): Promise<void> {
    const text = (name: string) => this.translateService.instant(`Alert_Action.forced_update.${name}`);
    const agreed = await this.appStateActions.ask({
      title: text('title'),
      description: text('description'),
      button: text('buttonLabel'),
      backdropDismiss: false,
    });
    if (agreed) await this.browserLauncherService.launchBrowser(this.storePage());
  }

  /** Invites a guest of the web site into the phone app, or to its store page where it isn't installed. */
  async askAboutApp(): Promise<void> {
    const agreed = await this.appStateActions.ask({
      title: 'HEY!',
      description: 'Would you like to open the app?',
      button: 'Yes',
      closeButton: 'No',
      name: 'suggest-app',
      once: true,
    });
    if (!agreed) return this.appStateActions.setDeclinedToOpenApp(true);
    setTimeout(() => openPage(this.storePage()), 50);
    window.location.href = `${settingsStore.apiClientId}://`;
  }

  /** Whether this is an iPhone without a home button. */
  determineIosVersion(): boolean {
    const model = this.device?.model ?? '';
    if (!this.isInShell || this.device?.platform !== 'ios' || !/iphone/i.test(model)) return false;
    return parseInt(model.replace('iPhone', '').slice(0, 2), 10) >= 11 || /iPhone10,[36]/.test(model);
  }

  /** Shows the content in the system's own dialog; tells how it closed, or null when it couldn't open. */
  async constructSystemAlert(content: AlertContent): Promise<string | null> {
    const { AlertController } = await import('@ionic/angular/alert-controller');
    const confirm: AlertButton = { text: content.button ?? 'OK', role: 'true' };
    const cancel: AlertButton = { text: content.closeButton ?? '', role: 'false', cssClass: 'secondary' };
    try {
      const alert = await this.injector.get(AlertController).create({
        header: content.title ?? '',
        message: String(content.description?.[0] ?? ''),
        backdropDismiss: content.backdropDismiss,
        buttons: content.hasCloseButton ? [cancel, confirm] : [confirm],
      });
      await alert.present();
      const { role } = await alert.onDidDismiss();
      const confirmed = role === (content.cancelTriggersCallback ? 'false' : 'true');
      if (confirmed) this.appStateActions.confirmAlert();
      this.appStateActions.closeAlertModal();
      content.callback?.(confirmed);
      return `Closed with: ${confirmed || role}`;
    } catch (failure) {
      this.loggerService.error('system alert not shown', failure);
      return null;
    }
  }

  private storePage(): string {
    return (this.platform.is('ios') ? settingsStore.iosAppLink : settingsStore.androidAppLink) ?? '';
  }

  private async readDevice(): Promise<void> {
    try {
      const { Device } = await import('@capacitor/device');
      this.device = await Device.getInfo();
    } catch (failure) {
      this.loggerService.error('device not read', failure);
    }
  }

  private followKeyboard(): void {
    this.following = keyboardOpen('before').subscribe((isOpen) => {
      this.keyboard.next(isOpen);
      if (isOpen && this.device?.platform === 'ios') this.showFocusedField();
    });
  }

  /** iOS leaves the field behind the keyboard, which needs a moment to open. */
  private showFocusedField(): void {
    const field = document.activeElement;
    setTimeout(() => field?.scrollIntoView({ behavior: 'smooth', block: 'center' }), 800);
  }

  private keepDeviceHeaders(operation: string): void {
    void this.keepDeviceHeader(operation, 'getDeviceId', 'punchhDeviceId');
    void this.keepDeviceHeader(operation, 'getUserAgent', 'punchhUserAgent');
  }

  private async keepDeviceHeader(
    operation: string,
    reading: 'getDeviceId' | 'getUserAgent',
    field: 'punchhDeviceId' | 'punchhUserAgent',
  ): Promise<void> {
    try {
      const { PunchhHelper, hasPlugin } = await import('./native-plugins');
      if (!hasPlugin('PunchhHelper')) return;
      const { value } = await PunchhHelper[reading]();
      if (!value) return this.loggerService.log(`${operation}.${reading}: no value returned!`);
      // Read now: the other answer may have come in between.
      const settings = this.appStateSelectors.snapshot.mobileAppSettings;
      this.appStateActions.setMobileAppSettings(new MobileAppSettings({ ...settings, [field]: value }));
    } catch (failure) {
      this.loggerService.error(`${operation}.${reading} ERROR`, failure);
    }
  }
}
