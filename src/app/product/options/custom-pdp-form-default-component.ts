/*
 * Draws the groups of a product's options and tells for each whether it is required, complete or
 * in error, which also decides its labels and status tag. The choices live in the shared product
 * form; this class derives what it shows from there and writes back only a text with the costs and
 * calories below a control. That text is renewed after changes of the form or the cards, and after
 * a dialog with further choices has been saved. Announcements go through one text and one timer,
 * so a newer one replaces one still waiting.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  type AfterViewInit,
  Component,
  Input,
  type OnDestroy,
  type OnInit,
  type QueryList,
  type Type,
  ViewChildren,
  inject,
} from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { debounceTime, merge, startWith } from 'rxjs';
import { hasMetadata, metadataValue } from '../../core/models/menu/menu-metadata';
import { settingsStore } from '../../core/settings/settings-store';
import { StoreCurrencyPipe } from '../../ui/currency/store-currency-pipe';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { choiceTotals } from '../form/choice-walk';
import { CustomPdpService } from '../form/custom-pdp-service';
import { type OptionControl, type OptionValue, childrenOf } from '../form/form-controls';
import { mostChoices } from '../form/group-rules';
import { ProductDetailBase } from '../form/product-detail-base';
import { CustomAdditionalSidesComponent } from '../sides/custom-additional-sides-component';
import { CustomCheckboxCardNestedComponent } from './custom-checkbox-card-nested-component';
import { CustomCheckboxCardPdpComponent } from './custom-checkbox-card-pdp-component';
import {
  dialogTitle,
  hasImages,
  isAccordionGroup,
  isOptionDisabled,
  layoutOf,
  modifierImage,
  shouldAddDividerLine,
} from './group-layout';
import { type GroupProblem, groupProblem, problemBelow } from './group-problem';

/** A group with what this form keeps on it. */
type ShownGroup = OptionControl & { expanded?: boolean };

/** The options of a product, group by group, each drawn the way the menu asks for. */
@Component({
  selector: 'app-custom-pdp-form-default',
  imports: [
    CustomCheckboxCardNestedComponent,
    CustomCheckboxCardPdpComponent,
    NgTemplateOutlet,
    ReactiveFormsModule,
    SvgIconComponent,
    TranslatePipe,
  ],
  providers: [StoreCurrencyPipe],
  templateUrl: './custom-pdp-form-default-component.html',
  styleUrls: ['./option-divider.scss', './group-problem.scss', './custom-pdp-form-default-component.scss'],
})
export class CustomPdpFormDefaultComponent extends ProductDetailBase implements OnInit, AfterViewInit, OnDestroy {
  protected readonly customPdpService = inject(CustomPdpService);
  private readonly storeCurrencyPipe = inject(StoreCurrencyPipe);

  /** The guest tried to add the product while a choice was missing. */
  @Input() requiredWarning = false;

  pdpFormAnnouncement = '';
  /** Some status is long, so that on a phone it takes a line of its own. */
  child_mod = false;
  /**
   * Holds the input that gets the focus back; null while no dialog is open or when no card asked
   * for it.
   */
  lastFocusedElement: HTMLElement | null = null;
  /**
   * Filled once the view exists, so ngAfterViewInit is the earliest place to use it.
   */
  @ViewChildren(CustomCheckboxCardPdpComponent) private cards!: QueryList<CustomCheckboxCardPdpComponent>;
  private announcement?: ReturnType<typeof setTimeout>;

  /**
   * Fields are set in order, so the service has to be injected above. These functions are called
   * with this component as their receiver, so they can't count on an unbound "this" in the
   * service.
   */
  readonly basicCalorieAndPriceInfo = this.customPdpService.basicCalorieAndPriceInfo;
  readonly basicPriceInfo = this.customPdpService.basicPriceInfo;
  readonly titleOf = this.customPdpService.titleOf;
  readonly basicCalorieInfo = this.customPdpService.basicCalorieInfo;
  readonly nestedPriceInfo = this.customPdpService.nestedPriceInfo;
  readonly nestedCalorieInfo = this.customPdpService.nestedCalorieInfo;
  /**
   * A template reaches only members of its class, so the imported functions are handed on as
   * fields.
   */
  protected readonly layoutOf = layoutOf;
  protected readonly imageOf = modifierImage;
  protected readonly isAccordionGroup = isAccordionGroup;
  protected readonly shouldAddDividerLine = shouldAddDividerLine;

  override ngOnInit(): void {
    this.takeOver();
  }

