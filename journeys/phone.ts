/*
 * Puts a scripted phone behind Capacitor's bridge script, so that the app in a browser believes it
 * runs natively. `connect` gives the page its list of plugins and a channel; a call then goes
 * through `toPhone` to `take`, which records it, finds its answer and hands the result back to
 * `fromNative`. Events take only the second half of that path: `tell` uses the callback id that a
 * listener left behind. Calls of the HTTP plugin are really sent, but only to the sandbox.
 */
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { productionSettings } from '../src/app/core/settings/production-settings';
import { ROOT, type System, nativePlugins } from './native-plugins';

type Options = Record<string, unknown>;

/**
 * What the bridge script posts for one plugin call. The result must carry the same `callbackId`,
 * as that is how the page finds who is waiting.
 */
interface Call {
  callbackId: string;
  pluginId: string;
  methodName: string;
  options: Options;
}

interface HttpOptions {
  url: string;
  method: string;
  params: Record<string, string>;
  headers: Record<string, string>;
  data?: unknown;
}

/**
 * The two globals used inside the page: `fromNative` takes in results, and `toPhone` is the
 * function that `connect` exposes.
 */
interface Bridge {
  Capacitor: { fromNative(result: object): void };
  toPhone(call: Call): Promise<object | null>;
}

/** What every plugin has without declaring it. */
const INHERITED = ['addListener', 'removeListener', 'removeAllListeners', 'checkPermissions', 'requestPermissions'];

/**
 * The native side of a phone. The page talks to it through Capacitor's own bridge script, and finds exactly the plugins and
 * methods that the packages bring. Its guest has allowed everything, until a journey says otherwise in `answers`.
 */
export class Phone {
  /** By "Plugin.method"; one that throws fails the call, and a method without an entry just succeeds. */
  readonly answers: Record<string, (options: Options) => unknown> = {
    'App.getInfo': () => ({ id: 'example.tarvos.ordering', name: "Tarvo's", version: '1.0.0', build: '1' }),
    'CapacitorHttp.request': (options) => this.request(options as unknown as HttpOptions),
    'Device.getId': () => ({ identifier: 'phone-1' }),
    'Device.getInfo': () => ({ platform: this.system, osVersion: '18.0', model: 'Stand-in' }),
    'FirebaseRemoteConfig.getString': () => ({ value: '1.0.0' }),
    'Geolocation.checkPermissions': () => ({ location: 'granted' }),
    'Geolocation.getCurrentPosition': () => ({ coords: { latitude: 40.06, longitude: -82.93, accuracy: 10 } }),
    'Network.getStatus': () => ({ connected: true }),
    'PushNotifications.checkPermissions': () => ({ receive: 'granted' }),
    'Radar.getLocation': () => ({ location: { accuracy: 10 } }),
    'Radar.getLocationPermissionsStatus': () => ({ status: 'GRANTED_BACKGROUND' }),
    'Radar.startTrip': () => ({ status: 'SUCCESS' }),
    'Radar.updateTrip': () => ({ status: 'SUCCESS' }),
    'ScreenBrightness.getBrightness': () => ({ brightness: 0.4 }),
  };
  /** Plugins whose every call fails. */
  readonly broken = new Set<string>();
  /**
   * Holds every call in the order of arrival, including those that fail, so `asked` also counts
   * attempts.
   */
  private readonly calls: Call[] = [];
  private listeners: Call[] = [];

  constructor(
    private readonly page: Page,
    private readonly system: System,
    private readonly sandbox: string,
  ) {}

  /**
   * Must run before the first page loads, since init scripts take effect only with the next
   * document. They then run again on every load.
   */
  async connect(): Promise<void> {
    // From these headers the bridge learns which plugins and methods exist natively. Listeners are
    // of the type "callback" because they can receive many results; a promise settles once.
    const headers = [...nativePlugins(this.system)].map(([name, methods]) => ({
      name,
      methods: [...methods, ...INHERITED].map((method) => ({
        name: method,
        rtype: /^(add|remove)Listener$/.test(method) ? 'callback' : 'promise',
      })),
    }));
    await this.page.exposeFunction('toPhone', (call: Call) => this.take(call));
    await this.page.addInitScript(
      ({ system, PluginHeaders }) => {
        const bridge = window as unknown as Bridge;
        // A null result means that there is nothing to tell the page, so no reply is sent.
        const send = async (call: Call) => {
          const result = await bridge.toPhone(call);
          if (result) bridge.Capacitor.fromNative(result);
        };
        // Android's channel takes JSON text and the one of iOS takes the object itself, so only
        // the first has to parse. On iOS the bridge also puts synchronous questions through
        // `prompt`; the substitute answers "false" at once and no dialog opens.
        const channel =
          system === 'android'
            ? { androidBridge: { postMessage: (text: string) => send(JSON.parse(text)) } }
            : { webkit: { messageHandlers: { bridge: { postMessage: send } } }, prompt: () => 'false' };
        Object.assign(window, channel, { Capacitor: { Plugins: { App: {} }, PluginHeaders } });
      },
      { system: this.system, PluginHeaders: headers },
    );
    const script = 'node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js'; // the same on iOS
    await this.page.addInitScript({ path: join(ROOT, script) });
  }

