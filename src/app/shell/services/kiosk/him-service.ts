import { Injectable, inject } from '@angular/core';
import { settingsStore } from '../../../core/settings/settings-store';
import { LoggerService } from '../../../core/util/logger-service';

/** The kiosk's own machine. */
const HUB_ADDRESS = 'http://localhost:7000';
const RECEIPT_PRINTER = 'Posiflex7600';
/** Milliseconds for a whole print, from the first request to the hub's last answer. */
const HUB_PATIENCE = 10_000;
const TEST_TEXT = 'This is a test for psiflex7600';

type Print = [method: 'PrintHtml' | 'Print', printer: string, content: string];

/** The printers of the kiosk. Nobody waits for them: what goes wrong is logged. */
@Injectable({ providedIn: 'root' })
export class HimService {
  private readonly loggerService = inject(LoggerService).for('HimService');
  private printing: Promise<unknown> = Promise.resolve();

  /** Prints one HTML document on the receipt printer. */
  async executePrint(html: string): Promise<void> {
    const done = this.print([['PrintHtml', RECEIPT_PRINTER, html]]);
    this.printing = Promise.all([this.printing, done]);
    await done;
  }

  /** Resolves when the receipts under way are printed or given up. */
  async whenIdle(): Promise<void> {
    await this.printing;
  }

  /** For whoever sets up a kiosk; no screen calls it. */
  async testConnect(): Promise<void> {
    await this.print([
      ['PrintHtml', RECEIPT_PRINTER, `<p>${TEST_TEXT}</p>`],
      ['Print', RECEIPT_PRINTER, TEST_TEXT],
      ['PrintHtml', 'Posiflex9000', `<p>${TEST_TEXT}</p>`],
    ]);
  }

  private async print(prints: Print[]): Promise<void> {
    if (!settingsStore.isKiosk || !settingsStore.supportsHIM) return;
    const patience = new AbortController();
    const timer = setTimeout(() => patience.abort(new Error('the hub did not answer in time')), HUB_PATIENCE);
    try {
      const { HubConnection } = await import('./hub-connection');
      const hub = await HubConnection.open(HUB_ADDRESS, 'KioskHardwareHub', patience.signal);
      this.loggerService.log('connection started!');
      await Promise.all(
        prints.map((print) =>
          hub.invoke(...print).then(
            (answer) => this.loggerService.log('success yo', answer),
            (failure: unknown) => this.loggerService.error('there was an error.... ', failure),
          ),
        ),
      );
      hub.close();
    } catch (failure) {
      this.loggerService.error('error..... ', failure);
    } finally {
      clearTimeout(timer);
    }
  }
}
