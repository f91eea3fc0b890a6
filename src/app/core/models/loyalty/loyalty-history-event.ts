/*
 * Cleans an entry's texts and dates once, in the constructor, and works out the signed points on
 * each read. The cleaning is done on a shallow copy, so the caller's object keeps its own values.
 */
import { OffsetDate } from '../../util/time/offset-date';
import { BaseModel, type Source } from '../base-model';
import { LoyaltyHistoryEventType } from '../enumerations';

/** An entry of the guest's loyalty history. */
export class LoyaltyHistoryEvent extends BaseModel {
  event_title?: string;
  event_value?: string | number;
  description?: string;
  date?: OffsetDate | null;
  event_expiry?: OffsetDate | null;
  event_type?: string;

  constructor(source?: Source<LoyaltyHistoryEvent>) {
    super();
    if (!source) return;
    const copy = { ...source };
    // Only the first "punches" in each text goes, in upper or lower case; numbers are left alone.
    for (const name of ['event_title', 'event_value', 'description'] as const) {
      const text = copy[name];
      if (typeof text === 'string') copy[name] = text.replace(/punches/i, '');
    }
    if (typeof copy.event_value === 'string') copy.event_value = copy.event_value.replace('(0)', '');
    // Empty dates stay as they are, and an `OffsetDate` is not converted again.
    for (const name of ['date', 'event_expiry'] as const) {
      if (copy[name] && !(copy[name] instanceof OffsetDate)) copy[name] = deviceDate(copy[name] as string | number);
    }
    this.initialize(copy);
  }

  /** "-150" for a redemption of "(150)"; nothing for one that took no points. */
  get event_value_points(): string | number | undefined {
    if (this.event_type !== LoyaltyHistoryEventType.REDEMPTION) return this.event_value;
    const points = String(this.event_value ?? '').replace(/[{}()]/g, '');
    return points === '0' || points === 'Item' || points === '' ? '' : `-${points}`;
  }
}

/**
 * `getTimezoneOffset` counts minutes behind UTC, hence the minus: two hours ahead gives -120,
 * which becomes 2.
 */
function deviceDate(value: string | number): OffsetDate {
  const moment = new Date(value);
  return OffsetDate.at(moment, -moment.getTimezoneOffset() / 60);
}
