/*
 * Creates the root component with its queue and state actions replaced by stubs, and checks two
 * things it does by itself: which addresses it passes to `setRedirect`, and which tasks it queues
 * in which order. The stubs push what they are given into plain arrays, and no queued task is ever
 * run, so only names and addresses are compared.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { NativeShellService } from '../../core/flows/native-shell-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { PushNotificationService } from '../services/notifications/push-notification-service';
import { AppComponent } from './app-component';
import { AppLinkService } from './deep-links/app-link-service';
import { provideInterfaceKit } from './interface-kit';
import { StartupQueue } from './startup-queue';

/**
 * An empty page for the wildcard route, so that any address a test navigates to is recognized.
 */
@Component({ template: '' })
class AnyPage {}

describe('AppComponent', () => {
  it('remembers the page before as the way back from signing in', async () => {
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    const remembered: string[] = [];
    TestBed.configureTestingModule({
      providers: [
        provideRouter([{ path: '**', component: AnyPage }]),
        provideInterfaceKit(),
        provideTranslateService(),
        provideAppStore(),
        {
          provide: StartupQueue,
          useValue: { deferStartupTask: () => undefined, markInitialInteractive: () => undefined },
        },
        { provide: AppStateActions, useValue: { setRedirect: (address: string) => remembered.push(address) } },
      ],
    });
    TestBed.createComponent(AppComponent);
    const router = TestBed.inject(Router);
    const way = ['/menu/burgers?x=1', '/account/login', '/oauth/callback?code=secret', '/order/my-bag', '/menu'];
    // Awaited one by one, as a new navigation cancels one that is still under way.
    for (const address of way) await router.navigateByUrl(address);
    // Five addresses make four pairs, and the first of each pair is the candidate: the burgers
    // page and the bag are kept, the login and callback pages are skipped, and the last `/menu`
    // has no successor yet.
    expect(remembered).toEqual(['/menu/burgers?x=1', '/order/my-bag']);
  });

  it.each([
    [false, ['tracking-init', 'gtm-init', 'cms-options-load', 'debug-are-you-here-modal', 'radar-web-init']],
    [
      true,
      ['tracking-init', 'cms-options-load', 'debug-are-you-here-modal', 'remote-config-init', 'radar-mobile-init'],
    ],
  ])('puts off what the first screen does without, in its order (phone app: %s)', async (isMobileApp, order) => {
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    const wasMobileApp = settingsStore.isMobileApp;
    // Set before the component is created, because its fields read the setting once, at
    // construction.
    settingsStore.isMobileApp = isMobileApp;
    const names: string[] = [];
    TestBed.configureTestingModule({
      providers: [
        provideRouter([{ path: '**', component: AnyPage }]),
        provideInterfaceKit(),
        provideTranslateService(),
        provideAppStore(),
        {
          provide: StartupQueue,
          useValue: { deferStartupTask: (name: string) => names.push(name), markInitialInteractive: () => undefined },
        },
        { provide: AppStateActions, useValue: { setRedirect: () => undefined } },
        { provide: NativeShellService, useValue: { initializePunchhHeaders: () => undefined } },
        { provide: PushNotificationService, useValue: { start: async () => undefined } },
        { provide: AppLinkService, useValue: { listenForDeeplinks: async () => undefined } },
      ],
    });
    TestBed.createComponent(AppComponent);
    // The last name is queued only after the platform is ready and some imports have loaded, so
    // the test polls for it.
    await vi.waitFor(() => expect(names).toContain(order.at(-1)), 5000);
    // Names outside the list, such as `banner-timers`, are dropped first; what remains must match
    // in order.
    expect(names.filter((name) => order.includes(name))).toEqual(order);
    expect(names.filter((name) => name.startsWith('radar'))).toHaveLength(1);
    settingsStore.isMobileApp = wasMobileApp;
  });
});
