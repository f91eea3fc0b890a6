import { type GroupValue, type OptionControl, childrenOf } from '../../product/form/form-controls';
import type { ProductForm } from '../../product/form/product-form';

/**
 * The groups that still need a choice, as the form's last validation found them. Below a chosen option they stand in place of
 * the group that holds it. Hidden groups are left out: the guest can't do anything about them.
 */
export function invalidGroups(form: ProductForm, groups: OptionControl[]): GroupValue[] {
  return groups
    .filter((group) => !form.isHidden(group))
    .flatMap((group) => {
      const chosen = childrenOf(group).filter(({ value }) => value.selected);
      const below = invalidGroups(form, chosen.flatMap(childrenOf));
      return below.length || !group.customErrors ? below : [group.value as GroupValue];
    });
}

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
