import { Injectable, inject } from '@angular/core';
import { settingsStore } from '../../../core/settings/settings-store';
import { LoggerService } from '../../../core/util/logger-service';

/** The kiosk's own machine. */
const HUB_ADDRESS = 'http://localhost:7000';
const RECEIPT_PRINTER = 'Posiflex7600';
const TEST_TEXT = 'This is a test for psiflex7600';

type Print = [method: 'PrintHtml' | 'Print', printer: string, content: string];

/** The printers of the kiosk. Nobody waits for them: what goes wrong is logged. */
@Injectable({ providedIn: 'root' })
export class HimService {
  private readonly loggerService = inject(LoggerService).for('HimService');

  /** Prints one HTML document on the receipt printer. */
  async executePrint(html: string): Promise<void> {
    await this.print([['PrintHtml', RECEIPT_PRINTER, html]]);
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
    try {
      const { HubConnection } = await import('./hub-connection');
      const hub = await HubConnection.open(HUB_ADDRESS, 'KioskHardwareHub');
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
    }
  }
}
