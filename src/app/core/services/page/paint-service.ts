import { Injectable, NgZone, inject } from '@angular/core';

/** Milliseconds. A tab that is out of sight paints nothing. */
const PATIENCE = 250;

/** Lets the guest see the answer to their tap before the work that follows it holds the thread. */
@Injectable({ providedIn: 'root' })
export class PaintService {
  private readonly ngZone = inject(NgZone);

  /** Resolves once the browser has painted its next frame. */
  painted(): Promise<void> {
    return new Promise((resolve) =>
      this.ngZone.runOutsideAngular(() => {
        const overdue = setTimeout(resolve, PATIENCE);
        requestAnimationFrame(() => {
          clearTimeout(overdue);
          setTimeout(resolve);
        });
      }),
    );
  }
}
