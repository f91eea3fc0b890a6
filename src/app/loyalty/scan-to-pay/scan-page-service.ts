import { Injectable, inject } from '@angular/core';
import { combineLatest, firstValueFrom, map } from 'rxjs';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { getsNewScanPage } from './scan-options';

/** Decides which scan page a guest gets: once for each visit, so that it doesn't change under their hands. */
@Injectable({ providedIn: 'root' })
export class ScanPageService {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  private answer: Promise<boolean> | null = null;

  /** Whether the guest gets the new scan-and-pay page. Stays the same until `cleanup`. */
  showNewScanPage(): Promise<boolean> {
    this.answer ??= firstValueFrom(
      combineLatest([this.localAppStateSelectors.adminOptions, this.appStateSelectors.punchhUser]).pipe(
        map(([options, guest]) => getsNewScanPage(options, guest)),
      ),
    );
    return this.answer;
  }

  /** The next visit decides afresh. */
  cleanup(): void {
    this.answer = null;
  }
}
