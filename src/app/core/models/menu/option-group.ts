import { BaseModel, type Source } from '../base-model';
import { isHiddenGroup, metadataEntries } from './menu-metadata';
import type { MetadataEntry } from './metadata-entry';
import { ProductOption } from './product-option';

/** A question about a product, such as "Choose your bun", with its limits and options. */
export class OptionGroup extends BaseModel {
  id?: number;
  product_id?: number;
  parentchoiceid?: number | null;
  parent_option_id?: number;
  description?: string;
  explanationtext?: string | null;
  mandatory?: boolean;
  created_at?: string;
  updated_at?: string;
  minselects!: number;
  maxselects!: number;
  minchoicequantity!: number;
  maxchoicequantity!: number;
  minaggregatequantity!: number;
  maxaggregatequantity!: number;
  choicequantityincrement!: number;
  /** 1 or 0, like `hidechoicecost`. */
  supportschoicequantities!: number;
  hidechoicecost!: number;
  metadata?: MetadataEntry[];
  options!: ProductOption[];

  constructor(source?: Source<OptionGroup>) {
    super();
    if (!source) return;
    // Menus have thousands of groups and options, so these two copy their source once and convert the copy in place.
    this.initialize(source);
    this.minselects = Number(this.minselects);
    this.maxselects = Number(this.maxselects);
    this.minchoicequantity = Number(this.minchoicequantity);
    this.maxchoicequantity = Number(this.maxchoicequantity);
    this.minaggregatequantity = Number(this.minaggregatequantity);
    this.maxaggregatequantity = Number(this.maxaggregatequantity);
    this.choicequantityincrement = Number(this.choicequantityincrement);
    this.supportschoicequantities = Number(this.supportschoicequantities);
    this.hidechoicecost = Number(this.hidechoicecost);
    if (this.description) this.description = this.description.replace(':', '');
    this.metadata = metadataEntries(this.metadata, 'OptionGroup', source);
    this.options = (this.options ?? []).map((option) => new ProductOption(option));
  }

  isHidden(): boolean {
    return isHiddenGroup(this);
  }
}
