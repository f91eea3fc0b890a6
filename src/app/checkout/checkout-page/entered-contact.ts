import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { FormGroup } from '@angular/forms';
import { distinctUntilChanged, filter, map, merge } from 'rxjs';
import { AppStateSelectors } from '../../core/state/app-state-selectors';

/** What a guest without an account has entered about themselves, until they have ordered. It is stored nowhere. */
@Injectable({ providedIn: 'root' })
export class EnteredContact {
  /** The form itself, so that it also goes on telling what is wrong in it. */
  form: FormGroup | null = null;

  constructor() {
    const { guestChanged, lastSessionOrder } = inject(AppStateSelectors);
    // Also in another tab, whose later writes bring the same order as a new record.
    const ordered = lastSessionOrder.pipe(
      map((last) => last?.basket?.id),
      filter(Boolean),
      distinctUntilChanged(),
    );
    merge(guestChanged, ordered)
      .pipe(takeUntilDestroyed())
      .subscribe(() => (this.form = null));
  }
}
