import {
  Component,
  DOCUMENT,
  Input,
  type DoCheck,
  type OnChanges,
  type OnDestroy,
  type OnInit,
  inject,
} from '@angular/core';
import { type Subscription, debounceTime } from 'rxjs';
import { StoreCurrencyService } from '../../core/services/store-currency-service';
import { MenuPictureDirective } from '../../ui/directives/menu-picture-directive';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { type OptionControl, childrenOf } from '../form/form-controls';
import { ModifierOptionBase } from './modifier-option-base';

/** Before the first amount: without the option. */
const NONE = -1;
/** The level of an option that replaces another one, not an amount of its own. */
const SUBSTITUTE = 'Sub';

/** An option whose amount, such as "Regular" or "Extra", is chosen by stepping through the options of its first group. */
@Component({
  selector: 'app-custom-checkbox-card-nested',
  imports: [MenuPictureDirective, SvgIconComponent],
  templateUrl: './custom-checkbox-card-nested-component.html',
  styleUrl: './custom-checkbox-card-nested-component.scss',
})
export class CustomCheckboxCardNestedComponent
  extends ModifierOptionBase
  implements OnInit, OnChanges, DoCheck, OnDestroy
{
  private readonly storeCurrencyService = inject(StoreCurrencyService);
  private readonly window = inject(DOCUMENT).defaultView;

  @Input() image?: string | null;
  /** The price to show while no level is chosen. */
  @Input() cost?: string | null;
  @Input() cals?: string | null;
  /** The guest can step down to "None", which takes the option off the product. */
  @Input() insertRemoveOption = false;
  /** The name of the group, said after the labels of the buttons. */
  @Input() modifierGroupLabel?: string | null;

  /** The level shown; null without any. */
  selectedIndex: number | null = null;
  /** The guest has pressed a button: from then on the card follows nobody else. */
  addedValue = false;
  isFromEdit = false;
  nestedQuantityAnnouncement = '';
  secureImage = '';
  private following?: Subscription;

  ngOnChanges(): void {
    this.subscribeDebouncedValueChanges();
  }

  override ngOnInit(): void {
    super.ngOnInit();
    this.isFromEdit = this.navigationState['bag'] === 'edit-bag';
    this.onControlValueChanged();
    this.secureImage = this.image?.replace('http://', 'https://') ?? '';
  }

  /** The rules of the product may take the option off without a word; it never reads as an amount then. */
  ngDoCheck(): void {
    if (!this.ticked && this.selectedIndex !== null) this.selectedIndex = this.hasOwnNone ? 0 : NONE;
  }

  override ngOnDestroy(): void {
    this.unsubscribeDebouncedValueChanges();
    super.ngOnDestroy();
  }

  get groups(): OptionControl[] {
    return this.control ? childrenOf(this.control) : [];
  }

  get levels(): OptionControl[] {
    return this.groups.length ? childrenOf(this.groups[0]) : [];
  }

  get canStepUp(): boolean {
    return this.selectedIndex !== null && this.selectedIndex + 1 !== this.levels.length;
  }

  get canStepDown(): boolean {
    return this.selectedIndex !== null && this.selectedIndex >= (this.canBeLeftOut ? 0 : 1);
  }

  /** What the product doesn't come with can always be taken off again. */
  private get canBeLeftOut(): boolean {
    return this.insertRemoveOption || (!this.control?.value.isdefault && !this.hasOwnNone);
  }

  /** The menu's first level says "None" itself. */
  private get hasOwnNone(): boolean {
    return !this.insertRemoveOption && this.levels[0]?.value.name === 'None';
  }

  protected readonly levelsOf = childrenOf;

  get highlighted(): boolean {
    return this.ticked && !this.disabled && (this.canBeLeftOut || (this.selectedIndex ?? 0) > 0);
  }

  get nestedDecreaseAriaLabel(): string {
    return this.nestedAriaWithSection(this.nestedStepAriaLabel('Decrease'));
  }

  get nestedIncreaseAriaLabel(): string {
    return this.nestedAriaWithSection(this.nestedStepAriaLabel('Increase'));
  }

  next(): void {
    this.addedValue = true;
    const { control, selectedIndex } = this;
    if (!control || selectedIndex === null || selectedIndex + 1 >= this.levels.length) return;
    this.clearNestedOptions();
    this.selectedIndex = selectedIndex + 1;
    control.patchValue({ selected: true });
    this.levels[this.selectedIndex].patchValue({ selected: true });
    queueMicrotask(() => this.emitNestedLiveAnnouncement('increased'));
  }

  previous(): void {
    this.addedValue = true;
    const { control, selectedIndex } = this;
    if (!control || selectedIndex === null || !this.canStepDown) return;
    const left = this.levels[selectedIndex];
    this.clearNestedOptions();
    this.selectedIndex = selectedIndex - 1;
    if (this.selectedIndex === NONE || left?.value.name === SUBSTITUTE) control.patchValue({ selected: false });
    if (this.selectedIndex === NONE && this.ticked) this.selectedIndex = 0; // its group can't do without it
    this.levels[this.selectedIndex]?.patchValue({ selected: true });
    queueMicrotask(() => this.emitNestedLiveAnnouncement('decreased'));
  }

  getSelectedLabel(): string | null {
    if (this.selectedIndex === null) return null;
    if (this.selectedIndex === NONE) return 'None';
    return this.levels[this.selectedIndex]?.value.name ?? null;
  }

  getSelectedCost(): string {
    const level = this.levels[this.selectedIndex ?? NONE];
    if (!level) return this.cost ?? '';
    const cost = Number(level.value.cost ?? 0) + Number(this.control?.value.cost ?? 0);
    return `${this.storeCurrencyService.currencyPrefix}${cost.toFixed(2)}`;
  }

  emitNestedLiveAnnouncement(direction: 'increased' | 'decreased'): void {
    const level = this.getSelectedLabel();
    const cost = this.ticked && this.getSelectedCost().trim();
    this.nestedQuantityAnnouncement = [
      `${direction === 'increased' ? 'Increased' : 'Decreased'} ${this.label?.trim() || 'Option'}.`,
      level && `Right now it's ${level}.`,
      cost && `Cost ${cost}.`,
    ]
      .filter(Boolean)
      .join(' ');
    this.changeDetectorRef.markForCheck();
  }

  clearNestedOptions(): void {
    for (const option of this.groups.flatMap(childrenOf)) option.patchValue({ selected: false });
  }

  /** Where the card starts. The product keeps its choices until the guest presses a button. */
  onControlValueChanged(): void {
    if (!this.groups.length) return;
    const chosen = this.levels.findIndex(({ value }) => value.selected);
    const usual = this.isFromEdit ? NONE : this.levels.findIndex(({ value }) => value.isdefault);
    const level = chosen >= 0 ? chosen : usual;
    const fallback = this.insertRemoveOption ? NONE : 0;
    this.selectedIndex = this.ticked && level >= 0 ? level : fallback;
  }

  /** A meal that was opened from a single dish takes over that dish's choices once its page has loaded. */
  subscribeDebouncedValueChanges(): void {
    this.unsubscribeDebouncedValueChanges();
    const { singleProduct, fromSinglePDP } = this.navigationState;
    this.following = this.control?.valueChanges.pipe(debounceTime(100)).subscribe(() => {
      if ((singleProduct || fromSinglePDP) && !this.addedValue) {
        this.selectedIndex = this.levels.findIndex(({ value }) => value.selected);
      }
      this.changeDetectorRef.markForCheck();
    });
  }

  unsubscribeDebouncedValueChanges(): void {
    this.following?.unsubscribe();
  }

  nestedStepAriaLabel(action: 'Decrease' | 'Increase'): string {
    const name = this.label?.trim();
    const level = this.getSelectedLabel();
    if (!name) return `${action} Quantity`;
    return `${action} for ${name}${level ? `, currently ${level}` : ''}`;
  }

  nestedAriaWithSection(text: string): string {
    const section = this.modifierGroupLabel?.trim();
    return section ? `${text}. ${section}` : text;
  }

  trackByControlId(index: number, { value }: OptionControl): unknown {
    return value.chainoptionid ?? value.chainmodifierid ?? value.id ?? index;
  }

  private get navigationState(): Record<string, unknown> {
    return this.window?.history.state ?? {};
  }
}
