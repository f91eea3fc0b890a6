/*
 * Registers the Apple Pay service together with the networks, total label and capabilities that
 * the caller passes in.
 */
import { type ModuleWithProviders, NgModule } from '@angular/core';
import { ApplePayServiceDIToken } from '../../core/contracts/tokens';
import { ApplePayService, MerchantCapabilities, SupportedNetworks, TotalPaymentLabel } from './apple-pay-service';

/** Apple Pay as the brand takes it. */
@NgModule({})
export class ApplePayModule {
  static forRoot(
    networks: string[],
    totalLabel = '',
    capabilities: string[] | null = [],
  ): ModuleWithProviders<ApplePayModule> {
    // `useExisting` makes the token and the class yield one instance. Parameter defaults cover
    // only undefined, so a null list is replaced here.
    return {
      ngModule: ApplePayModule,
      providers: [
        ApplePayService,
        { provide: ApplePayServiceDIToken, useExisting: ApplePayService },
        { provide: SupportedNetworks, useValue: networks },
        { provide: TotalPaymentLabel, useValue: totalLabel },
        { provide: MerchantCapabilities, useValue: capabilities ?? [] },
      ],
    };
  }
}
