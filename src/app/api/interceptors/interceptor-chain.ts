import { HTTP_INTERCEPTORS, type HttpInterceptor } from '@angular/common/http';
import { type Provider, type Type, inject } from '@angular/core';
import { settingsStore } from '../../core/settings/settings-store';
import { CustomResponseCacheService } from '../cache/custom-response-cache-service';
import { CustomResponseTransformerService } from '../cache/custom-response-transformer-service';
import { CustomTransformerService } from '../cache/custom-transformer-service';
import { ResponseCacheService } from '../cache/response-cache-service';
import { ResponseTransformerService } from '../cache/response-transformer-service';
import { TransformerService } from '../cache/transformer-service';
import { ApiCdnInterceptor } from './api-cdn-interceptor';
import { CloudflareChallengeInterceptor } from './bot-defence/cloudflare-challenge-interceptor';
import { CloudflareManagedChallengeInterceptor } from './bot-defence/cloudflare-managed-challenge-interceptor';
import { CredentialsInterceptor } from './headers/credentials-interceptor';
import { CustomCachingInterceptor } from './custom-caching-interceptor';
import { DeviceIdInterceptor } from './headers/device-id-interceptor';
import { EarlyMenuInterceptor } from './early-menu-interceptor';
import { IdpAuthInterceptor } from './session/idp-auth-interceptor';
import { KountInterceptor } from './bot-defence/kount-interceptor';
import { LoyaltyAuthInterceptor } from './session/loyalty-auth-interceptor';
import { NativeHttpInterceptor } from './native/native-http-interceptor';
import { PerimeterXInterceptor } from './bot-defence/perimeter-x-interceptor';
import { PlatformHeaderInterceptor } from './headers/platform-header-interceptor';
import { PunchhHeadersInterceptor } from './headers/punchh-headers-interceptor';
import { SessionCipherInterceptor } from './session/session-cipher-interceptor';
import { TraceHeadersInterceptor } from './headers/trace-headers-interceptor';

/**
 * What every request passes, first to last; its answer comes back the other way round. The order matters: a kept answer
 * needs no headers and no token, the API must be recognised before its host may change, and nothing runs behind the phone's
 * own transport.
 */
const CHAIN: (() => Type<HttpInterceptor>)[] = [
  () => CustomCachingInterceptor,
  () => EarlyMenuInterceptor,
  () => PunchhHeadersInterceptor,
  () => DeviceIdInterceptor,
  () => SessionCipherInterceptor,
  () => (settingsStore.supportsAPIv5 ? IdpAuthInterceptor : LoyaltyAuthInterceptor),
  () => KountInterceptor,
  () => TraceHeadersInterceptor,
  () => PerimeterXInterceptor,
  () => PlatformHeaderInterceptor,
  () => ApiCdnInterceptor,
  () => CredentialsInterceptor,
  () => CloudflareChallengeInterceptor,
  () => CloudflareManagedChallengeInterceptor,
  () => NativeHttpInterceptor,
];

/** The whole chain with the brand's cache, for `provideHttpClient(withInterceptorsFromDi())`. A deployment adds its own through `forRoot`. */
export function provideInterceptors(): Provider[] {
  return [
    IdpAuthInterceptor,
    { provide: TransformerService, useExisting: CustomTransformerService },
    { provide: ResponseTransformerService, useExisting: CustomResponseTransformerService },
    { provide: ResponseCacheService, useExisting: CustomResponseCacheService },
    ...CHAIN.map((interceptor) => ({
      provide: HTTP_INTERCEPTORS,
      multi: true,
      useFactory: () => create(interceptor()),
    })),
  ];
}

/** A deployment's own interceptors. Each goes in front of those before it, so a request passes the last one first. */
export function provideExtraInterceptors(interceptors: Type<HttpInterceptor>[] = []): Provider[] {
  return [...interceptors].reverse().map((useClass) => ({ provide: HTTP_INTERCEPTORS, multi: true, useClass }));
}

/** A provider missing somewhere below would be read as "there are no interceptors", and every request would go bare. */
function create(interceptor: Type<HttpInterceptor>): HttpInterceptor {
  try {
    return inject(interceptor);
  } catch (cause) {
    throw new Error(`${interceptor.name} could not be created`, { cause });
  }
}
