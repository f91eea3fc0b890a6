/** No dialog, popover or system alert lies over the element; a short confirmation doesn't count. */
export function isOnTop(element: Element): boolean {
  const overlays = document.querySelectorAll(
    ':is(ion-modal, ion-popover, ion-alert):not(.overlay-hidden, .anchor-top-right)',
  );
  return [...overlays].pop()?.contains(element) ?? true;
}

/** The controls in an element that Tab stops at. */
export function tabStops(within: Element): HTMLElement[] {
  const controls = within.querySelectorAll<HTMLElement>('a[href], button, input, select, textarea, [tabindex]');
  return [...controls].filter(
    (control) =>
      control.tabIndex >= 0 &&
      !control.matches(':disabled, [inert] *') &&
      (control.checkVisibility?.({ visibilityProperty: true }) ?? true),
  );
}
