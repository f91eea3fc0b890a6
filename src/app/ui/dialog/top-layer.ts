/** The dialog, popover or system alert that lies on top, if any. */
export function topOverlay(): Element | undefined {
  return [...document.querySelectorAll(':is(ion-modal, ion-popover, ion-alert):not(.overlay-hidden)')].pop();
}

/** Escape belongs to what lies on top, and first to a control in it that has a use for it. */
export function isEscapeFor(layer: Element, key: KeyboardEvent): boolean {
  return key.key === 'Escape' && !key.defaultPrevented && (topOverlay()?.contains(layer) ?? true);
}
