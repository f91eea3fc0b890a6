/*
 * Checks how push tokens, push messages and permissions are handled, and whether a local message
 * becomes a notification or an alert. Both services get fake app dependencies that write what they
 * receive into the arrays below, which the tests then compare. One subject plays the guest's
 * return to the app for both services. The local notifications plugin itself is not replaced; only
 * the browser features beneath it are.
 */
import { Injectable } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { Subject } from 'rxjs';
import { QuorvaPushProviders } from '../../../core/contracts/tokens';
import { NativeShellService } from '../../../core/flows/native-shell-service';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateActions } from '../../../core/state/actions/app-state-actions';
import { LocalNotificationService } from './local-notification-service';
import { PushNotificationService } from './push-notification-service';

const plugin = {
  checkPermissions: vi.fn(),
  requestPermissions: vi.fn(),
  addListener: vi.fn(),
  register: vi.fn(),
  removeAllDeliveredNotifications: vi.fn(async () => undefined),
  removeAllListeners: vi.fn(async () => undefined),
};

/**
 * Keeps nothing for late subscribers: a return emitted before a service waits for it is lost, so
 * the tests must repeat it or watch for the subscription.
 */
const resume = new Subject<void>();
/**
 * Read at each call of the fake platform's `is`, so a test can change the phone midway.
 */
let platform: string;
const questions: any[] = [];
const tokens: object[] = [];
let agrees: boolean;
const heard: unknown[] = [];

/**
 * Fails in both ways, with a rejected promise for a token and a direct throw for a message. It
 * stands first in the provider list, so the other provider hears something only if neither failure
 * stops the round.
 */
@Injectable({ providedIn: 'root' })
class FailingProvider {
  initProvider = () => undefined;
  onPushTokenReceived = () => Promise.reject(new Error('offline'));
  onPushNotificationReceived = () => {
    throw new Error('unreadable');
  };
}

@Injectable({ providedIn: 'root' })
class HearingProvider {
  initProvider = () => heard.push('start');
  onPushTokenReceived = (token: object) => heard.push(token);
  onPushNotificationReceived = (message: object) => heard.push(message);
}

beforeEach(() => {
  questions.length = tokens.length = 0;
  agrees = true;
  platform = 'ios';
  settingsStore.loggerLevels = [];
  TestBed.configureTestingModule({
    providers: [
      { provide: QuorvaPushProviders, useValue: [async () => FailingProvider, async () => HearingProvider] },
      { provide: Platform, useValue: { resume, is: (name: string) => name === platform } },
      {
        provide: AppStateActions,
        useValue: {
          // Records the question, then answers true through the comma operator; that is the answer
          // expected wherever an alert is shown.
          ask: async (question: object) => (questions.push(question), true),
          setPushTokens: (record: object) => tokens.push(record),
        },
      },
      {
        provide: NativeShellService,
        useValue: {
          askToGoToSettings: async () => agrees,
          // Resolves with the next return of the guest, not with an earlier one.
          waitForResume: () => new Promise<void>((back) => resume.subscribe(back)),
        },
      },
    ],
  });
});

