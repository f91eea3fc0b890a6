import { BaseModel, type Source } from '../base-model';

/** Options that a caller adds to those of a modal. */
export class ModalOptions extends BaseModel {
  /** Always. */
  default?: Record<string, unknown>;
  /** Also on a narrow window (`modalMobileBreakpoint`). */
  mobile?: Record<string, unknown>;

  constructor(source?: Source<ModalOptions>) {
    super();
    this.initialize(source);
  }
}
