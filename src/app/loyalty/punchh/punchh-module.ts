import { type ModuleWithProviders, NgModule, type Type } from '@angular/core';
import { FacebookLoginModule } from '../../api/identity/facebook-login-module';
import { PunchhIDPService } from '../../api/identity/punchh-idp-service';
import { SiwaModule } from '../../api/identity/siwa-module';
import type { SsoProvider } from '../../core/contracts/sso-provider';
import { QuorvaSSOProvider } from '../../core/contracts/tokens';
import { PunchhComponentsModule } from './punchh-components-module';

/** Tells who keeps the guests' accounts beside the loyalty service; without a name, the loyalty service itself. */
@NgModule({ imports: [SiwaModule, FacebookLoginModule, PunchhComponentsModule] })
export class PunchhModule {
  static forRoot(options: { ssoProvider?: Type<SsoProvider> } = {}): ModuleWithProviders<PunchhModule> {
    const provider = { provide: QuorvaSSOProvider, useExisting: options.ssoProvider ?? PunchhIDPService };
    return { ngModule: PunchhModule, providers: [provider] };
  }
}
