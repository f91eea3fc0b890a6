import { tabStorage } from '../../../core/util/browser-storage';

/** Where a tab keeps the clearance that the bot defence handed to the in-app browser. */
export const CLEARANCE = {
  cookie: 'http_native_cookie',
  userAgent: 'http_native_user_agent',
  extraHeaders: 'http_native_extra_headers',
};

/** Reads the clearance from the fragment of the API host's landing page and keeps it for the requests to come. */
export function keepClearance(fragment: string): void {
  const handed = new URLSearchParams(fragment);
  const cookies = [...handed].filter(([name]) => !['extra-headers', 'user-agent'].includes(name));
  tabStorage.set(CLEARANCE.cookie, cookies.map(([name, value]) => `${name}=${value}; `).join(''));
  tabStorage.set(CLEARANCE.userAgent, handed.get('user-agent') ?? '');
  tabStorage.set(CLEARANCE.extraHeaders, handed.get('extra-headers') ?? '');
}