describe('PushNotificationService', () => {
  const service = () => {
    const found = TestBed.inject(PushNotificationService);
    Reflect.set(found, 'pushNotifications', plugin); // a mocked package would not reach what other spec files have loaded
    return found;
  };

  it('gives tokens and messages to every provider, also behind one that fails', async () => {
    await service().start();
    // Calls the handler that `start` registered under the event's name. Nothing is awaited between
    // these calls and the checks, so providers and token records must be served within the call
    // itself.
    const emit = (event: string, value: object) =>
      plugin.addListener.mock.calls.find(([name]) => name === event)![1](value);

    emit('registration', { value: 'abc' });
    emit('pushNotificationReceived', { title: 'Lunch' });
    platform = 'android';
    emit('registration', { value: 'def' });
    expect(heard).toEqual(['start', { value: 'abc' }, { title: 'Lunch' }, { value: 'def' }]);
    // The same kind of event is stored by platform: "abc" arrives on ios and becomes the apn
    // token, "def" arrives on android and fills both the gcm and the fcm field.
    expect(tokens).toEqual([
      { apnToken: 'abc', gcmTokenReadability: false },
      { gcmToken: 'def', fcmToken: 'def', gcmTokenReadability: true },
    ]);
  });

  // Each list holds the plugin's answers in order, and the last one is the expected result. With
  // "denied" then "granted", the guest agrees to open the settings, comes back, and the second
  // answer counts. If the guest declines, or no offer is made, one answer has to do.
  it.each([
    ['granted', ['granted'], true, true],
    ['asked for', ['prompt', 'granted'], true, true],
    ['granted in the settings', ['denied', 'granted'], true, true],
    ['still refused in the settings', ['denied', 'denied'], true, true],
    ['left refused', ['denied'], false, true],
    ['refused, without an offer', ['denied'], true, false],
  ])('tells the permission: %s', async (_case, states, agreed, offerSettings) => {
    agrees = agreed;
    const answers = [...states];
    // Checking and requesting draw from one queue, so a call too many would get undefined as its
    // state.
    const answer = async () => ({ receive: answers.shift() });
    plugin.checkPermissions.mockImplementation(answer);
    plugin.requestPermissions.mockImplementation(answer);
    // The moment at which the service starts to wait is not known here, so the return is repeated
    // until the result is in.
    const back = setInterval(() => resume.next());
    expect(await service().requestPushPermissions(offerSettings)).toBe(states.at(-1));
    clearInterval(back);
    // An empty queue shows that the plugin was asked exactly as often as the case lists states.
    expect(answers).toEqual([]);
  });
});

describe('LocalNotificationService', () => {
  const shown: string[] = [];
  const lunch = { header: 'Lunch', message: 'Two for one', subtitle: 'Today' };
  const question = { header: 'Hungry?', message: 'Order now?', actions: [{ title: 'Yes' }, { title: 'No' }] };
  // Sets what the plugins see in a browser: `hidden` decides whether the app counts as active,
  // `permission` is both the current state and the answer to a request, and `broken` makes
  // creating a notification throw. Call it again to move the app to the foreground midway.
  const phone = (state: { hidden: boolean; permission?: string; broken?: boolean }) => {
    vi.spyOn(document, 'hidden', 'get').mockReturnValue(state.hidden);
    class Notification {
      static permission = state.permission ?? 'granted';
      static requestPermission = async () => Notification.permission;
      constructor(title: string, { body }: { body?: string } = {}) {
        if (state.broken) throw new Error('broken');
        if (title) shown.push(`${title}: ${body}`);
      }
      addEventListener(): void {
        return;
      }
    }
    vi.stubGlobal('Notification', Notification);
  };

  beforeEach(() => (shown.length = 0));
  afterEach(() => {
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
  });

  // The number is how many notifications are due. With one, there is no answer, because no
  // follow-up was given; with none, the alert's answer, true, comes back. The message has no
  // actions, so the alert's button falls back to "Ok".
  it.each([
    ['in the background, as a notification', { hidden: true }, 1],
    ['in the foreground, as an alert', { hidden: false }, 0],
    ['without permission, as an alert', { hidden: true, permission: 'denied' }, 0],
    ['when the phone fails to notify, as an alert', { hidden: true, broken: true }, 0],
  ])('shows a message %s', async (_case, state, notifications) => {
    phone(state);
    const answer = await TestBed.inject(LocalNotificationService).sendCustomNotification(lunch);
    expect(shown).toEqual(notifications ? ['Lunch: Two for one'] : []);
    expect(answer).toBe(notifications ? undefined : true);
    const alert = { title: 'Lunch', description: 'Two for one', subTitle: 'Today', button: 'Ok' };
    expect(questions).toEqual(notifications ? [] : [expect.objectContaining(alert)]);
  });

  it('asks the following question when the guest comes back', async () => {
    phone({ hidden: true });
    const answer = TestBed.inject(LocalNotificationService).sendCustomNotification(lunch, question);
    await vi.waitFor(() => expect(shown).toHaveLength(1));
    expect(questions).toEqual([]);
    // The app must be in the foreground before the return is emitted, because the follow-up goes
    // through the same choice again and would otherwise become a second notification.
    phone({ hidden: false });
    await vi.waitFor(() => expect(resume.observed).toBe(true));
    resume.next();
    expect(await answer).toBe(true);
    expect(questions).toEqual([
      expect.objectContaining({ title: 'Hungry?', description: 'Order now?', button: 'Yes', closeButton: 'No' }),
    ]);
  });
});
