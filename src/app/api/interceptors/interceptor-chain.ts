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
import { CloudflareChallengeInterceptor } from './cloudflare-challenge-interceptor';
import { CloudflareManagedChallengeInterceptor } from './cloudflare-managed-challenge-interceptor';
import { CredentialsInterceptor } from './credentials-interceptor';
import { CustomCachingInterceptor } from './custom-caching-interceptor';
import { DeviceIdInterceptor } from './device-id-interceptor';
import { EarlyMenuInterceptor } from './early-menu-interceptor';
import { IdpAuthInterceptor } from './idp-auth-interceptor';
import { KountInterceptor } from './kount-interceptor';
import { LoyaltyAuthInterceptor } from './loyalty-auth-interceptor';
import { NativeHttpInterceptor } from './native-http-interceptor';
import { PerimeterXInterceptor } from './perimeter-x-interceptor';
import { PlatformHeaderInterceptor } from './platform-header-interceptor';
import { PunchhHeadersInterceptor } from './punchh-headers-interceptor';
import { SessionCipherInterceptor } from './session-cipher-interceptor';
import { TraceHeadersInterceptor } from './trace-headers-interceptor';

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
