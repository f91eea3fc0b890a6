import { BaseModel, type Source } from '../base-model';

const HOUR = 3_600_000;

/** Session token of the hosted card fields. */
export class OloCheckoutToken extends BaseModel {
  accesstoken?: string;
  ttlInHours = 2;
  /** Milliseconds since 1970: when this record was built, whatever its source says. */
  createdAt: number;

  constructor(source?: Source<OloCheckoutToken>) {
    super();
    this.initialize(source);
    this.createdAt = Date.now();
  }

  isValid(): boolean {
    return Math.floor((Date.now() - this.createdAt) / HOUR) < this.ttlInHours;
  }
}
