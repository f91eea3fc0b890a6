import { LoggerService } from '../../util/logger-service';
import { AvailabilityRange } from './availability-range';
import type { Menu } from './menu';
import type { MenuImage } from './menu-details';
import { MetadataEntry } from './metadata-entry';
import { isReadable } from './weekly-windows';

type Metadata = MetadataEntry[] | null | undefined;

/** The metadata of a menu record as models. The API sends a record in place of an empty list here and there: that stays. */
export function metadataEntries(metadata: Metadata, owner: string, source: unknown): MetadataEntry[] | undefined {
  if (Array.isArray(metadata)) return metadata.map((entry) => new MetadataEntry(entry));
  if (metadata) new LoggerService(owner).warn('Invalid metadata detected:', source, metadata);
  return metadata as MetadataEntry[] | undefined;
}

export function hasMetadata(metadata: Metadata, key: string, value: string): boolean {
  return Array.isArray(metadata) && metadata.some((entry) => entry.key === key && entry.value === value);
}

export function metadataValue(metadata: Metadata, key: string): string | undefined {
  return (Array.isArray(metadata) && metadata.find((entry) => entry.key === key)?.value) || undefined;
}

/** Hidden option groups carry upcharges and kitchen notes; their defaults are chosen unseen. */
export function isHiddenGroup(group: { metadata?: Metadata; description?: string | null }): boolean {
  return hasMetadata(group.metadata, 'display', 'hidden') || !!group.description?.toLowerCase().includes('hidden');
}

/** The availability windows that metadata spells out as JSON text; an unreadable one is logged and left out. */
export function metadataAvailability(
  metadata: Metadata,
  name: unknown,
  menu: Menu | null | undefined,
  logger: LoggerService,
): AvailabilityRange[] {
  if (!Array.isArray(metadata)) return [];
  return metadata
    .filter((entry) => entry.key?.includes('availability'))
    .flatMap((entry) => {
      try {
        // Some menus escape every quote once more than JSON needs.
        return JSON.parse(String(entry.value).replaceAll('\\', '')) ?? [];
      } catch (failure) {
        logger.error(`metadata error in: ${name}`, entry.value, failure);
        return [];
      }
    })
    .map((window) => new AvailabilityRange(window, menu))
    .filter((range) => {
      const isRange = isReadable(range.day, range.startTime, range.endTime);
      if (!isRange) logger.error(`metadata error in: ${name}`, range);
      return isRange;
    });
}

/** The file name of the first image of a group, as the settings name it. */
export function imageOfGroup(images: MenuImage[] | null | undefined, group: string | undefined): string | undefined {
  return Array.isArray(images) ? images.find((image) => image.groupname === group)?.filename : undefined;
}
