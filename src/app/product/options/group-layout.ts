import type { Basket } from '../../core/models/basket/basket';
import { hasMetadata, metadataValue } from '../../core/models/menu/menu-metadata';
import { type OptionControl, childrenOf } from '../form/form-controls';

/** How the menu wants a group or the choices below an option to be shown. */
export function layoutOf(control: OptionControl): string | undefined {
  return metadataValue(control.value.metadata, 'layout');
}

/** The options of the group open and close under a button. */
export function isAccordionGroup(group: OptionControl): boolean {
  return hasMetadata(group.value.metadata, 'child-layout', 'render-children-expansion-panel');
}

/** The options up to here are one half of the choice, the others the other: "or" stands between them. */
export function shouldAddDividerLine(group: OptionControl, position: number): boolean {
  return Number(metadataValue(group.value.metadata, 'layout-division-line')) === position;
}

export function modifierImage(control: OptionControl): string | undefined {
  return metadataValue(control.value.metadata, 'modifier-image');
}

/** Some option of the group has a picture. */
export function hasImages(group: OptionControl): boolean {
  return childrenOf(group).some(modifierImage);
}

/** Of the dialog with more choices: what the first of the controls that has a description says. */
export function dialogTitle(...controls: (OptionControl | undefined)[]): string {
  return controls.map((control) => control?.value.description?.trim()).find(Boolean) ?? 'Customization';
}

/** The group holds all it may, or the option can't be had the way the guest wants the order; chosen before, it can be unticked. */
export function isOptionDisabled(option: OptionControl, basket: Basket | null | undefined): boolean {
  const { disabled, selected, metadata } = option.value;
  if (disabled) return true;
  const mode = metadataValue(metadata, 'unavailablehandoffmode');
  return !selected && !!basket && !!mode && mode === basket.getDeliveryMode();
}
