import { Injectable } from '@angular/core';
import { showsCatering } from '../../core/util/addresses/catering-site';
import { calendarWindow } from './calendar-window';
import { QuorvaLocationService } from './quorva-location-service';

const DAYS = { days: 1, weeks: 7 };

/** The brand's store client: catering is ordered weeks ahead, so its pages ask for that many weeks of opening hours. */
@Injectable({ providedIn: 'root' })
export class CustomQuorvaLocationService extends QuorvaLocationService {
  /** Decided by the page on which the app started. */
  readonly isCateringMenu = showsCatering();
  readonly cateringCalendarRange = { value: 4, unit: 'weeks' } as const;

  buildCalendarParams(amount: number, unit: keyof typeof DAYS): [string, string][] {
    return calendarWindow(amount * DAYS[unit]);
  }

  protected override openingHours(days: number): [string, string][] {
    const { value, unit } = this.cateringCalendarRange;
    return this.isCateringMenu ? this.buildCalendarParams(value, unit) : this.buildCalendarParams(days, 'days');
  }
}
