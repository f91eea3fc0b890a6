/*
 * Sets up dependency injection for tests that work on state and API code without drawing anything.
 * The provider list ties the general tokens to concrete classes with useExisting, so asking for
 * either gives the same instance; useClass would create a second one with fields of its own.
 * openApp builds a new test module from that list and returns the actions and selectors to work
 * with.
 */
import { provideHttpClient, withFetch, withInterceptorsFromDi } from '@angular/common/http';
import type { EnvironmentProviders, Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { CustomOloOrderingService } from '../app/api/clients/custom-olo-ordering-service';
import { CustomQuorvaLocationService } from '../app/api/clients/custom-quorva-location-service';
import { OloOrderingService } from '../app/api/clients/olo-ordering-service';
import { QuorvaLocationService } from '../app/api/clients/quorva-location-service';
import { ProfileApiService } from '../app/api/identity/profile-api-service';
import { provideInterceptors } from '../app/api/interceptors/interceptor-chain';
import { LazyPunchhLoyalty } from '../app/api/loyalty/lazy-punchh-loyalty';
import { QuorvaLoyaltyProvider, QuorvaSSOProvider } from '../app/core/contracts/tokens';
import { AppStateActions } from '../app/core/state/actions/app-state-actions';
import { CustomAppStateActions } from '../app/core/state/actions/custom-app-state-actions';
import { AppStateSelectors } from '../app/core/state/app-state-selectors';
import { provideAppStore } from '../app/core/state/store/provide-app-store';

/** State, facade, clients and providers as the app binds them, without any screen. */
export const facadeProviders: (Provider | EnvironmentProviders)[] = [
  provideHttpClient(withFetch(), withInterceptorsFromDi()),
  provideInterceptors(),
  provideAppStore(),
  provideTranslateService(),
  { provide: AppStateActions, useExisting: CustomAppStateActions },
  { provide: OloOrderingService, useExisting: CustomOloOrderingService },
  { provide: QuorvaLocationService, useExisting: CustomQuorvaLocationService },
  { provide: QuorvaSSOProvider, useExisting: ProfileApiService },
  { provide: QuorvaLoyaltyProvider, useExisting: LazyPunchhLoyalty },
];

/** Loads the page anew: of the one before, only what the browser has stored is left. */
export function openApp(): { actions: AppStateActions; selectors: AppStateSelectors } {
  // The reset comes first because a test module can't be configured once something has been
  // injected from it. It also drops the services of the module before, and what they held in
  // memory, while localStorage and sessionStorage stay untouched.
  TestBed.resetTestingModule().configureTestingModule({ providers: facadeProviders });
  // Both come from the one new injector; a pair returned by an earlier call still belongs to the
  // old one.
  return { actions: TestBed.inject(AppStateActions), selectors: TestBed.inject(AppStateSelectors) };
}
