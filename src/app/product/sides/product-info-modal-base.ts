/*
 * Gathers what a details dialog shows about an option or a dish, and leaves the drawing to its
 * subclasses. On init it works out picture, nutrition, description and allergens once from the
 * inputs, so a later change of input doesn't refresh those fields. The lists come from JSON text
 * in the metadata, read through metadataList, which logs text it can't parse and gives null. Icons
 * are the exception: showIcon reads the metadata anew at each call.
 */
import { Directive, Input, type OnInit, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import type { Source } from '../../core/models/base-model';
import { metadataValue } from '../../core/models/menu/menu-metadata';
import type { MetadataEntry } from '../../core/models/menu/metadata-entry';
import { NutritionalDataEntry } from '../../core/models/menu/nutritional-data-entry';
import type { Product } from '../../core/models/menu/product';
import { settingsStore } from '../../core/settings/settings-store';
import { LoggerService } from '../../core/util/logger-service';
import { textAt } from '../../core/util/outside-data';
import type { OptionControl } from '../form/form-controls';
import { hasFlavorIcon, metadataList } from './metadata-lists';
import type { OptionForm } from './option-form';

type Metadata = MetadataEntry[] | null | undefined;

/** Picture, description, nutrition and allergens of one option or one dish. */
@Directive()
export abstract class ProductInfoModalBase implements OnInit {
  protected readonly modalController = inject(ModalController);
  protected readonly loggerService = inject(LoggerService).for('ProductInfoModalBase');

  /** The option; else `categoryProduct` is given. */
  @Input() control?: OptionControl;
  @Input() categoryProduct?: Product;
  /** Where the menu's pictures lie. */
  @Input() imagePath?: string | null;
  @Input() productForm?: OptionForm;

  backgroundImage: string | null = null;
  nutrionalData: NutritionalDataEntry[] = [];
  itemDescription: string | null = null;
  allergenList: string | null = null;
  loaded = false;
  readonly environment = settingsStore;

  ngOnInit(): void {
    this.backgroundImage = this.control
      ? (this.productForm?.getModifierImage(this.control) ?? null)
      : this.getProductImage();
    this.nutrionalData = this.getNutrional(this.metadata);
    this.itemDescription = this.getDescriptionn(this.metadata);
    this.allergenList = this.listAllergens(this.metadata);
  }

  getNutrional(metadata: Metadata): NutritionalDataEntry[] {
    // A missing or unreadable list becomes an empty one, so the field can be looped over without a
    // check.
    const entries = metadataList(metadata, 'nutritional-data', this.loggerService) ?? [];
    return entries.map((entry) => new NutritionalDataEntry(entry as Source<NutritionalDataEntry>));
  }

  /** Such as "Contains milk, egg and soy." */
  listAllergens(metadata: Metadata): string | null {
    const allergens = metadataList(metadata, 'allergen-data', this.loggerService);
    if (!allergens) return null;
    // Indexed by the distance from the end: of milk, egg and soy, soy is at 0 and gets the full
    // stop, egg at 1 gets "and", and milk at 2 finds no entry and gets a comma.
    const ends = ['.', ' and '];
    return `Contains ${allergens.map((allergen, index) => textAt(allergen, 'name') + (ends[allergens.length - 1 - index] ?? ', ')).join('')}`;
  }

  getDescriptionn(metadata: Metadata): string | null {
    if (!metadata) return null;
    // The metadata's text wins over the product's own; an option without such text gets null,
    // unless a dish is given too.
    return metadataValue(metadata, 'description') ?? this.categoryProduct?.description ?? null;
  }

  getProductImage(mobile = false): string | null {
    const { categoryimagefilename, categorymobileimagefilename } = this.categoryProduct ?? {};
    // An empty file name counts as none, so the mobile picture falls back to the usual one.
    const file = (mobile && categorymobileimagefilename) || categoryimagefilename;
    // Path and file are joined as they are, so the path must bring its own slash: "/menu/" and
    // "soup.png" give "/menu/soup.png". The settings' picture is used without the path.
    return file ? `${this.imagePath ?? ''}${file}` : (settingsStore.emptyProductImage ?? null);
  }

  showIcon(key: string): boolean {
    return hasFlavorIcon(this.metadata, key, this.loggerService);
  }

  async dismissModal(): Promise<void> {
    await this.modalController.dismiss().catch(() => false); // it is closed already
  }

  private get metadata(): Metadata {
    // Once a dish is given, its metadata counts even when empty; the option is asked only when
    // there is no dish.
    return this.categoryProduct ? this.categoryProduct.metadata : this.control?.value.metadata;
  }
}
