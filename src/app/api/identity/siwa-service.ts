import { Injectable, inject } from '@angular/core';
import type { SignInWithApplePlugin } from '@capacitor-community/apple-sign-in';
import { Capacitor, registerPlugin } from '@capacitor/core';
import { TemplateService } from '../../core/services/page/template-service';
import { settingsStore } from '../../core/settings/settings-store';
import { LoggerService } from '../../core/util/logger-service';
import { compareVersions } from '../../core/util/versions';

/** Apple's answer on the web; `user` comes with the guest's first sign-in only. */
export interface WebAppleAnswer {
  authorization: { code: string; id_token: string; state: string };
  user?: { email: string; name: { firstName: string; lastName: string } };
}

/** The phone's answer; address and name come with the guest's first sign-in only. */
export interface NativeAppleAnswer {
  identityToken: string;
  authorizationCode: string;
  email?: string;
  fullName?: { givenName: string; familyName: string };
}

interface AppleLibrary {
  auth: { init(options: Record<string, unknown>): void; signIn(): Promise<WebAppleAnswer> };
}

const SCOPES = 'name email';
const appleSignIn = registerPlugin<SignInWithApplePlugin>('SignInWithApple');

/** Sign in with Apple: natively on iPhones, in Apple's pop-up on the web. */
@Injectable({ providedIn: 'root' })
export class SiwaService {
  private readonly templateService = inject(TemplateService);
  private readonly loggerService = inject(LoggerService).for('SiwaService');

  /** Whether this device can sign in with Apple. On the web that loads and prepares Apple's library. */
  initSIWA(): Promise<boolean> {
    return this.init();
  }

  async init(): Promise<boolean> {
    const { Device } = await import('@capacitor/device');
    const { platform, osVersion } = await Device.getInfo();
    if (!this.library) {
      if (settingsStore.isMobileApp) {
        const isFit = platform.toLowerCase() === 'ios' && compareVersions(osVersion, '>=', '13.0.0');
        return isFit && Capacitor.isPluginAvailable('SignInWithApple');
      }
      const { siwaJSLibrary } = settingsStore;
      if (!siwaJSLibrary || !(await this.templateService.loadScript(siwaJSLibrary)).loaded) return false;
    }
    this.webAppleInit();
    return true;
  }

  webAppleInit(): void {
    this.library?.auth.init({
      clientId: settingsStore.siwaWebClientId,
      scope: SCOPES,
      redirectURI: settingsStore.siwaRedirectURI,
      state: this.quorvaAppleState(),
      nonce: crypto.randomUUID(),
      usePopup: true,
    });
  }

  /** Apple hands this text back; the server reads from it where the sign-in began. */
  quorvaAppleState(): string {
    return JSON.stringify({
      platform: settingsStore.isMobileApp ? 'ios' : 'web',
      redirect_uri: settingsStore.siwaRedirectURI,
    });
  }

  async nativeSignIn(): Promise<NativeAppleAnswer> {
    try {
      const { siwaWebClientId: clientId = '', siwaRedirectURI: redirectURI = '' } = settingsStore;
      const { response } = await appleSignIn.authorize({ clientId, redirectURI, scopes: SCOPES });
      const { identityToken, authorizationCode, email, givenName, familyName } = response;
      return {
        identityToken,
        authorizationCode,
        email: email ?? '',
        fullName: { givenName: givenName ?? '', familyName: familyName ?? '' },
      };
    } catch (failure) {
      this.loggerService.error('sign in with Apple failed: ', failure);
      throw failure;
    }
  }

  async webSignIn(): Promise<WebAppleAnswer> {
    if (!this.library) throw new Error('Sign in with Apple is not available');
    return this.library.auth.signIn();
  }

  compareVersions(a: string, operator: string, b: string): boolean {
    return compareVersions(a, operator, b);
  }

  private get library(): AppleLibrary | undefined {
    return (window as { AppleID?: AppleLibrary }).AppleID;
  }
}