  /** The options of each call of "Plugin.method" so far. */
  asked(method: string): Options[] {
    return this.calls.filter((call) => nameOf(call) === method).map(({ options }) => options);
  }

  /**
   * Worth waiting for before `tell`, which does nothing when nobody listens.
   */
  listensTo(plugin: string, event: string): boolean {
    return this.listenersOf(plugin, event).length > 0;
  }

  /**
   * Each result reuses the id of the `addListener` call, so the same listener can be told again
   * and again.
   */
  async tell(plugin: string, event: string, data: object = {}): Promise<void> {
    for (const { callbackId } of this.listenersOf(plugin, event)) {
      const result = { callbackId, success: true, data };
      await this.page.evaluate((told) => (window as unknown as Bridge).Capacitor.fromNative(told), result);
    }
  }

  /** The guest comes back to the app. */
  async resume(): Promise<void> {
    await this.page.evaluate(() => void document.dispatchEvent(new Event('resume')));
  }

  private listenersOf(plugin: string, event: string): Call[] {
    return this.listeners.filter(({ pluginId, options }) => pluginId === plugin && options['eventName'] === event);
  }

  private async take(call: Call): Promise<object | null> {
    const { callbackId, pluginId, methodName, options } = call;
    this.calls.push(call);
    if (methodName === 'addListener') this.listeners.push(call);
    // The listener to remove is named by the id in the options. The call's own `callbackId` is a
    // different one.
    if (methodName === 'removeListener') {
      this.listeners = this.listeners.filter((listener) => listener.callbackId !== options['callbackId']);
    }
    // Adding or removing a listener gets no reply, because a result under that id would look like
    // an event. `removeAllListeners` ends in an "s", passes this line and gets the reply that its
    // promise needs.
    if (methodName.endsWith('Listener')) return null;
    try {
      if (this.broken.has(pluginId)) throw new Error(`${pluginId} is broken`);
      // A method without an entry gives undefined, which becomes an empty object, and `await` lets
      // an entry return a promise. Whatever is thrown here turns into a failed result for the
      // page.
      return { callbackId, success: true, data: (await this.answers[nameOf(call)]?.(options)) ?? {} };
    } catch (failure) {
      return { callbackId, success: false, error: { message: (failure as Error).message } };
    }
  }

  /** The phone's own HTTP client, which reaches the sandbox in the place of the platform and Radar, and nothing else. */
  private async request({ url, method, params, headers, data }: HttpOptions): Promise<object> {
    // An address that begins with the platform's base continues under `/api` of the sandbox, and
    // one of Radar's under `/radar`. Any other keeps its own host and is refused below, as if the
    // host could not be found.
    const address = new URL(
      url
        .replace(productionSettings.apiBaseUrl!, `${this.sandbox}/api`)
        .replace(productionSettings.radarBaseUrl!, `${this.sandbox}/radar`),
    );
    // An origin has neither a path nor a closing slash, so `sandbox` must be given in just that
    // form.
    if (address.origin !== this.sandbox) throw new Error(`Unable to resolve host "${address.host}"`);
    for (const [name, value] of Object.entries(params)) address.searchParams.append(name, value);
    // Text goes out as it is and anything else as JSON. Missing data stays undefined, so a GET is
    // sent without a body, as `fetch` requires.
    const body = typeof data === 'string' ? data : JSON.stringify(data);
    const answer = await fetch(address, { method: method.toUpperCase(), headers, body });
    // Returns the address the app asked for, so the sandbox's own does not show.
    return { url, status: answer.status, headers: Object.fromEntries(answer.headers), data: await answer.text() };
  }
}

const nameOf = ({ pluginId, methodName }: Call) => `${pluginId}.${methodName}`;
