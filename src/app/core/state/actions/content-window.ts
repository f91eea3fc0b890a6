import type { CmsContent } from '../../models/screens/cms-content';

const DAY_MINUTES = 24 * 60;

/** Whether managed content is to be shown at this moment: its period, its hours of the day and its weekdays. */
export function isShownAt(content: CmsContent, now: Date): boolean {
  if (!content.isActive) return false;
  if (content.startsAt && now < new Date(content.startsAt)) return false;
  if (content.endsAt && now > new Date(content.endsAt)) return false;

  const minute = now.getHours() * 60 + now.getMinutes();
  const start = minuteOf(content.startTime) ?? 0;
  const end = minuteOf(content.endTime) ?? DAY_MINUTES;
  const isOvernight = start >= end; // 10:00 PM to 2:00 AM
  const isInHours = isOvernight ? minute >= start || minute <= end : minute >= start && minute <= end;
  if (!isInHours) return false;

  const days = content.daysOfWeek?.toLowerCase();
  return !days || days.includes(weekday(now, 0)) || (isOvernight && days.includes(weekday(now, -1)));
}

/** Minutes since midnight of "9:30 PM". */
function minuteOf(time: string | null | undefined): number | null {
  const [, hour, minute, half] = /^\s*(\d{1,2}):(\d\d)\s*([AP])M/i.exec(time ?? '') ?? [];
  return hour ? (Number(hour) % 12) * 60 + Number(minute) + (half.toUpperCase() === 'P' ? DAY_MINUTES / 2 : 0) : null;
}

function weekday(now: Date, shift: number): string {
  const day = new Date(now.getFullYear(), now.getMonth(), now.getDate() + shift);
  return day.toLocaleDateString('en-US', { weekday: 'long' }).toLowerCase();
}
