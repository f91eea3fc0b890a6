import { settingsStore } from '../../../core/settings/settings-store';
import { parseAddress } from '../../request/addresses';
import { appVersion } from './device';
import { sessionId, traceId } from './trace-ids';

/*
 * What the interceptors put on every request to the platform. It stands here, free of the framework, because the early
 * read of the menu goes out before there are interceptors and must look the same.
 */

const JSON_BODY = { 'Content-Type': 'application/json' };

/** Names the brand, the device, the visit and the app's version. */
export async function traceHeaders(): Promise<Record<string, string>> {
  const version = settingsStore.isMobileApp ? await appVersion() : undefined;
  return {
    ...JSON_BODY,
    clientid: settingsStore.apiClientId ?? '',
    'x-qvapi-trace-id': await traceId(),
    'x-qvapi-session-id': sessionId(),
    ...(version && { 'x-app-version': version }),
  };
}

/** The bot defence's cookies of this page. */
export function botDefenceHeaders(): Record<string, string> {
  if (!settingsStore.pxEnabled) return {};
  const cookies = document.cookie.split('; ').filter((cookie) => cookie.startsWith('_px'));
  return { ...JSON_BODY, ...(cookies.length && { perimeterX: cookies.join(',') }) };
}

export function cdnHeaders(): Record<string, string> {
  if (!settingsStore.enableApiCdn) return {};
  return { ...JSON_BODY, clientid: settingsStore.apiClientId ?? '', 'x-quorva-api': '1' };
}

/** A served site may reach the API through its own host. */
export function cdnAddress(url: string): string {
  const { enableApiCdn, isMobileApp, switchApiHostToHostDomainForWeb } = settingsStore;
  const isServedSite = !isMobileApp && !location.origin.includes('localhost');
  if (!enableApiCdn || !isServedSite || !switchApiHostToHostDomainForWeb) return url;
  const { pathname, search } = parseAddress(url);
  return location.origin + pathname + search;
}

export function needsSiteCookies(url: string): boolean {
  const { sendXhrWithCredentials, isMobileApp } = settingsStore;
  return !!sendXhrWithCredentials && !isMobileApp && parseAddress(url).hostname === location.hostname;
}

/** The clearance of a solved challenge is a cookie of the API's host. */
export function needsClearanceCookie(url: string): boolean {
  const { enableCloudflareManagedChallengeInterceptor, isMobileApp, enableNativeHTTP, apiBaseUrl } = settingsStore;
  if (!enableCloudflareManagedChallengeInterceptor || (isMobileApp && enableNativeHTTP)) return false;
  const apiHost = parseAddress(apiBaseUrl!).host;
  return location.host !== apiHost && parseAddress(url).host === apiHost;
}
