/*
 * Matches a typed coupon against two configured words and, on a match, copies an id from this
 * tab's storage to the clipboard. The caller runs `find` first and passes its result to `copy`,
 * which shows the notice only after the write succeeded and logs a failure instead of throwing.
 */
import { Injector, inject } from '@angular/core';
import { settingsStore } from '../../../settings/settings-store';
import { tabStorage } from '../../../util/browser-storage';
import { LoggerService } from '../../../util/logger-service';

interface Diagnostic {
  key: string;
  label: string;
}

/** Two words that guests on the phone with support type as a coupon: they copy an id of this tab. */
export class DiagnosticCoupons {
  /**
   * Kept from construction, because `inject` no longer works after the awaits in `copy`.
   */
  private readonly injector = inject(Injector);
  private readonly logger = inject(LoggerService).for('AppStateActions');

  find(code: string): Diagnostic | null {
    const word = code.toLowerCase();
    if (word === settingsStore.traceIdCouponWord?.toLowerCase()) return { key: 'qv_trace_id', label: 'Trace ID' };
    if (word === settingsStore.sessionIdCouponWord?.toLowerCase()) return { key: 'qv_session_id', label: 'Session ID' };
    return null;
  }

  async copy({ key, label }: Diagnostic): Promise<void> {
    try {
      await navigator.clipboard.writeText(tabStorage.get(key) ?? '');
      const { showCopied } = await import('../copied-toast');
      await showCopied(this.injector, label);
    } catch (failure) {
      this.logger.error(`Error copying ${label.toLowerCase()} to clipboard: `, failure);
    }
  }
}
