import {
  ChangeDetectorRef,
  Directive,
  EventEmitter,
  Input,
  type OnDestroy,
  type OnInit,
  Output,
  inject,
} from '@angular/core';
import type { Subscription } from 'rxjs';
import type { MetadataEntry } from '../../core/models/menu/metadata-entry';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { LoggerService } from '../../core/util/logger-service';
import { MetadataService } from '../../core/util/metadata-service';
import type { OptionControl } from '../form/form-controls';
import { exceeds } from '../form/group-rules';
import type { ProductForm } from '../form/product-form';
import { hasFlavorIcon, metadataList } from '../sides/metadata-lists';

const PIZZA = 'pizza-option|pizza-display|pizza-topping|pizza-side-option';
/** The limits (least, most, mandatory) of groups that guests know as radio buttons. */
const RADIO_RULES = ['0,0,true', '1,1,false', '0,1,true'];

/**
 * A card by which a guest picks an option of a product, or opens the choices below it. With the control of an option it
 * changes that; with that of a group, or none, it reports its own tick to the host.
 */
@Directive()
export abstract class ModifierOptionBase implements OnInit, OnDestroy {
  protected readonly metadataService = inject(MetadataService);
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly logger = inject(LoggerService).for('ModifierOptionBase');
  protected readonly changeDetectorRef = inject(ChangeDetectorRef);

  @Input() checked = false;
  @Input() label?: string | null;
  @Input() sublabel?: string | null;
  @Input() description?: string | null;
  @Input() disabled = false;
  @Input() layout = 'default';
  /** Reported with `selected`. */
  @Input() value = 'checkbox';
  @Input() type: 'checkbox' | 'radio' = 'checkbox';
  @Input() name = 'checkbox';
  @Input() id = 'checkbox';
  /** A click asks the host for the choices below the option. */
  @Input() enableModalClick = false;
  @Input() productForm?: Pick<ProductForm, 'hasNestedModifiers'>;
  @Input() hideQuantitySelector = false;
  @Input() icon = false;
  @Input() belongsToTopTier = false;
  @Input() nested = false;
  @Input() canBeRemoved = false;
  @Input() wrapRow = false;

  @Output() readonly selected = new EventEmitter<{ value: string; checked: boolean }>();
  @Output() readonly openModal = new EventEmitter<void>();
  @Output() readonly openInfoForControl = new EventEmitter<void>();
  @Output() readonly emitRemove = new EventEmitter<void>();

  private optionOrGroup?: OptionControl;
  private changes?: Subscription;

  @Input() set control(control: OptionControl | null | undefined) {
    if (!control) return;
    this.optionOrGroup = control;
    this.checked = !!control.value.selected;
  }

  get control(): OptionControl | undefined {
    return this.optionOrGroup;
  }

  ngOnInit(): void {
    this.changes = this.control?.valueChanges.subscribe(() => this.changeDetectorRef.markForCheck());
  }

  ngOnDestroy(): void {
    this.changes?.unsubscribe();
  }

  /** The option that this card stands for; none when it stands for a group. */
  get option(): OptionControl | undefined {
    return this.control?.get('options') ? undefined : this.control;
  }

  /** The rules of the product may have changed the option without a word, so its own control counts. */
  get ticked(): boolean {
    return this.option ? !!this.option.value.selected : this.checked;
  }

  displayAsRadio(control: OptionControl): boolean {
    const { minselects, maxselects, mandatory } = control.value;
    return RADIO_RULES.includes(`${minselects},${maxselects},${!!mandatory}`);
  }

  toggle(event?: Event): void {
    if (!this.control) this.checked = !this.checked;
    this.toggleChecked(event);
  }

  toggleChecked(_event?: Event): void {
    if (this.control) this.checked = !!this.control.value.selected;
    this.selected.emit({ value: this.value, checked: this.checked });
  }

  modalClick(event: Event): void {
    if (!this.enableModalClick) return;
    event.preventDefault();
    this.openModal.emit();
  }

  hasNestedModifiers(): boolean {
    return !!this.control && !!this.productForm?.hasNestedModifiers(this.control);
  }

  findMetadataValue(key: string, metadata: MetadataEntry[] | null | undefined): string | null {
    return this.metadataService.findMetadataValue(key, metadata);
  }

  /** The first entry whose key matches the pattern, with this value if one is given. */
  pizzaRadio(pattern?: string, value?: string): MetadataEntry | null {
    if (value && !pattern) return null;
    const keys = new RegExp(pattern ?? PIZZA);
    return this.entry((entry) => keys.test(entry.key ?? '') && (!value || entry.value === value));
  }

  /** Whether a half of the option can still become a whole one. */
  showHalf(): boolean {
    const { selected, quantity, maxchoicequantity } = this.control?.value ?? {};
    return this.hideQuantitySelector && !!selected && !exceeds(quantity + 1, maxchoicequantity);
  }

  showIcon(key: string): boolean {
    return hasFlavorIcon(this.control?.value.metadata, key, this.logger);
  }

  showPremium(): boolean {
    return !!this.entry(({ key }) => key === 'premium');
  }

  /** What there is to tell about the option: its nutrition or a description. */
  canShowInfoIcon(): MetadataEntry | null {
    const info = this.entry(({ key }) => /nutritional-data|-description/.test(key ?? ''));
    if (info?.key !== 'nutritional-data') return info?.key?.includes('-description') ? info : null;
    return metadataList([info], info.key, this.logger) ? info : null;
  }

  async openInfoModal(event: Event, shownByHost = false): Promise<void> {
    if (shownByHost) {
      event.preventDefault();
      return this.openInfoForControl.emit();
    }
    const info = this.canShowInfoIcon();
    if (!info) return;
    const title = this.control?.value.name;
    this.appStateActions.openAlertModalWith(
      title,
      info.value,
      'Thanks',
      undefined,
      undefined,
      false,
      false,
      undefined,
      'flava-data',
      false,
      false,
    );
  }

  /** One id for an option and its group, since a page may offer "Ranch" twice. */
  handleUniqueId(control: OptionControl | undefined): string | null {
    const { name, optiongroup_id } = control?.value ?? {};
    return name && optiongroup_id ? `${name.replace(/\s+/g, '-')}-${optiongroup_id}-checkbox` : null;
  }

  /** The guest ticked or unticked the option. The rules of the product may undo it, which the browser can't know. */
  protected choose(event: Event): void {
    const input = event.target as HTMLInputElement;
    this.option?.patchValue({ selected: input.checked });
    input.checked = this.ticked;
  }

  private entry(matches: (entry: MetadataEntry) => boolean): MetadataEntry | null {
    const metadata: unknown = this.control?.value.metadata;
    return Array.isArray(metadata) ? (metadata.find(matches) ?? null) : null;
  }
}
