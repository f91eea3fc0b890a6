/*
 * Holds a reward store's id, which is undefined without a source.
 */
import { BaseModel, type Source } from '../base-model';

export class SessionMRewardStore extends BaseModel {
  id?: string;

  constructor(source?: Source<SessionMRewardStore>) {
    super();
    this.initialize(source);
  }
}
