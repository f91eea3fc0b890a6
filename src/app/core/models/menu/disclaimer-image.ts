/*
 * A plain record of one picture of a disclaimer, flagged as the default unless its source says
 * otherwise.
 */
import { BaseModel, type Source } from '../base-model';

export class DisclaimerImage extends BaseModel {
  groupname: string | null = null;
  description: string | null = null;
  filename: string | null = null;
  url: string | null = null;
  isdefault = true;

  constructor(source?: Source<DisclaimerImage>) {
    super();
    this.initialize(source);
  }
}
