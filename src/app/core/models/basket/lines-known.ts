import type { Basket } from './basket';

/**
 * False for a basket that was not read since it came back from the browser's storage, or since the answer to a change was
 * lost: it only looks empty (or shows the lines of a while ago), so read it before showing or copying its lines.
 */
export function linesKnown(basket: Basket): boolean {
  return !basket.linesUnread;
}
