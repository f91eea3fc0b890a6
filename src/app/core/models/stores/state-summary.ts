import { BaseModel, type Source } from '../base-model';

/** A state or province that has stores. */
export class StateSummary extends BaseModel {
  /** "CA"; `displayName` is "California". */
  name?: string;
  displayName?: string;

  constructor(source?: Source<StateSummary>) {
    super();
    this.initialize(source);
  }
}
