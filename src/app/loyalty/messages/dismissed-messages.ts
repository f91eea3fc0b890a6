import { deviceStorage } from '../../core/util/browser-storage';

/** Part of the stored lists' names on guests' devices, misspelling included. */
const SUFFIX = '_Campagain';

/** The messages that a guest never wants to see again; each guest of a device has their own list. */
export function dismissedMessages(email: string | undefined): number[] {
  const ids = deviceStorage.getJson(email + SUFFIX);
  return Array.isArray(ids) ? ids : [];
}

export function rememberDismissed(email: string | undefined, id: number): void {
  const ids = new Set([...dismissedMessages(email), id]);
  deviceStorage.setJson(email + SUFFIX, [...ids]);
}
