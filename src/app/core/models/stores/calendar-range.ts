import { OffsetDate } from '../../util/time/offset-date';
import { BaseModel, type Source } from '../base-model';
import { copyOf } from '../model-conversion';

/** One stretch of opening hours on a certain date. */
export class CalendarRange extends BaseModel {
  calendar_id: number | null = null;
  id: number | null = null;
  /** "Sun" to "Sat". */
  weekday: string | null = null;
  /** The store's text as long as its offset is unknown. */
  start: OffsetDate | null = null;
  end: OffsetDate | null = null;
  utcoffset: number | null = null;
  created_at: string | null = null;
  updated_at: string | null = null;

  constructor(source?: Source<CalendarRange>) {
    super();
    const copy = copyOf<CalendarRange>(source);
    if (copy.utcoffset != null) {
      if (copy.start && !(copy.start instanceof OffsetDate)) copy.start = OffsetDate.from(copy.start, copy.utcoffset);
      if (copy.end && !(copy.end instanceof OffsetDate)) copy.end = OffsetDate.from(copy.end, copy.utcoffset);
    }
    this.initialize(copy);
  }
}
