import { Injectable, inject } from '@angular/core';
import { endWith, filter, firstValueFrom, fromEvent, map, take } from 'rxjs';
import { settingsStore } from '../../../core/settings/settings-store';
import { tabStorage } from '../../../core/util/browser-storage';
import { parseAddress } from '../../request/addresses';
import { keepClearance } from './clearance';
import { InAppBrowser } from '../native/in-app-browser';
import { PageAddress } from '../page-address';
import { TurnstileOverlay } from './turnstile-overlay';

const ACTIVE = 'turnstile_active';
const COMPLETE = 'turnstile_complete';
const IN_APP_OPTIONS = 'location=no,clearcache=yes,cleardata=yes,clearsessioncache=yes,footer=no,toolbar=no';

interface Completion {
  success: boolean;
  error?: unknown;
}

/** Obtains clearance from the API's bot defence: one request of a tab solves the challenge, the others share its outcome. */
@Injectable({ providedIn: 'root' })
export class ChallengeSolver {
  private readonly inAppBrowser = inject(InAppBrowser);
  private readonly turnstileOverlay = inject(TurnstileOverlay);
  private readonly pageAddress = inject(PageAddress);

  constructor() {
    tabStorage.remove(ACTIVE); // a reload in the middle of a challenge leaves nobody who would end it
  }

  private get apiHost(): string {
    return parseAddress(settingsStore.apiBaseUrl!).host;
  }

  private get isNative(): boolean {
    return Boolean(settingsStore.isMobileApp && settingsStore.enableNativeHTTP);
  }

  /** Resolves when the request may be sent again. */
  clear(failure: unknown): Promise<void> {
    if (tabStorage.get(ACTIVE)) return this.outcomeOfOther();
    const hasTurnstile = settingsStore.enableCloudflareTurnstile && settingsStore.cloudflareTurnstileSiteKey;
    if (!this.isNative && (location.host !== this.apiHost || !hasTurnstile)) {
      this.redirect();
      return Promise.reject(failure);
    }
    tabStorage.set(ACTIVE, 'true');
    return this.isNative ? this.solveInApp() : this.solveWithTurnstile();
  }

  private async outcomeOfOther(): Promise<void> {
    const { detail } = await firstValueFrom(fromEvent<CustomEvent<Completion>>(window, COMPLETE));
    if (!detail.success) throw detail.error;
  }

  private solveWithTurnstile(): Promise<void> {
    return new Promise((resolve, reject) => {
      const fail = (error: unknown) => {
        this.redirect();
        this.turnstileOverlay.hide();
        this.signal({ success: false, error });
        reject(error);
      };
      const solved = (preClearanceObtained: boolean) => {
        if (preClearanceObtained) {
          this.turnstileOverlay.hide();
          this.signal({ success: true });
          return resolve();
        }
        const error = new Error('Unable to obtain pre-clearance');
        this.signal({ success: false, error });
        reject(error);
      };
      this.turnstileOverlay.show(solved, fail).catch(fail);
    });
  }

  private async solveInApp(): Promise<void> {
    const landingPage = `https://${this.apiHost}/hello`;
    const browser = this.inAppBrowser.open(this.challengePage(landingPage), '_blank', IN_APP_OPTIONS);
    const outcome = browser.loadStarts.pipe(
      map((address) => {
        const { origin, pathname, hash } = new URL(address);
        if (origin + pathname === landingPage) return hash.slice(1);
        return address.includes('cf_fail') ? null : undefined;
      }),
      filter((clearance) => clearance !== undefined),
      endWith(null), // closed by hand
      take(1),
    );
    const clearance = await firstValueFrom(outcome);
    if (clearance === null) {
      const error = new Error('Unable to obtain challenge clearance');
      this.signal({ success: false, error });
      throw error;
    }
    keepClearance(clearance);
    browser.close();
    this.signal({ success: true });
  }

  /** Leaves the app for the API host's challenge page, which sends the guest back here. */
  private redirect(): void {
    tabStorage.remove(ACTIVE);
    this.pageAddress.leaveFor(this.challengePage());
  }

  private challengePage(returnAddress?: string): string {
    return `https://${this.apiHost}/managed-challenge-redirect?url=${this.pageAddress.encoded(returnAddress)}`;
  }

  private signal(detail: Completion): void {
    window.dispatchEvent(new CustomEvent(COMPLETE, { detail }));
    tabStorage.remove(ACTIVE);
  }
}
