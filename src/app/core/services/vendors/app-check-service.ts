import { Injectable, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { settingsStore } from '../../settings/settings-store';
import { LoggerService } from '../../util/logger-service';
import { AppCheck, type FirebaseApp } from './app-check-plugin';

/** Tokens that prove to Firebase that a request comes from the real app. Unused by this brand: no request carries one. */
@Injectable({ providedIn: 'root' })
export class AppCheckService {
  private readonly loggerService = inject(LoggerService).for('AppCheckService');
  private readonly isNative = Capacitor.isNativePlatform();
  private initialization?: Promise<void>;
  private isInitialized = false;

  /** Starts App Check once; every later call gives the first one's outcome. A browser needs the reCAPTCHA site key. */
  initializeWithApp(app: FirebaseApp, siteKey?: string): Promise<void> {
    this.initialization ??= this.initialize(app, siteKey);
    return this.initialization;
  }

  /** The token, or null when there is none to be had. Never fails. */
  async getAppCheckToken(forceRefresh = false): Promise<string | null> {
    try {
      await this.initialization;
    } catch (failure) {
      this.loggerService.error('App Check not initialized, cannot get token:', failure);
      return null;
    }
    if (!this.isInitialized) {
      if (!settingsStore.production) this.loggerService.warn('App Check not initialized');
      return null;
    }
    try {
      return (await AppCheck.getToken({ forceRefresh })).token;
    } catch (failure) {
      this.loggerService.error('Error getting App Check token:', failure);
      return null;
    }
  }

  refreshToken(): Promise<string | null> {
    return this.getAppCheckToken(true);
  }

  async healthCheck(): Promise<boolean> {
    return (await this.getAppCheckToken()) !== null;
  }

  getInitializationStatus(): boolean {
    return this.isInitialized;
  }

  private async initialize(app: FirebaseApp, siteKey?: string): Promise<void> {
    try {
      if (!this.isNative && !siteKey) throw new Error('reCAPTCHA site key is required for web App Check');
      await AppCheck.initialize({ app, siteKey, debug: !settingsStore.production, isTokenAutoRefreshEnabled: true });
      this.isInitialized = true;
      if (!settingsStore.production) this.loggerService.log('App Check initialized');
    } catch (failure) {
      this.loggerService.error('App Check initialization failed:', failure);
      throw failure;
    }
  }
}
