import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { BehaviorSubject } from 'rxjs';
import { settingsStore } from '../settings/settings-store';
import { failureMessage } from './failures';
import { OffsetDate, offsetText } from './time/offset-date';

/** A promise that is settled from outside. */
export type Deferred<T = unknown> = Promise<T> & {
  resolve: (value?: T | PromiseLike<T>) => void;
  reject: (reason?: unknown) => void;
};

export interface ScrollArea {
  scrollToPoint(x: number, y: number, duration: number): Promise<void>;
}

@Injectable({ providedIn: 'root' })
export class UtilService {
  protected readonly platform = inject(Platform);

  readonly WEB_APP = 'web app';
  readonly IOS_APP = 'ios app';
  readonly ANDROID_APP = 'android app';
  readonly KIOSK_APP = 'kiosk app';

  private readonly isMobileDevice = new BehaviorSubject(true);
  readonly deviceIsMobile = this.isMobileDevice.asObservable();
  private readonly awaitedMarkers = new Set<string>();
  private readonly watchedMarkers = new Set<string>();

  /** A store's time as ISO 8601 text with the store's offset; a stored time in UTC stays as it is. */
  static parseOloDate(value: unknown, offset: number): string | undefined {
    const text = value instanceof OffsetDate ? value.format('YYYYMMDD HH:mm') : String(value);
    const parts = /(\d{1,4})(\d{1,2})(\d{1,2}) (\d{1,2}):(\d{1,2})/.exec(text);
    if (parts) {
      const [, year, month, day, hour, minute] = parts;
      return `${year}-${month}-${day}T${hour}:${minute}:00${offsetText(offset)}`;
    }
    return /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{1,3}Z$/.test(text) ? text : undefined;
  }

  /** Marks a page as busy until its work settles the promise. */
  fakePromise<T = unknown>(): Deferred<T> {
    const { promise, resolve, reject } = deferred<T>();
    return Object.assign(promise, { resolve, reject });
  }

  /** Brings an element to the top of the scroll area; `noOffset` leaves out the small gap above it. */
  scrollElementIntoView(area: ScrollArea, elementId: string, containerId: string, noOffset = false): void {
    // A page that has just changed needs a moment until its elements stand where they stay.
    setTimeout(() => {
      const element = document.getElementById(elementId);
      const container = document.getElementById(containerId);
      if (!element || !container) return;
      const distance = element.getBoundingClientRect().top - container.getBoundingClientRect().top;
      void area.scrollToPoint(0, distance - (noOffset ? 0 : 5), 1000);
    }, 300);
  }

  isIe11(): boolean {
    return !this.platform.is('hybrid') && /MSIE|Trident.*rv:11\./.test(navigator.userAgent);
  }

  /**
   * Whether the page shows its phone layout, told by a marker element that this layout hides. Until the marker is drawn the
   * answer is true; later answers arrive through `deviceIsMobile`.
   */
  isMobile(markerId: string): boolean {
    const isMobile = !settingsStore.canDisableMap || this.testMarker(markerId);
    this.isMobileDevice.next(isMobile);
    return isMobile;
  }

  getPlatform(): string {
    if (!settingsStore.isMobileApp) return settingsStore.isKiosk ? this.KIOSK_APP : this.WEB_APP;
    if (this.platform.is('ios')) return this.IOS_APP;
    return this.platform.is('android') ? this.ANDROID_APP : this.WEB_APP;
  }

  getErrorMessage(error: unknown): string {
    return failureMessage(error);
  }

  extractErrorMessage(error: unknown): string {
    return typeof error === 'string' ? error : this.getErrorMessage(error);
  }

  /** What comes back with a guest from Apple's sign-in page. */
  quorvaAppleState(): string {
    const platform = this.getPlatform().replace('app', '').trim().toLowerCase();
    return JSON.stringify({ platform, redirect_uri: settingsStore.siwaRedirectURI });
  }

  private testMarker(markerId: string): boolean {
    const marker = document.getElementById(markerId);
    if (!marker) {
      this.awaitMarker(markerId);
      return true;
    }
    this.watchMarker(markerId);
    return getComputedStyle(marker).display === 'none';
  }

  private awaitMarker(markerId: string): void {
    if (this.awaitedMarkers.has(markerId)) return;
    this.awaitedMarkers.add(markerId);
    setTimeout(() => {
      this.awaitedMarkers.delete(markerId);
      this.isMobile(markerId);
    }, 500);
  }

  private watchMarker(markerId: string): void {
    if (this.watchedMarkers.has(markerId)) return;
    this.watchedMarkers.add(markerId);
    let pause: ReturnType<typeof setTimeout> | undefined;
    window.addEventListener('resize', () => {
      clearTimeout(pause);
      pause = setTimeout(() => this.isMobile(markerId), 250);
    });
  }
}

function deferred<T>() {
  let resolve!: Deferred<T>['resolve'];
  let reject!: Deferred<T>['reject'];
  const promise = new Promise<T>((onResolve, onReject) => {
    resolve = onResolve as Deferred<T>['resolve'];
    reject = onReject;
  });
  return { promise, resolve, reject };
}
