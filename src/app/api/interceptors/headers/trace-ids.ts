import { settingsStore } from '../../../core/settings/settings-store';
import { deviceStorage, tabStorage } from '../../../core/util/browser-storage';
import { deviceIdentifier } from './device';

const TRACE_ID = 'qv_trace_id';
const SESSION_ID = 'qv_session_id';

/** Names this device to the platform's support until the browser's storage is cleared. */
export async function traceId(): Promise<string> {
  const id = deviceStorage.get(TRACE_ID) ?? (settingsStore.isMobileApp ? await deviceTraceId() : randomId(TRACE_ID));
  deviceStorage.set(TRACE_ID, id);
  tabStorage.set(TRACE_ID, id); // failure reports and the diagnostic coupon words read this copy
  return id;
}

/** Names this tab's visit; signing out removes it, and the next request starts a new one. */
export function sessionId(): string {
  const id = tabStorage.get(SESSION_ID) ?? randomId(SESSION_ID);
  tabStorage.set(SESSION_ID, id);
  return id;
}

async function deviceTraceId(): Promise<string> {
  try {
    return grouped(btoa(await deviceIdentifier()).replaceAll('=', ''));
  } catch {
    return randomId('device');
  }
}

function randomId(purpose: string): string {
  if (typeof crypto.randomUUID === 'function') return crypto.randomUUID(); // missing on pages without https
  const now = Date.now();
  const digits = [...String(now)].reverse().join(',');
  const pieces = [
    `${digits}_${purpose}_${settingsStore.apiBaseUrl}`,
    `${now}_${navigator.userAgent}`,
    `${now}_${navigator.language}`,
  ];
  const joined = pieces.map((piece) => btoa(piece).slice(0, 16)).join('');
  return grouped(btoa(joined.toLowerCase().replaceAll('=', '')));
}

/** Groups of 8, 4, 4, 4, 4 and 8 characters; what is longer is cut. */
function grouped(text: string): string {
  return text
    .match(/^(.{1,8})(.{1,4})?(.{1,4})?(.{1,4})?(.{1,4})?(.{1,8})?/)!
    .slice(1)
    .filter(Boolean)
    .join('-');
}
