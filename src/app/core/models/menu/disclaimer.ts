import { BaseModel, type Source } from '../base-model';
import { DisclaimerImage } from './disclaimer-image';
import { withModels } from '../model-conversion';

/** A legal note of a store's menu; pages show its image wherever the text names its code. */
export class Disclaimer extends BaseModel {
  code: string | null = null;
  name: string | null = null;
  disclaimer: string | null = null;
  images: DisclaimerImage[] = [];

  constructor(source?: Source<Disclaimer>) {
    super();
    this.initialize(withModels(source, { images: DisclaimerImage }));
    this.images ??= [];
  }
}
