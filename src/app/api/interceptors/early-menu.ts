import { deviceStorage } from '../../core/util/browser-storage';
import { settingsStore } from '../../core/settings/settings-store';
import { menuAddress } from '../clients/ordering-addresses';
import {
  botDefenceHeaders,
  cdnAddress,
  cdnHeaders,
  needsClearanceCookie,
  needsSiteCookies,
  traceHeaders,
} from './headers/request-marks';

/** What was asked for before the app had started. */
let early: { url: string; answer: Promise<Response> } | null = null;

/**
 * Asks for the chain-wide menu while the app is still getting ready, when that is what the guest will see first. Whoever
 * was here before may have a session or a store, and only the app itself knows what to ask for then.
 */
export function askForMenuEarly(): void {
  const { globalMenuId, isMobileApp, isKiosk } = settingsStore;
  const isMenu = /^\/(menu(\/|$)|$)/.test(location.pathname);
  if (!globalMenuId || isMobileApp || isKiosk || !isMenu || !isStranger()) return;
  const { url: path, query } = menuAddress(globalMenuId);
  const url = `${path}?${query.map((pair) => pair.join('=')).join('&')}`;
  const answer = send(cdnAddress(url));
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

async function send(url: string): Promise<Response> {
  const headers = { ...(await traceHeaders()), ...botDefenceHeaders(), ...cdnHeaders(), 'quorva-platform': 'web' };
  return fetch(url, {
    headers,
    credentials: needsSiteCookies(url) || needsClearanceCookie(url) ? 'include' : undefined,
  });
}

function isStranger(): boolean {
  return deviceStorage.get('reduxStore') === null; // the kept state
}
