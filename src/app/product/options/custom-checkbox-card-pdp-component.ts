import { Component, ElementRef, Input, inject } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { NgTemplateOutlet } from '@angular/common';
import { MenuPictureDirective } from '../../ui/directives/menu-picture-directive';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import type { OptionControl } from '../form/form-controls';
import { ModifierOptionBase } from './modifier-option-base';

/**
 * The option card of the product pages and their dialogs: a row, a tile with a picture, a row with a picture or a pill. It
 * stands for one option, or for a whole group whose options show elsewhere.
 */
@Component({
  selector: 'app-custom-checkbox-card-pdp',
  imports: [MenuPictureDirective, NgTemplateOutlet, SvgIconComponent, TranslatePipe],
  templateUrl: './custom-checkbox-card-pdp-component.html',
  styleUrl: './custom-checkbox-card-pdp-component.scss',
  host: { role: 'presentation' },
})
export class CustomCheckboxCardPdpComponent extends ModifierOptionBase {
  private readonly translateService = inject(TranslateService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** "defaultLayout", "imageLayout", "modalImageLayout" or "pillLayout". */
  @Input() override layout = 'defaultLayout';
  @Input({ transform: (address: string | null | undefined) => address?.replace('http://', 'https://') }) image?: string;
  /** Ready texts, such as "$1.50" and "250 Cal". */
  @Input() cost?: string | null;
  @Input() cals?: string | null;
  @Input() selectedLabel?: string | null;
  /** The card opens and closes the panel with the options of its group. */
  @Input() expandAsAccordion = false;
  @Input() accordionExpanded = false;
  @Input() accordionOptionsPanelId?: string | null;
  @Input() requiredWarning = false;
  /** Nothing is chosen in the group yet. */
  @Input() valSelected = false;
  /** The error of the group; while it shows, the card counts as invalid. */
  @Input() groupDescribedById?: string | null;
  @Input() groupLabelledByIds?: string | null;
  @Input() ariaRequired = false;
  @Input() additionalSidesModal = false;

  get inputElement(): HTMLInputElement | null {
    return this.host.querySelector('input');
  }

  get radio(): boolean {
    return !!this.control && this.displayAsRadio(this.control);
  }

  get labelId(): string | null {
    return this.label ? `${this.label.toLowerCase().replace(/\s+/g, '-')}-checkbox-label` : null;
  }

  customizationHintElementId(control: OptionControl | undefined): string {
    const { id, name, optiongroup_id } = control?.value ?? {};
    if (isSet(id)) return `pdp-cust-hint-${id}`;
    const uniqueId = this.handleUniqueId(control);
    if (uniqueId) return `${uniqueId}-cust-hint`;
    const plainName = (name ?? 'opt').replace(/\s+/g, '-').replace(/[^\w-]/g, '');
    return `pdp-cust-hint-${plainName}-${optiongroup_id ?? 'og'}`;
  }

  accordionSectionHintElementId(): string {
    const id = this.control?.value.id;
    if (isSet(id)) return `pdp-mod-acc-hint-${id}`;
    const uniqueId = this.handleUniqueId(this.control);
    return uniqueId ? `${uniqueId}-acc-hint` : 'pdp-mod-acc-hint-generic';
  }

  accordionTriggerDescribedBy(): string {
    const hint = this.expandAsAccordion ? this.accordionSectionHintElementId() : '';
    return [hint, this.groupDescribedById].filter(Boolean).join(' ');
  }

  /** An option of a full group is only closed for now. */
  getSublabel(): string {
    if (this.disabled && !this.control?.value.disabled)
      return this.translateService.instant('Common.Labels.delivery_unavailable');
    return [this.cals, this.cost].filter(Boolean).join(' |  + ');
  }

  /** The guest can always change over to another radio button, also when the group holds all it may. */
  isDisabled(control: OptionControl): boolean {
    return this.disabled || (!this.displayAsRadio(control) && !!control.value.disabled);
  }

  /** An option with choices of its own opens them in place of being ticked; ticked as a check box, it can be unticked. */
  handleClick(event: Event, control: OptionControl): void {
    if (this.disabled || !this.enableModalClick || (!this.displayAsRadio(control) && this.ticked)) return;
    this.openModalWithFocus(event);
    // The browser takes its own tick back after this click, whatever the host has made of the option until then.
    const input = event.target as HTMLInputElement;
    setTimeout(() => (input.checked = this.ticked));
  }

  /** With this key, browsers click no radio button that is ticked. */
  protected handleSpace(event: Event): void {
    if (this.radio && this.ticked) this.openModalWithFocus(event);
  }

  openModalWithFocus(event: Event): void {
    (this.inputElement ?? (event.target as HTMLElement | null))?.focus();
    this.modalClick(event);
  }

  /** The host may listen for clicks around the row, and would hear each twice: that of the label, and that of its input. */
  handleRadioButton(event: Event): void {
    if (this.radio) event.stopPropagation();
  }

  protected override choose(event: Event): void {
    super.choose(event);
    this.toggleChecked(event);
  }
}

function isSet(id: unknown): boolean {
  return id != null && id !== '';
}
