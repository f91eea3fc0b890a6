import { metadataValue } from '../../core/models/menu-metadata';
import type { MetadataEntry } from '../../core/models/metadata-entry';
import type { LoggerService } from '../../core/util/logger-service';

type Metadata = MetadataEntry[] | null | undefined;

/** A list that metadata spells out as JSON text; null when there is none, or none that can be read. */
export function metadataList(metadata: Metadata, key: string, logger: LoggerService): any[] | null {
  const text = metadataValue(metadata, key);
  if (!text) return null;
  try {
    const list: unknown = JSON.parse(text.replaceAll('\\', '')); // some menus escape every quote once more than JSON needs
    return Array.isArray(list) ? list : null;
  } catch (failure) {
    logger.error('Error Parsing JSON: ', failure);
    logger.log('INVALID JSON: ', text);
    return null;
  }
}

/** Whether a dish or an option carries the icon of a diet or a flavour, such as "vegan". */
export function hasFlavorIcon(metadata: Metadata, key: string, logger: LoggerService): boolean {
  return metadataList(metadata, 'flavor-preference-data', logger)?.some((icon) => icon?.key === key) ?? false;
}
