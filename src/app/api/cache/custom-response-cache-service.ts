import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { distinctUntilChanged, map, skip } from 'rxjs';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { ResponseCacheService } from './response-cache-service';

/** The brand's cache: another guest never gets an answer that was kept for the one before. */
@Injectable({ providedIn: 'root' })
export class CustomResponseCacheService extends ResponseCacheService {
  constructor() {
    super();
    const guest = inject(AppStateSelectors).authentication.pipe(map((user) => user?.userguid));
    guest.pipe(distinctUntilChanged(), skip(1), takeUntilDestroyed()).subscribe(() => this.drop());
  }
}
