import { BaseModel, type Source } from '../base-model';

/** One pair of the metadata that steers how products, options and categories behave; the value is often JSON text. */
export class MetadataEntry extends BaseModel {
  key: string | null = null;
  value: string | null = null;

  constructor(source?: Source<MetadataEntry>) {
    super();
    this.initialize(source);
  }
}
