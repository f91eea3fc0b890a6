/*
 * Turns a brand's choices into Angular providers and fills the shared settings. `forRoot` writes
 * the settings first and then returns the providers, with a default for what the brand leaves out.
 * Sign-in and loyalty are given as classes, push and maps as functions that load their class when
 * called. An initializer starts the page services together with the app.
 */
import type { HttpInterceptor } from '@angular/common/http';
import { type ModuleWithProviders, NgModule, type Type, inject, provideAppInitializer } from '@angular/core';
import { OloIDPService } from '../api/identity/olo-idp-service';
import { CloudflareNotifyService } from '../api/interceptors/bot-defence/cloudflare-notify-service';
import { provideExtraInterceptors, provideInterceptors } from '../api/interceptors/interceptor-chain';
import { NoopLoyaltyProvider } from '../api/loyalty/noop-loyalty-provider';
import type { LoyaltyProvider } from './contracts/loyalty-provider';
import type { MapProvider } from './contracts/map-provider';
import type { PushProvider } from './contracts/push-provider';
import type { SsoProvider } from './contracts/sso-provider';
import { QuorvaLoyaltyProvider, QuorvaMapProvider, QuorvaPushProviders, QuorvaSSOProvider } from './contracts/tokens';
import { canonicalTagInitializer } from './services/page/canonical-tag-initializer';
import { FocusMonitorService } from './services/page/focus-monitor-service';
import { SeoService } from './services/page/seo-service';
import { type Settings, settingsStore } from './settings/settings-store';

type LoadPushProvider = () => Promise<Type<PushProvider>>;

export interface PlatformCoreOptions {
  environment: Settings;
  ssoProvider?: Type<SsoProvider>;
  loyaltyProvider?: Type<LoyaltyProvider>;
  pushProviders?: LoadPushProvider | LoadPushProvider[];
  mapProvider?: () => Promise<Type<MapProvider>>;
  /** They run before the app's own chain, the last one first. */
  httpInterceptors?: Type<HttpInterceptor>[];
  /** Counts where the settings name no levels. */
  loggerLevels?: string[];
}

/**
 * The dynamic import lets the bundler split the class off, so that it is fetched only when the
 * function is called.
 */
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
    pushProviders = noopPushProvider,
    mapProvider = googleMaps,
    httpInterceptors,
    loggerLevels = ['error', 'fatal'],
  }: PlatformCoreOptions): ModuleWithProviders<PlatformCoreModule> {
    // Changes the one shared object in place, so code that has already imported it sees the
    // values; keys that `environment` lacks keep what they had.
    Object.assign(settingsStore, environment);
    // Has to follow the assignment, which would overwrite the levels even with `undefined`. An
    // empty list is truthy and stays.
    settingsStore.loggerLevels ||= loggerLevels;
    // With `useExisting`, token and class share one instance, so a chosen class must itself be
    // injectable. `flat` makes a list of a single push loader and leaves a list as it is.
    return {
      ngModule: PlatformCoreModule,
      providers: [
        { provide: QuorvaSSOProvider, useExisting: ssoProvider },
        { provide: QuorvaLoyaltyProvider, useExisting: loyaltyProvider },
        { provide: QuorvaPushProviders, useValue: [pushProviders].flat() },
        { provide: QuorvaMapProvider, useValue: mapProvider },
        provideExtraInterceptors(httpInterceptors),
        provideInterceptors(),
        provideAppInitializer(() => {
          // `inject` works only in the synchronous part of an initializer, so these calls can't
          // move behind an `await`. For the two services below, injecting is enough: it creates
          // them, and their result isn't needed.
          canonicalTagInitializer(inject(SeoService))();
          inject(CloudflareNotifyService);
          inject(FocusMonitorService);
        }),
      ],
    };
  }
}
