import { Injectable, inject } from '@angular/core';
import { registerPlugin } from '@capacitor/core';
import { LoggerService } from '../../util/logger-service';

interface AdvertisingInfo {
  id: string | null;
  isAdTrackingLimited: boolean;
}

interface AdvertisingIdPlugin {
  getAdvertisingInfo(): Promise<AdvertisingInfo>;
}

const AdvertisingId = registerPlugin<AdvertisingIdPlugin>('AdvertisingId', {
  web: { getAdvertisingInfo: async () => ({ id: null, isAdTrackingLimited: true }) },
});

/** Unused by this brand. The phone needs a plugin `AdvertisingId` for it. */
@Injectable({ providedIn: 'root' })
export class AdTrackingService {
  private readonly loggerService = inject(LoggerService).for('AdTrackingService');

  /** Has the phone ask its guest about advertising; the answer matters to the phone alone. */
  async requestTrackingPermission(): Promise<void> {
    try {
      const info = await AdvertisingId.getAdvertisingInfo();
      if (info.isAdTrackingLimited) this.loggerService.error('Ads tracking not allowed by user.');
      this.loggerService.log(info.id);
    } catch (failure) {
      this.loggerService.error('error - ', failure);
    }
  }
}
