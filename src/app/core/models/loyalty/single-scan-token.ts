import { LoggerService } from '../../util/logger-service';
import { BaseModel, type Source } from '../base-model';

/** So long before its end a code is no longer shown: the guest still has to reach the till. */
const MARGIN_MS = 60_000;
/** By the device's own count, since its clock may be wrong: so long a code is shown at most. */
export const USUAL_LIFE_MS = 240_000;

const logger = new LoggerService('SingleScanToken');

/** A code that the restaurant's scanner takes once. */
export class SingleScanToken extends BaseModel {
  single_scan_code = '';
  /** Not a duration: the instant at which the code ends, as date text or in milliseconds. */
  expires_in?: string | number | null;
  receivedAt = Date.now();

  constructor(source?: Source<SingleScanToken>) {
    super();
    this.initialize(source);
  }

  /** In milliseconds; NaN when the end can't be read. */
  usableUntil(): number {
    const end = new Date(this.expires_in ?? NaN).getTime();
    if (Number.isNaN(end)) logger.error('Error parsing expiry time:', this.expires_in);
    return Math.min(end - MARGIN_MS, this.receivedAt + USUAL_LIFE_MS);
  }

  isExpired(): boolean {
    return !(Date.now() < this.usableUntil());
  }
}