  ngAfterViewInit(): void {
    const { valueChanges } = this.productForm.productFormGroup;
    // The start value gives a first run without any change. The zero delay merges a burst of
    // changes into one run and moves it out of the current change detection, where new texts would
    // alter what has just been checked.
    const changes = merge(this.cards.changes, valueChanges).pipe(startWith(null), debounceTime(0));
    this.subscriptions.add(
      changes.subscribe(() => {
        // A card with an option is summed up only while its control has no text yet, a card
        // without one at each run.
        for (const { control, option } of this.cards) {
          // Only groups show it, and their prices follow the way in which the guest wants the order.
          if (control && !(option && control.get('costAndCalories'))) this.updateFormGroupCostAndCalories(control);
        }
        this.cd.markForCheck();
      }),
    );
  }

  override ngOnDestroy(): void {
    // A waiting announcement would otherwise still write to the component after its end.
    clearTimeout(this.announcement);
    super.ngOnDestroy();
  }

  /** Upcharges and notes for the kitchen are groups too, which no guest sees. */
  visible(groups: OptionControl[]): OptionControl[] {
    return groups.filter((group) => !this.productForm.isHidden(group));
  }

  get groups(): OptionControl[] {
    return this.visible(childrenOf(this.productForm.productFormGroup));
  }

  optionsOf(group: OptionControl): OptionControl[] {
    return childrenOf(group);
  }

  /**
   * The mandatory flag goes first, whatever the minimum says. A missing minimum counts as 0 and
   * gives "Optional". A minimum of 1 without the flag gives "Toppings included", with the number
   * taken from the most that may be chosen, not from the minimum. Other methods compare the result
   * with "Required", so that word can't change here alone.
   */
  getLabel(group: OptionControl): string {
    const { mandatory, minselects } = group.value;
    if (mandatory) return 'Required';
    if (!(minselects > 0)) return 'Optional';
    if (!this.child_mod) queueMicrotask(() => (this.child_mod = true)); // headers above this one are drawn already
    return `${mostChoices(group.value)} Toppings included`;
  }

  isRequiredGroup(group: OptionControl): boolean {
    return this.getLabel(group) === 'Required';
  }

  hasSelection(group: OptionControl): boolean {
    return !!this.getSelectedOption(group);
  }

  /**
   * A choice alone doesn't complete a group: a problem in it, or one that problemOf finds below
   * it, keeps it incomplete.
   */
  isComplete(group: OptionControl): boolean {
    return this.hasSelection(group) && !this.problemOf(group);
  }

  /** Groups that are drawn below this one speak for themselves; those in a dialog can't. */
  problemOf(group: OptionControl): GroupProblem | null {
    // With pills, steppers or a group below the top tier, only the group's own problem counts.
    // Otherwise the search goes on below it, so that a choice missing there shows on this header.
    const drawsChildren = this.isPillLayout(group) || this.hasSteppers(group) || !this.isTopTier(group);
    return groupProblem(group) ?? (drawsChildren ? null : problemBelow(group));
  }

  /** The look of the status tag. */
  statusClass(group: OptionControl): string {
    // The error comes before the label, so after a failed attempt to add the product even an
    // optional group with a problem below it is marked as required.
    if (this.pdpShowModifierGroupError(group)) return 'tag--gray--sm required';
    if (!this.isRequiredGroup(group)) return 'tag--gray--sm optional';
    return this.isComplete(group) ? 'tag--quaternary--sm selected' : 'tag--primary--sm required_default';
  }

  modifierGroupHeaderAriaLabel(group: OptionControl): string {
    const name = (this.titleOf(group) ?? 'This section').trim();
    const label = this.getLabel(group);
    if (label !== 'Required') return `${name}. ${label}.`;
    return this.isComplete(group)
      ? `${name}. Required. Selection complete.`
      : `${name}. Required section. Choose an option to add this item to your bag.`;
  }

  pdpAccordionOptionListAriaLabel(group: OptionControl): string | null {
    const name = this.titleOf(group)?.trim();
    return name ? `${name}, ${this.getLabel(group)}` : null;
  }

  pdpShowModifierGroupError(group: OptionControl): boolean {
    return this.requiredWarning && !!this.problemOf(group);
  }

  pdpModifierInputDescribedById(group: OptionControl): string | null {
    // The id is given only while the error shows, so that no input is described by an element that
    // isn't there.
    return this.pdpShowModifierGroupError(group) ? this.elementId('pdp-mod-req-err-desc-', group) : null;
  }

  pdpModifierGroupAriaLabelledBy(group: OptionControl): string | null {
    return this.elementId('pdp-mod-title-', group);
  }

  /** None for a control without an id. */
  elementId(prefix: string, group: OptionControl): string | null {
    return group.value.id ? `${prefix}${group.value.id}` : null;
  }

