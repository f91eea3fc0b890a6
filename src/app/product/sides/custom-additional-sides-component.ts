import { NgTemplateOutlet } from '@angular/common';
import { Component, ElementRef, type OnDestroy, type OnInit, inject } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { Basket } from '../../core/models/basket/basket';
import { hasMetadata } from '../../core/models/menu/menu-metadata';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { CarouselComponent } from '../../ui/carousel/carousel-component';
import { DialogHeadComponent } from '../../ui/dialog/dialog-head-component';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { CustomPdpService } from '../form/custom-pdp-service';
import { type OptionControl, childrenOf } from '../form/form-controls';
import { CustomCheckboxCardNestedComponent } from '../options/custom-checkbox-card-nested-component';
import { CustomCheckboxCardPdpComponent } from '../options/custom-checkbox-card-pdp-component';
import {
  dialogTitle,
  hasImages,
  isAccordionGroup,
  isOptionDisabled,
  layoutOf,
  modifierImage,
  shouldAddDividerLine,
} from '../options/group-layout';
import { AdditionalSidesModalBase } from './additional-sides-modal-base';
import { copyChoices } from './option-form';

/** What can take the focus on a slide, in the order of the page; the way back only where nothing else can. */
const CHOICES = [
  '.c-checkbox-card-pdp-modal__input',
  '.c-checkbox-card-pdp__input',
  '.c-checkbox-card-pdp-nested__wrapper__selector__minus',
]
  .map((choice) => `${choice}:not(:disabled)`)
  .join();
const WAY_BACK = '.c-additional-sides__header__back:not(:disabled)';

