import { BaseModel, type Source } from '../base-model';
import type { Menu } from './menu';
import { copyOf } from '../model-conversion';
import { WEEKDAYS } from './weekly-windows';

/** When, and at which stores, the menu's metadata lets a product be ordered. */
export class AvailabilityRange extends BaseModel {
  /** English weekday names, or "everyday", "weekdays", "weekends" as written. */
  day: string[] = ['everyday'];
  /** "HH:mm". */
  startTime = '00:00';
  endTime = '23:59';
  /** References of the stores that it holds for; empty or absent: all. */
  storeIds?: string[];

  constructor(source?: Source<AvailabilityRange>, menu?: Menu | null) {
    super();
    if (!source) return;
    const copy = copyOf<AvailabilityRange>(source);
    const hours = menu?.restaurant?.getBusinessHours();
    copy.day = weekdays(copy.day);
    const storeIds = String(source.storeIds ?? '').split(','); // also written as a list, or as numbers
    copy.storeIds = storeIds.map((id) => id.trim()).filter(Boolean);
    if (!copy.startTime || /^open$/i.test(copy.startTime)) copy.startTime = hours?.start ?? '00:00';
    if (!copy.endTime || /close/i.test(copy.endTime) || copy.endTime === '24:00') copy.endTime = hours?.end ?? '23:59';
    this.initialize(copy);
  }
}

function weekdays(days: unknown): string[] {
  if (days == null) return ['everyday'];
  const list = Array.isArray(days) ? days : String(days).split(',');
  return list.map((entry) => {
    const text = String(entry).trim();
    if (/weekend|weekday|everyday/i.test(text)) return text;
    return (
      WEEKDAYS[Number(text || NaN)] ??
      WEEKDAYS.find((day) => text.length > 1 && day.toLowerCase().startsWith(text.toLowerCase())) ??
      text
    );
  });
}
