/**
 * One of the browser's two storages. It may be full, or blocked so that even its name throws: nothing here fails, and what
 * the browser refuses is remembered until the page goes.
 */
class BrowserStorage {
  /** Each with the stored text that it failed to replace: what another tab writes later is newer. */
  private readonly refused = new Map<string, { text: string; over: string | null }>();

  /** @param guestKeys What leaves with the guest; a name that ends in "-" stands for all keys that begin with it. */
  constructor(
    private readonly name: 'localStorage' | 'sessionStorage',
    private readonly guestKeys: string[],
  ) {}

  get(key: string): string | null {
    const stored = this.attempt((storage) => storage.getItem(key)) ?? null;
    const refused = this.refused.get(key);
    return refused?.over === stored ? refused.text : stored;
  }

  /** Null also for a damaged text. Anybody may have written there: the type is a hope, to be checked where it matters. */
  getJson<T = unknown>(key: string): T | null {
    try {
      return JSON.parse(this.get(key) ?? 'null');
    } catch {
      return null;
    }
  }

  set(key: string, text: string): void {
    this.refused.delete(key);
    const isStored = this.attempt((storage) => {
      storage.setItem(key, text);
      return true;
    });
    if (!isStored) this.refused.set(key, { text, over: this.get(key) });
  }

  setJson(key: string, value: unknown): void {
    this.set(key, JSON.stringify(value));
  }

  remove(key: string): void {
    this.refused.delete(key);
    this.attempt((storage) => storage.removeItem(key));
  }

  forgetGuest(): void {
    for (const key of [...(this.attempt(Object.keys) ?? []), ...this.refused.keys()]) {
      if (this.guestKeys.some((name) => (name.endsWith('-') ? key.startsWith(name) : key === name))) this.remove(key);
    }
  }

  /** For a device that goes to the next guest. */
  clear(): void {
    this.refused.clear();
    this.attempt((storage) => storage.clear());
  }

  private attempt<T>(use: (storage: Storage) => T): T | undefined {
    try {
      return use(globalThis[this.name]);
    } catch {
      return undefined;
    }
  }
}

/** Shared by all tabs, and there after a restart. */
export const deviceStorage = new BrowserStorage('localStorage', [
  'appleUser',
  'par_iframe_html',
  'par_iframe_timestamp',
  'selectedHandoffMode',
  'confirmationHandOff',
  'isFrompassive',
  'selectedOptionFromSinglePDP',
  'singleItemSelectedOptions',
  'order-start-time-',
  'userOnTheWay-',
  'dineInOrderPlacedTime',
  'ordersBefore',
  'radarTrip',
]);

/** This tab's own; it outlives a reload. */
export const tabStorage = new BrowserStorage('sessionStorage', ['qv_session_id', 'showBanner', 'checkoutPlace']);
