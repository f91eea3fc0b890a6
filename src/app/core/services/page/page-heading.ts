/**
 * Gives the focus to the heading of the page in view, where a screen reader then begins. For when what the guest had pressed
 * is gone. False while the page has none yet.
 */
export function focusPageHeading(): boolean {
  const headings = [...document.querySelectorAll<HTMLElement>('ion-router-outlet h1')];
  const heading = headings.find(({ offsetParent }) => offsetParent); // pages that wait in the stack are hidden
  if (!heading) return false;
  focusText(heading);
  return true;
}

/**
 * For what is read, not pressed: a second press of Enter changes nothing there. After a key it comes into view; after a tap the
 * page stays, since the guest may have scrolled on.
 */
export function focusText(text: HTMLElement): void {
  text.tabIndex = -1;
  text.focus({ preventScroll: !document.body.hasAttribute('data-by-key') });
}