  isDisabled(option: OptionControl): boolean {
    return isOptionDisabled(option, this.basket);
  }

  isPillLayout(group: OptionControl): boolean {
    // Two settings of the menu lead to pills: the layout itself, or an entry of its own in the
    // metadata.
    return layoutOf(group) === 'pill' || hasMetadata(group.value.metadata, 'pill-layout', 'true');
  }

  isCondensedModifierGroup(group: OptionControl): boolean {
    return layoutOf(group) === 'render-children-modal';
  }

  /** The choices are amounts, each on a stepper. */
  hasSteppers(group: OptionControl): boolean {
    return ['internal-child-nest', 'deep-internal-child-nest'].includes(layoutOf(group) ?? '');
  }

  findChildGroupings(group: OptionControl, selectedOnly = false): OptionControl[] {
    // Such a group stands for itself: neither selectedOnly nor the filter for hidden groups
    // applies to it.
    if (this.isItsOwnChild(group)) return [group];
    return this.visible(this.customPdpService.findChildGroupings(group, selectedOnly));
  }

  isItsOwnChild(group: OptionControl): boolean {
    return !!metadataValue(group.value.metadata, 'target-l1');
  }

  /**
   * Anything but an array counts as no options. The order is kept, so the first entry is the first
   * chosen one in the menu's order.
   */
  filterForSelected(options: unknown): OptionControl[] {
    return Array.isArray(options) ? options.filter(({ value }) => value.selected) : [];
  }

  /** The groups under the chosen options that open and close. */
  accordionsBelow(group: OptionControl): OptionControl[] {
    // Goes down one level only: from the chosen options to their groups, of which hidden ones drop
    // out before the layout is asked.
    return this.visible(this.filterForSelected(childrenOf(group)).flatMap(childrenOf)).filter(isAccordionGroup);
  }

  /**
   * With several options chosen this is just the first. A control without a list of options has
   * none, even if it is selected itself.
   */
  getSelectedOption(group: OptionControl): OptionValue | undefined {
    return group.get('options') ? this.filterForSelected(childrenOf(group))[0]?.value : undefined;
  }

  getCondensedModifierDescription(group: OptionControl): string {
    return this.getSelectedOption(group)?.name ?? group.value.description;
  }

  /** The picture of the choice made, else that of the group. */
  condensedImage(group: OptionControl): string | undefined {
    const chosen = this.filterForSelected(childrenOf(group))[0];
    return (chosen && modifierImage(chosen)) ?? modifierImage(group);
  }

  ignoreParentRule(option: OptionControl, rule: string): boolean {
    return hasMetadata(option.value.metadata, 'ignore-parent-rule', rule);
  }

  /** Whether the guest can step an option of the group down to "None". */
  canBeLeftOut(group: OptionControl, option: OptionControl): boolean {
    // The group sets the rule for all its options, and a single option can opt out through its own
    // metadata.
    return (
      hasMetadata(group.value.metadata, 'unselected', 'not-included') && !this.ignoreParentRule(option, 'unselected')
    );
  }

  /** Sizes and the like have no pictures: they show as pills at the top of the form as well. */
  pillsOrImages(group: OptionControl): 'pillLayout' | 'imageLayout' {
    return hasImages(group) ? 'imageLayout' : 'pillLayout';
  }

  /** Opens the choices below an option or of a condensed group. The focus comes back to the card that asked. */
  override async openAdditionalSides(control: OptionControl, card?: CustomCheckboxCardPdpComponent): Promise<void> {
    // While a dialog is already open, the card that opened the first one stays the target for the
    // focus.
    if (!this.isAdditionalSidesOpen) this.lastFocusedElement = card?.inputElement ?? null;
    await super.openAdditionalSides(control, CustomAdditionalSidesComponent);
  }

  override async openAdditionalSidesModal(
    data: OptionControl,
    baseData: OptionControl,
    modifierMode: string | null,
    component: Type<unknown>,
  ): Promise<void> {
    const look = {
      id: 'additionalSides',
      cssClass: ['additional-sides-modal', 'sheet'],
      htmlAttributes: { 'aria-label': dialogTitle(data, childrenOf(data)[0], baseData) }, // the kit marks every dialog as modal
    };
    const componentProps = { data, productForm: this.productForm, baseData, modifierMode };
    // Waits until the dialog closes. It hands back the saved control, or false or nothing when the
    // guest leaves without saving; then only the focus and the open flag are put right.
    const { data: saved } = await this.present<OptionControl | false>({ component, componentProps, ...look });
    this.isAdditionalSidesOpen = false;
    // The totals are for the control the dialog returned, while the announcement below speaks of
    // the group it was opened from.
    if (saved) this.updateFormGroupCostAndCalories(saved);
    this.lastFocusedElement?.focus();
    this.lastFocusedElement = null;
    // The delay lets the focus move first, so that the card's own label is less likely to cut the
    // announcement short.
    if (saved) this.announcePdpForm(this.buildSavedAdditionalSidesAnnouncement(baseData), 400);
    this.cd.markForCheck();
  }

