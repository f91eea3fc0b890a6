/*
 * Tests what the phone shell does with the back button, with a click on a link and with an
 * outdated version. Services are replaced by small stubs that record calls, so the order of
 * decisions in `PhoneStart` and `ForcedUpdateService` can be read from what was called. Empty
 * stubs stand in where a service is only injected.
 */
import { Location } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { AlertController } from '@ionic/angular/alert-controller';
import { ModalController } from '@ionic/angular/modal-controller';
import { NativeShellService } from '../../core/flows/native-shell-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppLinkService } from './deep-links/app-link-service';
import { ForcedUpdateService } from './forced-update-service';
import { PhoneStart } from './phone-start';
import { PushNotificationService } from '../services/notifications/push-notification-service';

const provide = (token: unknown, useValue: unknown) => ({ provide: token, useValue });

describe("Android's back button", () => {
  // One list for all rows: the stubs and the drawer's button write to it, so it shows both what
  // was closed and that nothing else was.
  const done: string[] = [];
  const overlay = (name: string) => ({ dismiss: async () => done.push(name) });
  const drawer = '<div class="c-navbar__drawer active"><button class="c-navbar__drawer__close"></button></div>';

  afterEach(() => document.body.replaceChildren());

  it.each([
    ['closes only the modal above an open drawer', true, drawer, true, ['modal']],
    ['closes the drawer', false, drawer, true, ['drawer']],
    ['goes back', false, '', true, ['back']],
    ['leaves the app', false, '', false, []],
  ])('%s', async (_, hasModal, html, canGoBack, expected) => {
    // Emptied in place, because the list outlives each row and the stubs hold on to it.
    done.length = 0;
    document.body.innerHTML = html;
    document.querySelector('button')?.addEventListener('click', () => done.push('drawer'));
    TestBed.configureTestingModule({
      providers: [
        provide(ModalController, { getTop: async () => (hasModal ? overlay('modal') : undefined) }),
        provide(AlertController, { getTop: async () => undefined }),
        provide(Location, { back: () => done.push('back') }),
        ...[NativeShellService, PushNotificationService, AppLinkService].map((service) => provide(service, {})),
      ],
    });
    // The first three rows resolve with nothing. In the last one `goBack` reaches `App.exitApp()`,
    // whose refusal in a browser becomes the text compared below.
    const leaving = await TestBed.inject(PhoneStart)
      .goBack(canGoBack)
      .catch((failure: Error) => failure.message);
    expect(done).toEqual(expected);
    expect(leaving).toBe(expected.length ? undefined : 'Not implemented on web.'); // a browser doesn't let the app go
  });
});

it('follows a plain link to the brand’s sites like one that the phone hands over', () => {
  const follow = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provide(NativeShellService, { initializePunchhHeaders: vi.fn() }),
      provide(AppLinkService, { follow }),
      ...[PushNotificationService, ModalController, AlertController].map((service) => provide(service, {})),
    ],
  });
  Object.assign(settingsStore, { mealTimeMenubaseUrl: 'https://order.brand.example' });
  // The spy still lets the listeners be added; it only gives access to the handler that
  // `startShell` registers, which is otherwise out of reach.
  const listening = vi.spyOn(document, 'addEventListener');
  TestBed.inject(PhoneStart).startShell();
  const [, clicked] = listening.mock.calls.find(([type]) => type === 'click')!;
  listening.mockRestore();
  document.body.innerHTML = '<a href="https://order.brand.example/order/finder">Find your <b>Tarvo’s</b></a>';
  // Handed over by hand: the shell of another spec file may still listen on this page, and would take the click.
  const click = { target: document.querySelector('b'), preventDefault: vi.fn() } as unknown as MouseEvent;
  // The target is the `b` inside the link, so the handler has to climb to the `a` to find the
  // address. The fake event has no `defaultPrevented`, which counts as not yet handled.
  (clicked as (event: Event) => void)(click);
  expect(click.preventDefault).toHaveBeenCalled();
  expect(follow.mock.calls).toEqual([['https://order.brand.example/order/finder']]);
  document.body.replaceChildren();
});

describe('ForcedUpdateService', () => {
  // The first row needs numbers compared part by part: as text, 2.9.1 would come after 2.10.0. In
  // the second a missing last part counts as zero, so the versions are equal, and in the third an
  // empty minimum asks for nothing.
  it.each([
    ['2.9.1', '2.10.0', true],
    ['2.10', '2.10.0', false],
    ['3.0', '', false],
  ])('with version %s installed and %j the minimum: update needed is %s', async (installed, minimum, needed) => {
    const shell = { updateRequired: false, notifyForcedUpdate: vi.fn(async () => undefined) };
    Object.assign(settingsStore, { requireForcedUpdate: true, firebaseUpdateKey: 'minimum' });
    TestBed.configureTestingModule({ providers: [provide(NativeShellService, shell)] });
    const service = TestBed.inject(ForcedUpdateService);
    // Both versions would come from plugins. Replacing the two methods leaves the comparison and
    // the flag to the real code.
    vi.spyOn(service, 'minimumVersion').mockResolvedValue(minimum);
    vi.spyOn(service, 'installedVersion').mockResolvedValue(installed);
    await service.checkVersion();
    service.remind();
    // Two calls when an update is needed: one from `checkVersion` itself and one from `remind`,
    // which relies on the flag set before. Otherwise the flag stays false and both are silent.
    expect(shell.notifyForcedUpdate).toHaveBeenCalledTimes(needed ? 2 : 0);
  });
});
