/*
 * Keeps a menu's legal notes together with the path to their images; the constructor turns the
 * listed records into models before it takes them over.
 */
import { BaseModel, type Source } from '../base-model';
import { Disclaimer } from './disclaimer';
import { withModels } from '../model-conversion';

export class DisclaimerList extends BaseModel {
  /** Put in front of the images' file names. */
  imagepath: string | null = null;
  disclaimers: Disclaimer[] = [];

  constructor(source?: Source<DisclaimerList>) {
    super();
    this.initialize(withModels(source, { disclaimers: Disclaimer }));
  }
}
