import { Injectable } from '@angular/core';
import type { MetadataEntry } from '../models/menu/metadata-entry';

@Injectable({ providedIn: 'root' })
export class MetadataService {
  findMetadataValue(key: string, metadata: MetadataEntry[] | null | undefined): string | null {
    // The API sends a record in place of an empty list here and there.
    return Array.isArray(metadata) ? (metadata.find((entry) => entry.key === key)?.value ?? null) : null;
  }
}
