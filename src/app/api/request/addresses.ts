import { settingsStore } from '../../core/settings/settings-store';

/** An address as the browser understands it: "//host/path" and paths of the page's own host are completed. */
export function parseAddress(address: string): URL {
  return new URL(address, document.baseURI);
}

/** Whether the request goes to the host of the platform API, whatever its path. */
export function goesToApiHost(address: string): boolean {
  return parseAddress(address).hostname === parseAddress(settingsStore.apiBaseUrl!).hostname;
}

/** Whether the address lies below the base address of the platform API. Only such requests may carry the guest's session. */
export function isPlatformAddress(address: string): boolean {
  const base = parseAddress(settingsStore.apiBaseUrl!);
  const { origin, pathname } = parseAddress(address);
  return origin === base.origin && `${pathname}/`.startsWith(`${base.pathname.replace(/\/$/, '')}/`);
}

/** Whether the request pays for a bag and places its order. */
export function placesOrder(address: string): boolean {
  return /\/submit(\/|$)/.test(address);
}

/** The platform API's address without its "/api" segment; a host that begins with "api" keeps its name. */
export function withoutApiSegment(address: string): string {
  return address.replace(/^(\w+:\/\/[^/]+.*?|)\/api(?=\/|$)/, '$1');
}

/** Makes a text fit for logs: addresses lose their query, and the guest's token behind "/users/" is masked. */
export function textForLog(text: string): string {
  return text.replace(/\/users\/[^/?\s"]+/g, '/users/***').replace(/(\/[^\s?"]*)\?[^\s"]+/g, '$1');
}
