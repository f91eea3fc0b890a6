import { BaseModel, type Source } from './base-model';

/** A state or province that has stores. */
export class StateSummary extends BaseModel {
  displayName?: string;

  constructor(source?: Source<StateSummary>) {
    super();
    this.initialize(source);
  }
}
