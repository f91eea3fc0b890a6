import { BaseModel } from '../base-model';

/** What a call to the loyalty service rejects with when its answer is not "ok": the fields of the answer's `errors`. */
export class SessionMError extends BaseModel {
  constructor(answer?: { errors?: object } | null) {
    super();
    this.initialize(answer?.errors);
  }
}
