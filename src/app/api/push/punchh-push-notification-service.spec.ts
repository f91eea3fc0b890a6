/*
 * Drives the push service against a real app store and a fake HTTP backend, while saving the
 * profile, showing a message and the account provider are stubs. One test follows a message from
 * its arrival to the requests that mark things as read; the other follows a token from before
 * sign-in through a failed save to a changed value. State is set by dispatching actions, since the
 * service reads the signed-in guest from the store.
 */
import { provideHttpClient } from '@angular/common/http';
import {
  type HttpTestingController as Http,
  HttpTestingController,
  provideHttpClientTesting,
} from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { LocalNotifier, type NotificationContent } from '../../core/contracts/local-notifier';
import { QuorvaSSOProvider } from '../../core/contracts/tokens';
import { User } from '../../core/models/guests/user';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { PunchhPushNotificationService } from './punchh-push-notification-service';

describe('PunchhPushNotificationService', () => {
  const shown: NotificationContent[] = [];
  const updateUser = vi.fn(async () => undefined);
  let service: PunchhPushNotificationService;
  let http: Http;
  const dispatch = (type: string, payload: unknown) =>
    TestBed.inject(AppStateSelectors)
      .getStore()
      .dispatch({ type, payload } as { type: string });
  // The service sends its requests after awaited steps, so expectOne throws until the request is
  // there and waitFor keeps trying.
  const answer = async (path: string, body: object | null) =>
    (await vi.waitFor(() => http.expectOne((request) => request.url.endsWith(path)))).flush(body);

  // The list, the mock and settingsStore outlive a single test, and the second test switches
  // supportsAPIv5 off, so all are reset here.
  beforeEach(() => {
    localStorage.clear();
    shown.length = 0;
    updateUser.mockClear();
    Object.assign(settingsStore, { apiBaseUrl: '/api', supportsAPIv5: true, isMobileApp: true, loggerLevels: [] });
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        provideAppStore(),
        { provide: AppStateActions, useValue: { updateUser } },
        { provide: QuorvaSSOProvider, useValue: {} },
        {
          provide: LocalNotifier,
          useValue: { sendCustomNotification: async (content: NotificationContent) => shown.push(content) },
        },
      ],
    });
    service = TestBed.inject(PunchhPushNotificationService);
    http = TestBed.inject(HttpTestingController);
  });
  afterEach(() => Object.assign(settingsStore, { isMobileApp: false }));

  it('shows a message and marks messages and notifications as read, each where it belongs', async () => {
    dispatch('AUTHENTICATE', new User({ userId: 'A' }));
    const received = service.onPushNotificationReceived({ title: 'Lunch', body: 'Two for one' });
    // Just the first entry may be marked: the second is addressed to all and the third has no id,
    // which leaves '1'.
    const messages = [
      { message_id: 1, message_type: 'user_specific' },
      { message_id: 2, message_type: 'all' },
      { message_type: 'user_specific' },
    ];
    await answer('/messages', messages);
    await answer('/notifications', [{ id: 7 }, { id: 8 }]);

    const readMessages = await vi.waitFor(() => http.expectOne('/api/punchh/api2/mobile/message_readerships'));
    const readNotifications = await vi.waitFor(() => http.expectOne('/api/punchh/api2/mobile/offers/mark_read'));
    expect(readMessages.request.body).toEqual({ user_rich_notifications: '1' });
    expect(readNotifications.request.body).toEqual({ user_notifications: '7, 8' });
    readMessages.flush({});
    // The failed marking must stay inside the service: awaiting received below would throw if it
    // came out.
    readNotifications.flush(null, { status: 500, statusText: 'Server error' });
    await received;
    expect(shown).toEqual([{ header: 'Lunch', message: 'Two for one' }]);
  });

  it('saves a token once somebody is signed in, and again only when it changed or was not saved', async () => {
    settingsStore.supportsAPIv5 = false;
    service.initProvider();
    // Nobody is signed in yet, so the token is parked and nothing is saved.
    await service.onPushTokenReceived({ value: 'first' });
    expect(updateUser).not.toHaveBeenCalled();

    // The settings have to be there before the sign-in, because a parked token is looked at when
    // authentication changes and stays parked without them.
    dispatch('MOBILE_APP_SETTINGS', {});
    updateUser.mockRejectedValueOnce(new Error('offline'));
    dispatch('AUTHENTICATE', new User({ userId: 'A' }));
    await vi.waitFor(() => expect(updateUser).toHaveBeenCalledTimes(1));
    // The first 'first' repeats the save that was rejected, the second is skipped as already
    // saved, and 'second' is new: three calls with the one from sign-in.
    for (const value of ['first', 'first', 'second']) await service.onPushTokenReceived({ value });
    expect(updateUser.mock.calls.map(([profile]: unknown[]) => (profile as { apn_token: string }).apn_token)).toEqual([
      'first',
      'first',
      'second',
    ]);
  });
});
