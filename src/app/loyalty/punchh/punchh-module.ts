import { type ModuleWithProviders, NgModule, type Type } from '@angular/core';
import type { SsoProvider } from '../../core/contracts/sso-provider';
import { QuorvaSSOProvider } from '../../core/contracts/tokens';

/** Brings the loyalty service into the app, together with who keeps the guests' accounts. */
@NgModule()
export class PunchhModule {
  static forRoot({ ssoProvider }: { ssoProvider: Type<SsoProvider> }): ModuleWithProviders<PunchhModule> {
    return { ngModule: PunchhModule, providers: [{ provide: QuorvaSSOProvider, useExisting: ssoProvider }] };
  }
}
