import { hasMetadata } from '../../core/models/menu/menu-metadata';
import type { MetadataEntry } from '../../core/models/menu/metadata-entry';
import type { LoggerService } from '../../core/util/logger-service';
import { parsedMetadata } from '../sides/metadata-lists';
import type { OptionControl } from './form-controls';
import type { ProductForm } from './product-form';

const PIZZA = 'pizza-option|pizza-display|pizza-topping|topping-quantity|pizza-side-option';

/**
 * What a product's metadata holds as JSON text under a key: of a list the element that the sub-key names, without a sub-key
 * the only element or the whole value.
 */
export function metadataJson(
  metadata: MetadataEntry[] | null | undefined,
  key: string,
  subKey: string | undefined,
  logger: LoggerService,
): unknown {
  const value = parsedMetadata(metadata, key, logger);
  if (subKey) return (Array.isArray(value) && value.find((entry) => entry?.key === subKey)?.value) || null;
  return Array.isArray(value) && value.length === 1 ? value[0] : value;
}

/** The metadata that makes a control part of a pizza, such as which half a topping goes on. */
export function pizzaEntry(control: OptionControl, keyPattern?: string, value?: string): MetadataEntry | null {
  const metadata: MetadataEntry[] | null = control.value.metadata;
  if (!Array.isArray(metadata) || (value && !keyPattern)) return null;
  const keys = new RegExp(keyPattern ?? PIZZA);
  return metadata.find((entry) => keys.test(entry.key ?? '') && (!value || entry.value === value)) ?? null;
}

/** A product's main group can ask for a choice that holds no choices of its own. */
export function canNestItems(control: OptionControl, form: ProductForm): boolean {
  const isTop = form.isTopTier(control, form.productFormGroup);
  return !(isTop && hasMetadata(control.value.metadata, 'group-top', 'true'));
}
