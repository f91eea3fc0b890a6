import { settingsStore } from './app/core/settings/settings-store';

// Spec files share a window and what was loaded there: none may begin with the settings of the one
// before, on its page, or as its guest.
for (const key of Object.keys(settingsStore)) Reflect.deleteProperty(settingsStore, key);
localStorage.clear();
sessionStorage.clear();
history.replaceState(null, '', '/');
document.body.replaceChildren();

// On a busy machine a sandbox takes its time, above all to start.
vi.setConfig({ testTimeout: 30_000, hookTimeout: 60_000 });
const { waitFor } = vi;
vi.waitFor = (callback, options = 10_000) => waitFor(callback, options);

// What jsdom lacks and the interface kit asks for.
const nothing = (): void => undefined;

globalThis.matchMedia ??= ((query: string) => ({
  matches: false,
  media: query,
  onchange: null,
  addEventListener: nothing,
  removeEventListener: nothing,
  addListener: nothing,
  removeListener: nothing,
  dispatchEvent: () => false,
})) as typeof matchMedia;

class SilentObserver {
  observe = nothing;
  unobserve = nothing;
  disconnect = nothing;
  takeRecords = (): [] => [];
}
globalThis.ResizeObserver ??= SilentObserver as unknown as typeof ResizeObserver;
globalThis.IntersectionObserver ??= SilentObserver as unknown as typeof IntersectionObserver;
Element.prototype.scrollTo ??= nothing;
Element.prototype.scrollIntoView ??= nothing;
