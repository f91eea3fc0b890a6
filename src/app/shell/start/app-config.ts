/*
 * Assembles the providers the application starts with: settings and vendor modules, router, HTTP,
 * translations, store, and the custom classes that stand in for the general ones. Constants
 * derived from `environment` choose the identity provider before the list is built. Two
 * initializers then supply the texts and load the state, and Angular waits for the promises they
 * return before it creates the root component.
 */
import { provideHttpClient, withFetch, withInterceptorsFromDi } from '@angular/common/http';
import {
  type ApplicationConfig,
  importProvidersFrom,
  inject,
  provideAppInitializer,
  provideZoneChangeDetection,
} from '@angular/core';
import {
  Router,
  provideRouter,
  withDisabledInitialNavigation,
  withNavigationErrorHandler,
  withPreloading,
  withRouterConfig,
} from '@angular/router';
import { TranslateService, provideTranslateLoader, provideTranslateService } from '@ngx-translate/core';
import { CustomOloOrderingService } from '../../api/clients/custom-olo-ordering-service';
import { CustomQuorvaLocationService } from '../../api/clients/custom-quorva-location-service';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { OloIDPService } from '../../api/identity/olo-idp-service';
import { ProfileApiService } from '../../api/identity/profile-api-service';
import { LazyPunchhLoyalty } from '../../api/loyalty/lazy-punchh-loyalty';
import { LocalNotifier } from '../../core/contracts/local-notifier';
import { QuorvaStoreMap } from '../../core/contracts/store-map';
import { SsoProviderType } from '../../core/models/enumerations';
import { PlatformCoreModule } from '../../core/platform-core-module';
import { TextTableLoader } from '../../core/services/page/text-table-loader';
import { environment } from '../../core/settings/environment';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { CustomAppStateActions } from '../../core/state/actions/custom-app-state-actions';
import { AppStateLoader } from '../../core/state/store/app-state-loader';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { chosenMapProvider, chosenStoreMap } from '../../location/map/map-choice';
import { PunchhModule } from '../../loyalty/punchh/punchh-module';
import { TabsPageModule } from '../frame/tabs-page-module';
import { LazyLocalNotifier } from '../services/notifications/lazy-local-notifier';
import { texts } from './head-start';
import { IdlePreloadingStrategy } from './idle-preloading-strategy';
import { provideInterfaceKit } from './interface-kit';
import { showStartFailure } from './start-failure';

/**
 * Both modules below are given this class, except that `PunchhModule` gets none when
 * `signsInAtPunchh` holds.
 */
const ssoProvider = environment.supportsAPIv5 ? ProfileApiService : OloIDPService;
/**
 * API v5 takes precedence: with it this is false even if the environment names `PUNCHH`, and
 * `PunchhModule` receives `ProfileApiService`.
 */
const signsInAtPunchh = !environment.supportsAPIv5 && environment.ssoProvider === SsoProviderType.PUNCHH;

/**
 * The `useExisting` entries are aliases: asking for `AppStateActions` gives the very instance of
 * `CustomAppStateActions`, where `useClass` would create a second one with its own fields. The
 * initializers are called in the order listed, but neither waits for the other's promise, so the
 * state loader can't count on the texts being set.
 */
export const appConfig: ApplicationConfig = {
  providers: [
    // First: it fills the settings, which the models that the store restores read.
    importProvidersFrom(
      PlatformCoreModule.forRoot({
        environment,
        ssoProvider,
        loyaltyProvider: LazyPunchhLoyalty,
        pushProviders: [
          () =>
            import('../../api/push/punchh-push-notification-service').then(
              (file) => file.PunchhPushNotificationService,
            ),
        ],
        mapProvider: chosenMapProvider(environment.mapProvider),
      }),
      PunchhModule.forRoot(signsInAtPunchh ? {} : { ssoProvider }),
    ),
    provideZoneChangeDetection({ eventCoalescing: true }),
    provideRouter(
      [{ path: '', loadChildren: () => TabsPageModule }], // every page needs the frame: it comes with the first download
      withPreloading(IdlePreloadingStrategy),
      withRouterConfig({ onSameUrlNavigation: 'reload', resolveNavigationPromiseOnError: true }),
      withNavigationErrorHandler(({ error, url }) => {
        // `navigated` is still false while the first navigation is failing, so only that failure
        // opens the start failure display. With `resolveNavigationPromiseOnError`, the promise of
        // a failed navigation resolves to false instead of rejecting, so callers get no exception
        // to show.
        if (!inject(Router).navigated) void showStartFailure(error, url); // later, the frame is there to tell it
      }),
      ...(environment.isMobileApp ? [withDisabledInitialNavigation()] : []), // `PhoneStart` chooses the phone's first page
    ),
    provideHttpClient(withFetch(), withInterceptorsFromDi()),
    provideInterfaceKit(),
    provideTranslateService({ loader: provideTranslateLoader(TextTableLoader) }),
    provideAppInitializer(async () => {
      // `inject` has to stay above the `await`: the injection context is gone once the function
      // resumes.
      const translateService = inject(TranslateService);
      // The texts are set before the language is chosen, so `use('en')` finds them and needn't ask
      // the loader. If `texts` rejected, the initializer would fail and the app would not start.
      translateService.setTranslation('en', await texts);
      translateService.setFallbackLang('en');
      translateService.use('en');
    }),
    provideAppStore(),
    { provide: AppStateActions, useExisting: CustomAppStateActions },
    { provide: OloOrderingService, useExisting: CustomOloOrderingService },
    { provide: QuorvaLocationService, useExisting: CustomQuorvaLocationService },
    { provide: LocalNotifier, useExisting: LazyLocalNotifier },
    { provide: QuorvaStoreMap, useFactory: chosenStoreMap },
    // The restored state shows at once; what is read anew follows.
    provideAppInitializer(() => inject(AppStateLoader).load(inject(AppStateActions))),
  ],
};
