import {
  type AfterViewInit,
  ChangeDetectorRef,
  DOCUMENT,
  Directive,
  Input,
  type OnDestroy,
  type OnInit,
  type QueryList,
  ViewChildren,
  inject,
} from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { Subscription, startWith } from 'rxjs';
import type { MetadataEntry } from '../../core/models/menu/metadata-entry';
import { ProductService } from '../../core/services/product-service';
import { settingsStore } from '../../core/settings/settings-store';
import { LoggerService } from '../../core/util/logger-service';
import { MetadataService } from '../../core/util/metadata-service';
import type { CarouselComponent, CarouselOptions } from '../../ui/carousel/carousel-component';
import { SlidesController } from '../../ui/carousel/slides-controller';
import { type OptionControl, type OptionValue, childrenOf, selectedOptionsOf } from '../form/form-controls';
import { hasFlavorIcon } from './metadata-lists';
import { type OptionForm, copyChoices } from './option-form';

/**
 * The choices of one option group, or below one option, in a dialog with slides: the first shows the group or option itself,
 * and each level that the guest opens below gets a slide of its own. The guest edits copies; a level is written into the one
 * above it when it is confirmed, and the first slide into the product's form.
 */
@Directive()
export abstract class AdditionalSidesModalBase implements OnInit, AfterViewInit, OnDestroy {
  protected readonly modalController = inject(ModalController);
  protected readonly productService = inject(ProductService);
  protected readonly metadataService = inject(MetadataService);
  protected readonly changeDetectorRef = inject(ChangeDetectorRef);
  protected readonly loggerService = inject(LoggerService).for('AdditionalSidesModalBase');
  private readonly document = inject(DOCUMENT);

  /** The copy that the guest edits. */
  @Input() data!: OptionControl;
  /** What `data` is a copy of, in the product's form. */
  @Input() baseData!: OptionControl;
  @Input() fullProduct = false;
  @Input() backgroundImage: string | null = null;
  @Input() displayName: string | null = null;
  @Input() productForm!: OptionForm;
  /** How the menu wants the group to be laid out. */
  @Input() modifierMode?: string | null;

  slideOpts: CarouselOptions = { allowTouchMove: false, autoHeight: true };
  slidesController?: SlidesController;
  @ViewChildren('slides') slidesList!: QueryList<CarouselComponent>;
  /** The copies of the open levels, outermost first: slide 1 shows the first. */
  nestedSlides: OptionControl[] = [];
  /** What the open levels are copies of, in the same order. */
  activeNestsArr: OptionControl[] = [];
  /** The last of them. */
  activeNest: OptionControl | null = null;
  activeIndex = 0;
  loaded = false;
  readonly environment = settingsStore;
  protected readonly subs = new Subscription();
  private nextMove?: ReturnType<typeof setTimeout>;

  ngOnInit(): void {
    this.backgroundImage = this.productForm.getModifierImage(this.data);
    this.validateChanges(this.data);
  }

  ngAfterViewInit(): void {
    const carousels = this.slidesList.changes.pipe(startWith(this.slidesList));
    this.subs.add(
      carousels.subscribe(({ first }: QueryList<CarouselComponent>) => {
        if (!first) return;
        this.slidesController = new SlidesController(first);
        void this.slidesController.update();
      }),
    );
  }

  ngOnDestroy(): void {
    clearTimeout(this.nextMove);
    this.subs.unsubscribe();
  }

  /** Confirms the slide shown. On the first, the product's form gets all choices and the dialog closes with its control. */
  async submit(): Promise<void> {
    const level = await this.shownSlide();
    if (level > 0) {
      copyChoices(this.nestedSlides[level - 1], this.activeNestsArr[level - 1]);
      this.moveSoon(() => this.sliderGoBack(), 300);
    } else {
      copyChoices(this.data, this.baseData);
      await this.leave(this.baseData);
    }
  }

  /** Drops the changes of the slide shown, and goes back to the one before or, on the first, closes the dialog. */
  async dismissModal(result?: unknown): Promise<void> {
    const level = await this.shownSlide();
    if (level > 0) {
      copyChoices(this.activeNestsArr[level - 1], this.nestedSlides[level - 1]);
      this.moveSoon(() => this.sliderGoBack(), 300);
    } else {
      copyChoices(this.baseData, this.data);
      await this.leave(result);
    }
  }

  /** The guest picks a group, or an option that may have groups of its own. */
  async handleNextSlide(control: OptionControl): Promise<void> {
    const { id, options, selected, disabled } = control.value;
    if (disabled) return;
    const slide = this.nestedSlides.findIndex((copy) => copy.value.id === id) + 1;
    if (!slide && options) return this.openLevel(control);
    const opens = !slide && this.productForm.hasNestedModifiers(control);
    if (slide && (!selected || this.productForm.isRequired(control))) {
      this.activeNest = control;
      return this.show(slide);
    }
    control.patchValue({ selected: !selected });
    if (!!control.value.selected === !!selected) {
      // The product's rules refused it. A choice that has to stay can still be changed below.
      return selected && opens ? this.openLevel(control) : undefined;
    }
    if (!selected) return opens ? this.openLevel(control) : undefined;
    this.keepLevels(opens ? 0 : Math.max(0, (await this.shownSlide()) - 1));
  }

