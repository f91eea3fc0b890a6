const INPUTS = ['pdp-modal', 'pdp-image', 'pdp', 'pdp-pill'].map((kind) => `.c-checkbox-card-${kind}__input`).join();

/** Moves the focus to what the guest should look at in a group. Its section may still be on its way into the page. */
export async function focusGroup(id: number): Promise<void> {
  for (const pause of [0, 0, 0, 0, 50, 50, 50, 50]) {
    await new Promise((resolve) => setTimeout(resolve, pause));
    const section = document.getElementById(`mod-${id}`);
    if (!section) continue;
    focusTarget(section, id).focus({ preventScroll: true }); // the page scrolls there by itself
    return;
  }
}

function focusTarget(section: HTMLElement, id: number): HTMLElement {
  const status = section.querySelector<HTMLElement>(`#pdp-mod-status-${id}`);
  const input = section.querySelector<HTMLInputElement>(INPUTS);
  if (status) return status;
  if (input && !input.disabled) return input;
  const other = document.getElementById(`header-${id}`) ?? section;
  other.tabIndex = -1;
  return other;
}
