/*
 * Runs the real page component against a real store and router, with push messages, native shell
 * and platform replaced by stubs. The tests open the page at an address, press buttons by their
 * text and read the slide number, the stored settings or the router's address. Ionic's page hooks
 * are called by hand, as no Ionic outlet is there to do it.
 */
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { provideTranslateService } from '@ngx-translate/core';
import { NativeShellService } from '../../../core/flows/native-shell-service';
import { MobileAppSettings } from '../../../core/models/screens/mobile-app-settings';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateActions } from '../../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { EventStateSelectors } from '../../../core/state/event-state-selectors';
import { StateDispatcher } from '../../../core/state/state-dispatcher';
import { provideAppStore } from '../../../core/state/store/provide-app-store';
import { PushNotificationService } from '../../services/notifications/push-notification-service';
import { CustomOrderModeComponent } from './custom-order-mode-component';

describe('The phone app’s first page', () => {
  const push = { isAvailable: true, getPushPermissionStatus: async () => 'prompt', requestPushPermissions: vi.fn() };
  const headers = vi.fn();
  let fixture: ComponentFixture<CustomOrderModeComponent>;
  let page: CustomOrderModeComponent;

  // The address must be reached before the component exists, since its constructor already reads
  // router.url. Entering comes before the first rendering, so constructPage finds no carousel yet
  // and doesn't ask for the push permission.
  const open = async (address = '/order/app-home') => {
    await TestBed.inject(Router).navigateByUrl(address);
    fixture = TestBed.createComponent(CustomOrderModeComponent);
    page = fixture.componentInstance;
    page.ionViewWillEnter();
    fixture.detectChanges();
  };
  const press = async (text: string) => {
    const buttons = Array.from<HTMLElement>(fixture.nativeElement.querySelectorAll('.buttons > *'));
    // The text has to match in full once trimmed. If no button does, nothing is clicked, and the
    // failure shows in the expectations that follow.
    buttons.find(({ textContent }) => textContent?.trim() === text)?.click();
    await fixture.whenStable();
    fixture.detectChanges();
  };
  const texts = () => fixture.nativeElement.querySelector('.buttons').textContent;

  beforeEach(() => {
    // Must precede the creation of the page, which reads these shared settings in its constructor
    // and field initialisers.
    Object.assign(settingsStore, { requireOnBoarding: true, isMobileApp: true });
    localStorage.clear();
    TestBed.configureTestingModule({
      providers: [
        provideRouter([{ path: '**', children: [] }]),
        provideTranslateService(),
        provideAppStore(),
        {
          provide: AppStateActions,
          useFactory: (dispatcher: StateDispatcher) => ({
            // Passes the settings on to the real store, so that the snapshot read by the page
            // reflects what it has saved.
            setMobileAppSettings: (settings: unknown) => dispatcher.dispatch('MOBILE_APP_SETTINGS', settings),
            setRedirect: () => undefined,
          }),
          deps: [StateDispatcher],
        },
        {
          provide: NativeShellService,
          useValue: { initializePunchhHeaders: headers, initializeParHeaders: () => undefined },
        },
        { provide: PushNotificationService, useValue: push },
        { provide: Platform, useValue: { is: () => false } },
      ],
    });
  });

  it('goes on when messages are allowed or skipped, not when they are refused', async () => {
    await open();
    // Serves a single press. A refusal makes enablePushNotes return before it moves the carousel,
    // so the page stays on slide 1.
    push.requestPushPermissions.mockResolvedValueOnce('denied');
    await press('Enable Push');
    expect([page.currentIdx, texts()]).toEqual([1, expect.stringContaining('Enable Push')]);
    await press('Skip Ahead');
    expect(page.currentIdx).toBe(2);
    expect(TestBed.inject(EventStateSelectors).snapshot.genericTrackingEvent).toMatchObject({
      event: 'cta_click',
      params: { link_text: 'Skip Ahead' },
    });

    // Goes back to the first slide, whose index is 0 while currentIdx counts from 1, to try the
    // same button with consent.
    await page.onTabChange(0);
    fixture.detectChanges();
    push.requestPushPermissions.mockResolvedValueOnce('granted');
    await press('Enable Push');
    expect([page.currentIdx, page.pushEnabled]).toEqual([2, true]);
  });

  it('is done once a guest has left it, and leads those who return to the menu', async () => {
    // Stored beforehand to show that leaving adds the completion flag without dropping the
    // settings already there.
    TestBed.inject(StateDispatcher).dispatch(
      'MOBILE_APP_SETTINGS',
      new MobileAppSettings({ punchhDeviceId: 'phone-1' }),
    );
    await open();
    page.ionViewDidLeave();
    expect(TestBed.inject(AppStateSelectors).snapshot.mobileAppSettings).toMatchObject({
      onboardingComplete: true,
      punchhDeviceId: 'phone-1',
    });
    // The second leave finds the flag stored and skips the headers. The mock is shared by the
    // tests of this suite, so the count of 1 also relies on no other test leaving the page.
    page.ionViewDidLeave();
    expect(headers).toHaveBeenCalledTimes(1);

    await open();
    // The page starts this navigation without awaiting it, so the address has to be polled.
    await vi.waitFor(() => expect(TestBed.inject(Router).url).toBe('/menu'));
  });

  it('lets the guest choose between pickup and delivery at any other address', async () => {
    // The query alone makes the address differ from the exact one compared in constructPage, so
    // appHome stays false.
    await open('/order/app-home?from=link');
    expect(fixture.nativeElement.querySelectorAll('.card a')).toHaveLength(2);
  });
});
