import {
  DOCUMENT,
  type EnvironmentProviders,
  inject,
  makeEnvironmentProviders,
  provideAppInitializer,
} from '@angular/core';
import { NavigationStart, RouteReuseStrategy, Router } from '@angular/router';
import { AngularDelegate } from '@ionic/angular/common/providers/angular-delegate';
import { ConfigToken } from '@ionic/angular/common/providers/config';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { initialize } from '@ionic/core/components';
import { settingsStore } from '../../core/settings/settings-store';

const config = {
  mode: 'md',
  useSetInputAPI: true, // else a modal whose component has signal inputs fails
  swipeBackEnabled: true,
  hardwareBackButton: false, // Android's button is answered by `PhoneStart`
  animated: !matchMedia('(prefers-reduced-motion: reduce)').matches,
} as const;

/**
 * In a browser `ion-app` is only a box. What the kit's own element adds, such as the back button and room for the keyboard,
 * is for phones, and `AppComponent` fetches it there.
 */
class AppBox extends HTMLElement {
  /** Some of the kit's controls ask to be marked as focused; browsers do that by themselves. */
  readonly setFocus = (): void => undefined;
}

/**
 * The router marks each step through the browser's history as a replaced address. The kit would therefore throw away the page
 * that a guest leaves with the forward button, with its scroll position.
 */
function keepPagesInHistory(router: Router): void {
  router.events.subscribe((event) => {
    const steps = event instanceof NavigationStart && event.navigationTrigger === 'popstate';
    if (steps) router.currentNavigation()!.extras.replaceUrl = false;
  });
}

/** What the interface kit's own function provides, but for modals and popovers, which come with the first one shown. */
export function provideInterfaceKit(): EnvironmentProviders {
  return makeEnvironmentProviders([
    { provide: ConfigToken, useValue: config },
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy }, // else another product at the same route reuses the page
    AngularDelegate,
    provideAppInitializer(() => {
      inject(DOCUMENT).documentElement.classList.add('ion-ce'); // the kit hides its elements without it
      initialize(config);
      keepPagesInHistory(inject(Router));
      if (!settingsStore.isMobileApp && !customElements.get('ion-app')) customElements.define('ion-app', AppBox);
    }),
  ]);
}
