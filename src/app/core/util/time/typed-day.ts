/** A day as guests type it, month first: "02/29/2004" or "2/29/2004" as "2004-02-29". Null when there is no such day. */
export function isoDay(text: string | null | undefined): string | null {
  const [, month, day, year] = /^(\d{1,2})\/(\d{1,2})\/(\d{4})$/.exec(text ?? '') ?? [];
  if (!year) return null;
  const iso = `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`;
  return new Date(`${iso}T00:00Z`).getUTCDate() === Number(day) ? iso : null;
}
