import { BaseModel, type Source } from './base-model';

/** Options that a caller adds to those of a modal. */
export class ModalOptions extends BaseModel {
  /** Always. */
  default?: Record<string, any>;
  /** Also on a narrow window (`modalMobileBreakpoint`). */
  mobile?: Record<string, any>;

  constructor(source?: Source<ModalOptions>) {
    super();
    this.initialize(source);
  }
}
