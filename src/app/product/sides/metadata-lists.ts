import { metadataValue } from '../../core/models/menu/menu-metadata';
import type { MetadataEntry } from '../../core/models/menu/metadata-entry';
import type { LoggerService } from '../../core/util/logger-service';
import { textAt } from '../../core/util/outside-data';

type Metadata = MetadataEntry[] | null | undefined;

/** What metadata holds as JSON text under a key; null when there is none, or it can't be read. */
export function parsedMetadata(metadata: Metadata, key: string, logger: LoggerService): unknown {
  const text = metadataValue(metadata, key);
  if (!text) return null;
  try {
    return JSON.parse(text.replaceAll('\\', '')); // some menus escape every quote once more than JSON needs
  } catch (failure) {
    logger.error('Error Parsing JSON: ', failure);
    logger.log('INVALID JSON: ', text);
    return null;
  }
}

/** A list that metadata spells out as JSON text; null when there is none, or none that can be read. */
export function metadataList(metadata: Metadata, key: string, logger: LoggerService): unknown[] | null {
  const list = parsedMetadata(metadata, key, logger);
  return Array.isArray(list) ? list : null;
}

/** Whether a dish or an option carries the icon of a diet or a flavour, such as "vegan". */
export function hasFlavorIcon(metadata: Metadata, key: string, logger: LoggerService): boolean {
  return metadataList(metadata, 'flavor-preference-data', logger)?.some((icon) => textAt(icon, 'key') === key) ?? false;
}
