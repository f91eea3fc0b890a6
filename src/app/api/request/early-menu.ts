import { environment } from '../../core/settings/environment';
import { deviceStorage } from '../../core/util/browser-storage';

/** What was asked for before the app had started. */
let early: { url: string; answer: Promise<Response> } | null = null;

/**
 * Asks for the chain-wide menu while the app is still getting ready, when that is what the guest will see first. Whoever
 * was here before may have a session or a store, and only the app itself knows what to ask for then.
 */
export function askForMenuEarly(): void {
  const { apiBaseUrl, apiClientId, globalMenuId, isMobileApp } = environment;
  const isMenu = /^\/(menu(\/|$)|$)/.test(location.pathname);
  if (!globalMenuId || isMobileApp || !isMenu || !isStranger()) return;
  const url = `${apiBaseUrl}/olo/restaurants/${globalMenuId}/menu?quorva=add-restaurant-to-menu&includedisabled=true`;
  const headers = { clientid: apiClientId ?? '', 'Content-Type': 'application/json', 'quorva-platform': 'web' };
  const answer = fetch(url, { headers });
  answer.catch(() => undefined); // the app asks again
  early = { url, answer };
}

/** Hands the early answer to the request that would ask the same; once, since later calls want news. */
export function takeEarlyMenu(url: string): Promise<Response> | null {
  if (early?.url !== url) return null;
  const { answer } = early;
  early = null;
  return answer;
}

function isStranger(): boolean {
  return deviceStorage.get('reduxStore') === null; // the kept state
}
