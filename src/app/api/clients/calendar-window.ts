/** The query that asks a store call for opening hours: from yesterday, for stores open past midnight, to `days` ahead. */
export function calendarWindow(days: number, now = new Date()): [string, string][] {
  return [
    ['quorva', 'calendars'],
    ['quorva_calendars_from', dateText(now, -1)],
    ['quorva_calendars_to', dateText(now, days)],
  ];
}

/** The local date so many days after a moment, as "YYYYMMDD". */
export function dateText(moment: Date, days: number): string {
  const date = new Date(moment);
  date.setDate(date.getDate() + days);
  const two = (value: number) => String(value).padStart(2, '0');
  return `${date.getFullYear()}${two(date.getMonth() + 1)}${two(date.getDate())}`;
}