/** The choices of a group or below an option, step by step. What the guest does is told to screen readers. */
@Component({
  selector: 'app-custom-additional-sides',
  imports: [
    CarouselComponent,
    CustomCheckboxCardNestedComponent,
    CustomCheckboxCardPdpComponent,
    DialogHeadComponent,
    NgTemplateOutlet,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-additional-sides-component.html',
  styleUrls: ['../options/option-divider.scss', './custom-additional-sides-component.scss'],
})
export class CustomAdditionalSidesComponent extends AdditionalSidesModalBase implements OnInit, OnDestroy {
  protected readonly customPdpService = inject(CustomPdpService);
  private readonly translateService = inject(TranslateService);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly FOCUS_AFTER_SLIDE_MS = 120;
  readonly MODAL_CLOSE_ANNOUNCE_MS = 200;

  slideStatusMessage = '';
  /** The options whose levels are open, innermost last. */
  focusReturnStack: string[] = [];
  pendingForwardFocusAfterSlideChange = false;
  lastSlideChangeIndex = 0;
  basket: Basket | null = null;
  private readonly timers = new Set<ReturnType<typeof setTimeout>>();

  readonly basicCalorieAndPriceInfo = this.customPdpService.basicCalorieAndPriceInfo;
  readonly basicPriceInfo = this.customPdpService.basicPriceInfo;
  readonly basicCalorieInfo = this.customPdpService.basicCalorieInfo;
  readonly nestedPriceInfo = this.customPdpService.nestedPriceInfo;
  readonly nestedCalorieInfo = this.customPdpService.nestedCalorieInfo;
  protected readonly layoutOf = layoutOf;
  protected readonly imageOf = modifierImage;
  protected readonly isAccordionGroup = isAccordionGroup;
  protected readonly shouldAddDividerLine = shouldAddDividerLine;

  override ngOnInit(): void {
    super.ngOnInit();
    this.basket = this.appStateSelectors.snapshot.basket ?? null;
  }

  override ngOnDestroy(): void {
    this.timers.forEach(clearTimeout);
    super.ngOnDestroy();
  }

  /** The dialog stands open. */
  ionViewDidEnter(): void {
    this.slideStatusMessage = this.text('a11y_additional_sides_opened');
    this.onAdditionalSidesSlideChange();
  }

  getAdditionalSidesDialogTitle(): string {
    return dialogTitle(this.baseData, this.data);
  }

  get closeAdditionalSidesAriaLabel(): string {
    return this.text('a11y_close_dialog_named');
  }

  get backAdditionalSidesAriaLabel(): string {
    return this.text('a11y_back_previous_step');
  }

  childrenOf(control: OptionControl): OptionControl[] {
    return childrenOf(control);
  }

  /** The groups below an option that guests see. */
  groupsOf(option: OptionControl): OptionControl[] {
    return childrenOf(option).filter((group) => !this.isHidden(group));
  }

  /** Of a dish with rules, the other groups are chosen on the product's page. */
  listedGroupsOf(option: OptionControl): OptionControl[] {
    const groups = this.groupsOf(option);
    return this.modalParentIsRuleProduct()
      ? groups.filter((group) => layoutOf(group) === 'render-option-as-child')
      : groups;
  }

  isDisabled(option: OptionControl): boolean {
    return isOptionDisabled(option, this.basket);
  }

  hasOptions(control: OptionControl): boolean {
    return !!control.value.options?.length;
  }

  hasModifiers(control: OptionControl): boolean {
    return !!control.value.modifiers?.length;
  }

  /** What is below the option shows on its own card. */
  isInternalChildNest(option: OptionControl): boolean {
    return (
      layoutOf(option) === 'internal-child-nest' || hasMetadata(option.value.metadata, 'navigation-style', 'inline')
    );
  }

  checkForModifierImage(group: OptionControl): boolean {
    return hasImages(group);
  }

  checkForOptionImage(option: OptionControl): boolean {
    return !!modifierImage(option);
  }

  selected(control: OptionControl): boolean {
    return chosenOptions(control).length > 0;
  }

  /** A chosen option lacks a choice of its own: the guest has come back from its slide without one. */
  protected isUnfinished(control: OptionControl): boolean {
    return chosenOptions(control).some((option) => this.hasNestedCustomErrors(option));
  }

  hasNestedOptionSelected(option: OptionControl): boolean {
    return this.hasNestedModifiers(option) && this.selected(option);
  }

  /**
   * Whether there is something to confirm: a choice, or none where the rules allow that. On the first slide, whose options are
   * given, none counts only in place of an earlier choice.
   */
  shouldShowButtons(shown: OptionControl | OptionControl[]): boolean {
    if (Array.isArray(shown))
      return this.selected(this.data) || (this.selected(this.baseData) && !this.getDisabledForGroup(this.data));
    if (this.selected(shown) || !this.getDisabledForGroup(shown)) return true;
    return !childrenOf(shown)
      .filter((group) => layoutOf(group) !== 'internal-child-nest')
      .flatMap(childrenOf)
      .some((option) => this.hasOptions(option) || this.hasModifiers(option));
  }

  openNestedSlide(option: OptionControl | null | undefined): void {
    if (!option || option.value.disabled) return;
    const { id, name } = option.value;
    if (id && !this.nestedSlides.some(({ value }) => value.id === id)) this.focusReturnStack.push(String(id));
    const step = name?.trim();
    this.slideStatusMessage = step
      ? this.text('a11y_additional_sides_nested_step', step)
      : this.text('a11y_additional_sides_nested_step_short');
    this.pendingForwardFocusAfterSlideChange = true;
    void this.handleNextSlide(option);
  }

  /** A check box that has to stay ticked was pressed: the guest can only want to change what is below. */
  onSelected(option: OptionControl, opensLevel: boolean): void {
    if (opensLevel && option.value.selected) this.openNestedSlide(option);
  }

  /** Leaves the slide without its changes. */
  async previousModal(result?: unknown): Promise<void> {
    if (this.activeIndex > 0) return super.dismissModal(result);
    this.announceClosedThenDismiss(result);
  }

  override async sliderGoBack(level?: number | OptionControl | null): Promise<void> {
    const card = this.focusReturnStack.pop();
    await super.sliderGoBack(level);
    if (card) this.later(() => this.focusOptionCardById(card)); // its slide is inert until it is drawn anew
  }

  /** Hands all open levels up to the product, innermost first, and closes the dialog. */
  override async submit(): Promise<void> {
    for (let level = this.nestedSlides.length - 1; level >= 0; level--) {
      copyChoices(this.nestedSlides[level], this.activeNestsArr[level]);
    }
    copyChoices(this.data, this.baseData);
    await this.leave(this.baseData);
  }

  override async dismissModal(result?: unknown): Promise<void> {
    this.announceClosedThenDismiss(result);
  }

  announceClosedThenDismiss(result?: unknown): void {
    this.slideStatusMessage = this.text('a11y_additional_sides_closed');
    this.later(() => void this.leave(result), this.MODAL_CLOSE_ANNOUNCE_MS);
  }

  onAdditionalSidesSlideChange(index = this.activeIndex): void {
    const returned = index === 0 && this.lastSlideChangeIndex > 0;
    this.lastSlideChangeIndex = index;
    this.scrollModalSurfacesToTop(returned);
    if (this.pendingForwardFocusAfterSlideChange && index > 0) {
      this.pendingForwardFocusAfterSlideChange = false;
      this.later(() => this.focusFirstMeaningfulInActiveSlide(), this.FOCUS_AFTER_SLIDE_MS);
    }
    if (!this.nestedSlides.length) this.focusReturnStack = [];
  }

  /** The guest finds the first slide as it was left. */
  scrollModalSurfacesToTop(keepFirst = false): void {
    const surfaces = Array.from(this.host.querySelectorAll('.c-additional-sides__body, .modifiers'));
    for (const surface of surfaces.slice(keepFirst ? 1 : 0)) surface.scrollTop = 0;
  }

  /** An option lacks a choice only where a group below it needs one. */
  protected override lacksChoice(control: OptionControl): boolean {
    if (control.get('options')) return super.lacksChoice(control);
    const needsOne = this.groupsOf(control).some((group) => this.productForm.isRequired(group));
    return needsOne && this.hasNestedModifiers(control) && !this.hasNestedOptionSelected(control);
  }

  private focusFirstMeaningfulInActiveSlide(): void {
    const slide = this.host.querySelector('.slide:not([inert])');
    const target = slide?.querySelector<HTMLElement>(CHOICES) ?? slide?.querySelector<HTMLElement>(WAY_BACK);
    target?.focus({ preventScroll: true });
  }

  private focusOptionCardById(id: string): void {
    const cards = Array.from(this.host.querySelectorAll<HTMLElement>('[data-nested-focus-id]'));
    cards.find(({ dataset }) => dataset['nestedFocusId'] === id)?.focus({ preventScroll: true });
  }

  private later(step: () => void, delay = 0): void {
    const timer = setTimeout(() => {
      this.timers.delete(timer);
      step();
    }, delay);
    this.timers.add(timer);
  }

  private text(key: string, option?: string): string {
    const title = this.getAdditionalSidesDialogTitle();
    return this.translateService.instant(`Common.Labels.${key}`, { title, option });
  }
}

/** Those of a group, or of the groups below an option. */
function chosenOptions(control: OptionControl): OptionControl[] {
  const options = control.get('options') ? childrenOf(control) : childrenOf(control).flatMap(childrenOf);
  return options.filter(({ value }) => value.selected);
}
