import { Injectable, inject } from '@angular/core';
import { environment } from '../../../core/settings/environment';
import { LoggerService } from '../../../core/util/logger-service';
import { ScreenBrightness } from './screen-brightness-plugin';

/** Full light while a code is on screen: scanners at the till can't read a dim one. The phone app only. */
@Injectable({ providedIn: 'root' })
export class QrScanBrightness {
  private readonly loggerService = inject(LoggerService).for('QrScanBrightness');
  /** The level before the boost; absent when none is in force. */
  private previous: number | null = null;
  private turn: Promise<unknown> = Promise.resolve();

  /** Whether it has made the screen brighter. Never rejects. */
  boost(): Promise<boolean> {
    return this.inTurn(async () => {
      if (!environment.isMobileApp || this.previous != null) return false;
      try {
        const { brightness } = await ScreenBrightness.getBrightness();
        if (brightness == null) return false;
        await ScreenBrightness.setBrightness({ brightness: 1 });
        this.previous = brightness;
        return true;
      } catch (failure) {
        this.loggerService.error('Failed to boost screen brightness', failure);
        return false;
      }
    });
  }

  /** Gives the guest their own level back. Never rejects. */
  restore(): Promise<void> {
    return this.inTurn(async () => {
      const brightness = this.previous;
      if (brightness == null) return;
      this.previous = null;
      try {
        await ScreenBrightness.setBrightness({ brightness });
      } catch (failure) {
        this.loggerService.error('Failed to restore screen brightness', { brightness, failure });
      }
    });
  }

  /** A guest who leaves at once must not be left with a bright screen: restoring waits for the boost. */
  private inTurn<T>(work: () => Promise<T>): Promise<T> {
    const result = this.turn.then(work);
    this.turn = result;
    return result;
  }
}