  /** Leaves the given slide, or the one shown, for the one before. */
  async sliderGoBack(target?: number | OptionControl | null): Promise<void> {
    const slide = typeof target === 'number' ? target : await this.shownSlide();
    const before = Math.max(0, slide - 1);
    await this.slidesController?.slideTo(before);
    this.keepLevels(before);
    await this.slidesController?.update();
  }

  scrollToTop(selector = '.scroll-anchor'): void {
    this.document.querySelector(selector)?.scrollIntoView();
  }

  /** Whether the slide shown can't be confirmed yet. */
  getDisabledState(): boolean {
    const control = this.nestedSlides[this.activeIndex - 1] ?? this.data;
    return !control || this.getDisabledForGroup(control);
  }

  getDisabledForGroup(control: OptionControl): boolean {
    if (control.customErrors || this.lacksChoice(control)) return true;
    const rules = this.modalParentIsRuleProduct();
    return childrenOf(control).some(({ customErrors, value }) => {
      // Of a dish with rules, the other groups are chosen on the product's page.
      const here = !rules || !value.metadata?.length || entryWith(value.metadata, 'option-as-child');
      return customErrors && here;
    });
  }

  /** The chosen options, null when there are none. */
  oneOptionSelected(control: OptionControl): OptionValue[] | null {
    return selectedOptionsOf(control);
  }

  /** The metadata by which the dish spreads its groups over page and dialog. */
  modalParentIsRuleProduct(): MetadataEntry | false | undefined {
    if (!this.data) return false;
    return entryWith(this.data.value.metadata, 'render-nested-options-as-sibling', 'render-children-modal');
  }

  showIcon(control: OptionControl, key: string): boolean {
    return hasFlavorIcon(control.value.metadata, key, this.loggerService);
  }

  showPremium(control: OptionControl): boolean {
    const { metadata } = control.value;
    return Array.isArray(metadata) && metadata.some(({ key }) => key === 'premium');
  }

  removeThis(control: OptionControl): void {
    control.patchValue({ selected: false });
  }

  getSubLabel(option: OptionControl, compact = false): string | null {
    return this.productService.getSubLabel(option, false, compact);
  }

  isHidden(control: OptionControl): boolean {
    return this.productForm.isHidden(control);
  }

  hasNestedModifiers(control: OptionControl): boolean {
    return this.productForm.hasNestedModifiers(control);
  }

  hasNestedCustomErrors(control: OptionControl): boolean {
    return this.productForm.hasNestedCustomErrors(control);
  }

  findMetadataValue(key: string, metadata: MetadataEntry[] | null | undefined): string | null {
    return this.metadataService.findMetadataValue(key, metadata);
  }

  /** Nothing is chosen yet where something has to be. */
  protected lacksChoice(_control: OptionControl): boolean {
    return this.data.value.options && !this.oneOptionSelected(this.data) && this.productForm.isRequired(this.data);
  }

  /** Closes the dialog from any slide. */
  protected async leave(result?: unknown): Promise<void> {
    await this.modalController.dismiss(result).catch(() => false); // it is closed already
  }

  private openLevel(control: OptionControl): void {
    const copy = this.productForm.copyFormControl(control);
    this.validateChanges(copy);
    this.nestedSlides.push(copy);
    this.activeNestsArr.push(control);
    this.activeNest = control;
    // The slide has to be drawn first, and the guest sees the choice marked. Meanwhile the level may have been closed again.
    this.moveSoon(async () => {
      const slide = this.nestedSlides.indexOf(copy) + 1;
      if (!slide) return;
      await this.show(slide);
      this.scrollToTop();
    }, 500);
  }

  /** Closes the levels below the given slide. */
  private keepLevels(slide: number): void {
    this.nestedSlides.splice(slide);
    this.activeNestsArr.splice(slide);
    this.activeNest = this.activeNestsArr.at(-1) ?? null;
    this.activeIndex = slide;
    this.changeDetectorRef.markForCheck();
  }

  private async show(slide: number): Promise<void> {
    await this.slidesController?.slideTo(slide);
    this.activeIndex = slide;
    this.changeDetectorRef.markForCheck();
  }

  private async shownSlide(): Promise<number> {
    return (await this.slidesController?.getActiveIndex()) ?? 0;
  }

  /** One move at a time: a second tap must not skip a slide. */
  private moveSoon(move: () => Promise<void>, delay: number): void {
    clearTimeout(this.nextMove);
    this.nextMove = setTimeout(() => void move(), delay);
  }

  private validateChanges(control: OptionControl): void {
    void this.productForm.validateProduct(control); // what is missing there from the start
    this.subs.add(
      control.valueChanges.subscribe(async () => {
        await this.productForm.validateProduct(control);
        this.changeDetectorRef.markForCheck();
      }),
    );
  }
}

function entryWith(metadata: MetadataEntry[] | null | undefined, ...texts: string[]): MetadataEntry | undefined {
  if (!Array.isArray(metadata)) return undefined; // the API sends a record in place of an empty list here and there
  return metadata.find(({ value }) => texts.some((text) => value?.includes(text)));
}
