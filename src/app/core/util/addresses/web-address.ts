import { settingsStore } from '../../settings/settings-store';

/** Null for what is no address. `URL.canParse` is missing in the oldest browsers that we serve. */
export function toUrl(address: string): URL | null {
  try {
    return new URL(address);
  } catch {
    return null;
  }
}

/** The address if it leads to a web page. For addresses from outside: others could run a script or open another app. */
export function webAddress(address: unknown): string | null {
  if (typeof address !== 'string') return null;
  return /^https?:$/.test(toUrl(address)?.protocol ?? '') ? address : null;
}

/** The query of the address that the site was opened with; redirects and the guest's first steps leave it out. */
export function openingQuery(): URLSearchParams {
  const [opening] = performance.getEntriesByType('navigation');
  return new URL(opening?.name || location.href, location.origin).searchParams;
}

/** Whether the address leads to one of the brand's sites. A phone hands such links back to the app. */
export function isBrandSite(address: string): boolean {
  const { apiClientId, baseUrl, mealTimeMenubaseUrl, cateringbaseUrl } = settingsStore;
  const host = toUrl(address)?.hostname;
  if (!host) return false;
  const sites = [baseUrl, mealTimeMenubaseUrl, cateringbaseUrl];
  return `.${host}`.endsWith(`.${apiClientId}.com`) || sites.some((site) => site && toUrl(site)?.hostname === host);
}

/** Opens a page that gets no hold on this one. `BrowserLauncherService` also knows the phone's browsers and the kiosk. */
export function openPage(address: string | undefined, target: '_blank' | '_self' = '_blank'): void {
  window.open(address, target, 'noopener, noreferrer');
}
