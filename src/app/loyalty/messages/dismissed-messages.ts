/** Part of the stored lists' names on guests' devices, misspelling included. */
const SUFFIX = '_Campagain';

/** The messages that a guest never wants to see again; each guest of a device has their own list. */
export function dismissedMessages(email: string | undefined): number[] {
  try {
    const ids: unknown = JSON.parse(localStorage.getItem(email + SUFFIX) ?? '[]');
    return Array.isArray(ids) ? ids : [];
  } catch {
    return []; // damaged: the messages show again
  }
}

export function rememberDismissed(email: string | undefined, id: number): void {
  const ids = new Set([...dismissedMessages(email), id]);
  try {
    localStorage.setItem(email + SUFFIX, JSON.stringify([...ids]));
  } catch {
    // a browser that keeps nothing: the loyalty service still forgets the message
  }
}
