import { BaseModel, type Source } from '../base-model';

export class ThanxLogin extends BaseModel {
  /** Authorisation code that the service handed out. */
  code?: string;

  constructor(source?: Source<ThanxLogin>) {
    super();
    this.initialize(source);
  }
}
