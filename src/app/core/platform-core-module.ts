import { type ModuleWithProviders, NgModule, type Type, inject, provideAppInitializer } from '@angular/core';
import { OloIDPService } from '../api/identity/olo-idp-service';
import { CloudflareNotifyService } from '../api/interceptors/cloudflare-notify-service';
import { provideInterceptors } from '../api/interceptors/interceptor-chain';
import { NoopLoyaltyProvider } from '../api/loyalty/noop-loyalty-provider';
import type { LoyaltyProvider } from './contracts/loyalty-provider';
import type { MapProvider } from './contracts/map-provider';
import type { PushProvider } from './contracts/push-provider';
import type { SsoProvider } from './contracts/sso-provider';
import { QuorvaLoyaltyProvider, QuorvaMapProvider, QuorvaPushProviders, QuorvaSSOProvider } from './contracts/tokens';
import { canonicalTagInitializer } from './services/canonical-tag-initializer';
import { FocusMonitorService } from './services/focus-monitor-service';
import { SeoService } from './services/seo-service';
import { type Settings, settingsStore } from './settings/settings-store';

export interface PlatformCoreOptions {
  environment: Settings;
  ssoProvider?: Type<SsoProvider>;
  loyaltyProvider?: Type<LoyaltyProvider>;
  pushProviders?: (() => Promise<Type<PushProvider>>)[];
  mapProvider?: () => Promise<Type<MapProvider>>;
}

const noopPushProvider = () => import('../api/push/noop-push-provider').then((file) => file.NoopPushProvider);
const googleMaps = () =>
  import('../location/map/google-map-provider-service').then((file) => file.GoogleMapProviderService);

/** The platform core, with the brand's choices. */
@NgModule()
export class PlatformCoreModule {
  /** Fills `settingsStore` at once: call it before anything reads a setting. */
  static forRoot({
    environment,
    ssoProvider = OloIDPService,
    loyaltyProvider = NoopLoyaltyProvider,
    pushProviders = [noopPushProvider],
    mapProvider = googleMaps,
  }: PlatformCoreOptions): ModuleWithProviders<PlatformCoreModule> {
    Object.assign(settingsStore, environment);
    settingsStore.loggerLevels ||= ['error', 'fatal'];
    return {
      ngModule: PlatformCoreModule,
      providers: [
        { provide: QuorvaSSOProvider, useExisting: ssoProvider },
        { provide: QuorvaLoyaltyProvider, useExisting: loyaltyProvider },
        { provide: QuorvaPushProviders, useValue: pushProviders },
        { provide: QuorvaMapProvider, useValue: mapProvider },
        provideInterceptors(),
        provideAppInitializer(() => {
          canonicalTagInitializer(inject(SeoService))();
          inject(CloudflareNotifyService);
          inject(FocusMonitorService);
        }),
      ],
    };
  }
}
