import type { HttpInterceptor } from '@angular/common/http';
import { type ModuleWithProviders, NgModule, type Type } from '@angular/core';
import { LazyPunchhIDP } from '../../api/identity/lazy-punchh-idp';
import { provideExtraInterceptors } from '../../api/interceptors/interceptor-chain';
import type { SsoProvider } from '../../core/contracts/sso-provider';
import { QuorvaSSOProvider } from '../../core/contracts/tokens';

export interface PunchhOptions {
  /** Who keeps the guests' accounts beside the loyalty service; without a name, the loyalty service itself. */
  ssoProvider?: Type<SsoProvider>;
  /** They run behind the app's own chain, the last one first; the phone's own transport answers before them. */
  httpInterceptors?: Type<HttpInterceptor>[];
}

/**
 * Follows the core module in the app's configuration, so it is part of the first download. Facebook's sign-in and the
 * loyalty dialogs therefore come with the route modules of their pages.
 */
@NgModule()
export class PunchhModule {
  static forRoot({
    ssoProvider = LazyPunchhIDP,
    httpInterceptors,
  }: PunchhOptions = {}): ModuleWithProviders<PunchhModule> {
    return {
      ngModule: PunchhModule,
      providers: [{ provide: QuorvaSSOProvider, useExisting: ssoProvider }, provideExtraInterceptors(httpInterceptors)],
    };
  }
}