  /** Notes on the control what the choices below it add. */
  updateFormGroupCostAndCalories(control: OptionControl): void {
    // The text goes to the control with this id inside the product form, which needn't be the
    // object passed in. Without a match nothing is written.
    const found = this.getFormGroupByIdRecursively(this.productForm.productFormGroup, control.value.id);
    if (!found) return;
    const { value } = control;
    // A group goes in whole, as a list of one. For an option only the groups below it go in, so
    // its own price stays out of the text.
    const { cost, baseCalories: calories } = choiceTotals(value.options ? [value] : (value.modifiers ?? []));
    // A total of 0 drops out. With 250 calories and a cost of 1.5, English labels and dollars, the
    // text reads "250 Cal | +$1.50"; with both at 0 it is empty.
    const texts = [
      settingsStore.dynamicCalories && calories && `${calories} ${this.translate.instant('Common.Labels.Cal')}`,
      cost && `+${this.storeCurrencyPipe.transform(cost)}`,
    ];
    const summary = new FormControl(texts.filter(Boolean).join(' | '));
    // An event here would reach the subscription on the form's changes, which calls this method
    // again, and so on without end.
    found.setControl('costAndCalories', summary, { emitEvent: false }); // no choice has changed
  }

  toggleExpanded(event: Event, group: ShownGroup): void {
    event.preventDefault();
    // The state sits on the control object and not in its value, so opening a group neither
    // changes the form nor sets off new totals.
    group.expanded = !group.expanded;
    const name =
      group.value.description?.trim() ||
      this.translate.instant('Common.Labels.a11y_pdp_modifier_accordion_name_fallback');
    // The state is part of the translation key, so both words need an entry there.
    const state = group.expanded ? 'expanded' : 'collapsed';
    this.announcePdpForm(this.translate.instant(`Common.Labels.a11y_pdp_modifier_accordion_${state}`, { name }));
  }

  /** Emptied first, so that the same text is spoken again. */
  announcePdpForm(text: string, delay = 0): void {
    this.pdpFormAnnouncement = '';
    clearTimeout(this.announcement);
    // Even a delay of 0 runs later than the emptying above, which leaves room for the empty text
    // to be drawn in between.
    this.announcement = setTimeout(() => {
      this.pdpFormAnnouncement = text;
      this.cd.markForCheck();
    }, delay);
  }

  /**
   * For a section "Drinks" with "Iced Tea" chosen, 90 calories and a cost of 1.5, this gives
   * "Drinks saved. Iced Tea, 90 calories, $1.50. Selected as your drink." in a dollar store that
   * shows calories.
   */
  buildSavedAdditionalSidesAnnouncement(control: OptionControl): string {
    const section: string = control.value.description?.trim() ?? '';
    const option = this.getSelectedOption(control);
    if (!option && control.get('options')) return `${section} saved. Nothing selected.`;
    // Reached without an option only by a control that has no list of options; the neutral words
    // then stand in for a name.
    const choice = [option?.name?.trim() || 'Your choice'];
    // Zero calories are spoken, as only a missing number is left out; a cost of 0 isn't.
    if (settingsStore.dynamicCalories && option?.basecalories != null) choice.push(`${option.basecalories} calories`);
    if (option?.cost && option.cost > 0) choice.push(this.storeCurrencyPipe.transform(option.cost)!);
    const saved = section && `${section} saved. `;
    return `${saved}${choice.join(', ')}. Selected as your ${kindWordForModifierSection(section)}.`;
  }

  private getFormGroupByIdRecursively(parent: OptionControl, id: unknown): OptionControl | undefined {
    // A child that matches is taken without looking below it; the others are searched to their
    // full depth. If several branches match, the last one wins.
    return childrenOf(parent)
      .map((child) => (child.value.id === id ? child : this.getFormGroupByIdRecursively(child, id)))
      .filter(Boolean)
      .at(-1);
  }
}

function kindWordForModifierSection(description: string): string {
  // Matches parts of words in either case, so "Soft Drinks" gives "drink". Whatever else a section
  // is called, even nothing at all, gives "side".
  return /drink|beverage|fountain/i.test(description) ? 'drink' : 'side';
}
