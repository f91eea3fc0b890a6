import { settingsStore } from '../../settings/settings-store';
import { LoggerService } from '../../util/logger-service';
import { BaseModel, type Source } from '../base-model';
import type { Basket } from '../basket/basket';
import type { MenuAvailability, MenuImage } from './menu-details';
import { imageOfGroup, metadataEntries } from './menu-metadata';
import type { MetadataEntry } from './metadata-entry';
import { OptionGroup } from './option-group';
import { type TimeWindow, inTimeWindow, readableWindows } from './weekly-windows';

const loggerService = new LoggerService('ProductOption');

/** One answer to an option group, with the groups that open below it. */
export class ProductOption extends BaseModel {
  id?: number;
  optiongroup_id?: number;
  /** The same option has the same number at every store, and in a combo. */
  chainoptionid?: number;
  children?: boolean;
  cost?: number;
  displayid?: string;
  isdefault?: boolean;
  name?: string;
  description?: string;
  created_at?: string;
  updated_at?: string;
  basecalories = 0;
  maxcalories = 0;
  metadata?: MetadataEntry[];
  modifiers?: OptionGroup[] | null;
  images?: MenuImage[];
  availability?: MenuAvailability;
  imagefilename?: string;
  mobileimagefilename?: string;
  /** When the option is on offer; absent: always. */
  times?: TimeWindow[];

  constructor(source?: Source<ProductOption>) {
    super();
    if (!source) return;
    this.initialize(source);
    this.basecalories = Number(this.basecalories);
    this.maxcalories = Number(this.maxcalories);
    if (this.description) this.description = this.description.replace(':', '');
    this.metadata = metadataEntries(this.metadata, 'ProductOption', source);
    if (this.availability?.times) this.times = readableWindows(this.availability.times, loggerService);
    if (this.modifiers) {
      this.modifiers = this.modifiers.map((group) => new OptionGroup(group));
      this.takeUpcharges(this.modifiers);
    }
    if (this.images?.length) {
      this.imagefilename = imageOfGroup(this.images, settingsStore.modifierImageId);
      this.mobileimagefilename = imageOfGroup(this.images, settingsStore.modifierMobileImageId) ?? this.imagefilename;
    }
  }

  /** Whether the option is on offer at the basket's wanted time. */
  isAvailable(basket: Basket): boolean {
    if (!this.times?.length) return true;
    const wanted = basket.getTimeWanted();
    return this.times.some((window) => inTimeWindow(wanted, window, false));
  }

  /** An option's price can hide in a group that guests never see: show it on the option, and charge it only once. */
  private takeUpcharges(groups: OptionGroup[]): void {
    for (const group of groups) {
      const upcharge = group.options?.[0];
      if (this.cost || !upcharge || !group.isHidden()) continue;
      this.cost = upcharge.cost;
      upcharge.cost = 0;
    }
  }
}
