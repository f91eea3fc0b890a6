/**
 * Gives the focus to the heading of the page in view, where a screen reader then begins. For when what the guest had pressed
 * is gone. False while the page has none yet.
 */
export function focusPageHeading(): boolean {
  const headings = [...document.querySelectorAll<HTMLElement>('ion-router-outlet h1')];
  const heading = headings.find(({ offsetParent }) => offsetParent); // pages that wait in the stack are hidden
  if (!heading) return false;
  heading.tabIndex = -1;
  heading.focus({ preventScroll: true });
  return true;
}
