import { provideHttpClient, withFetch, withInterceptorsFromDi } from '@angular/common/http';
import {
  type ApplicationConfig,
  inject,
  provideAppInitializer,
  provideEnvironmentInitializer,
  provideZoneChangeDetection,
} from '@angular/core';
import { RouteReuseStrategy, provideRouter, withComponentInputBinding } from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { provideIonicAngular } from '@ionic/angular/provide';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import texts from '../../../assets/i18n/en.json';
import { CustomOloOrderingService } from '../../api/clients/custom-olo-ordering-service';
import { CustomQuorvaLocationService } from '../../api/clients/custom-quorva-location-service';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { ProfileApiService } from '../../api/identity/profile-api-service';
import { provideInterceptors } from '../../api/interceptors/interceptor-chain';
import { PunchhLoyaltyService } from '../../api/loyalty/punchh-loyalty-service';
import { QuorvaLoyaltyProvider, QuorvaSSOProvider } from '../../core/contracts/tokens';
import { environment } from '../../core/settings/environment';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { CustomAppStateActions } from '../../core/state/actions/custom-app-state-actions';
import { AppStateLoader } from '../../core/state/store/app-state-loader';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { TabsPageModule } from '../frame/tabs-page-module';

Object.assign(settingsStore, environment); // before the store: the models that it restores read settings

export const appConfig: ApplicationConfig = {
  providers: [
    provideZoneChangeDetection({ eventCoalescing: true }),
    // Every page needs the frame: it comes with the first download.
    provideRouter([{ path: '', loadChildren: () => TabsPageModule }], withComponentInputBinding()),
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    provideHttpClient(withFetch(), withInterceptorsFromDi()),
    provideInterceptors(),
    provideIonicAngular({
      mode: 'md',
      useSetInputAPI: true,
      animated: !matchMedia('(prefers-reduced-motion: reduce)').matches,
    }),
    provideTranslateService({ lang: 'en' }),
    provideEnvironmentInitializer(() => {
      const translateService = inject(TranslateService);
      translateService.setTranslation('en', texts);
      translateService.use('en');
    }),
    provideAppStore(),
    { provide: AppStateActions, useExisting: CustomAppStateActions },
    { provide: OloOrderingService, useExisting: CustomOloOrderingService },
    { provide: QuorvaLocationService, useExisting: CustomQuorvaLocationService },
    { provide: QuorvaSSOProvider, useExisting: ProfileApiService },
    { provide: QuorvaLoyaltyProvider, useExisting: PunchhLoyaltyService },
    provideAppInitializer(() => inject(AppStateLoader).load(inject(AppStateActions))),
  ],
};
