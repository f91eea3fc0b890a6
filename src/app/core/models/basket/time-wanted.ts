import { BaseModel, type Source } from '../base-model';

const HOUR = 3_600_000;

/** A handoff time as the ordering service takes it: the store's wall clock. */
export class TimeWanted extends BaseModel {
  year: number | null = null;
  /** 1 to 12. */
  month: number | null = null;
  day: number | null = null;
  hour: number | null = null;
  minute: number | null = null;
  ismanualfire = false;

  constructor(source?: Source<TimeWanted>) {
    super();
    this.initialize(source);
  }

  /** The instant at which a clock at this offset from UTC, in hours, shows the time. */
  getDateObject(offsetHours = 0): Date {
    const wall = Date.UTC(
      Number(this.year),
      Number(this.month) - 1,
      Number(this.day),
      Number(this.hour),
      Number(this.minute),
    );
    return new Date(wall - offsetHours * HOUR);
  }
}
