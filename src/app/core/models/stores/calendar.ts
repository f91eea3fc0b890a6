import { BaseModel, type Source } from '../base-model';
import { CalendarRange } from './calendar-range';
import { copyOf } from '../model-conversion';

/** Opening hours for one purpose: "business", "delivery", "dispatch", "curbsidepickup", "drivethru" or "carryout". */
export class Calendar extends BaseModel {
  id: number | null = null;
  label: string | null = null;
  store_id: number | null = null;
  type: string | null = null;
  created_at: string | null = null;
  updated_at: string | null = null;
  ranges: CalendarRange[] | null = null;
  utcoffset: number | null = null;
  /** "HH:mm", for menu items sold from "open" to "close". The API seldom sends them. */
  start?: string;
  end?: string;

  constructor(source?: Source<Calendar>) {
    super();
    const copy = copyOf<Calendar>(source);
    if (copy.ranges)
      copy.ranges = copy.ranges.map((range) => new CalendarRange({ ...range, utcoffset: copy.utcoffset }));
    this.initialize(copy);
  }
}
