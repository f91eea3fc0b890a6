import type { AbstractControl, ValidationErrors } from '@angular/forms';

/** Forms hold a birthday as guests write it, "05/17/2000"; the guest's profile as "2000-05-17". */
export function birthdayToProfile(text: string): string {
  const [month, day, year] = text.split('/');
  return [year, month, day].join('-');
}

export function birthdayFromProfile(date: string | null | undefined): string {
  const [, year, month, day] = /^(\d{4})-(\d\d)-(\d\d)/.exec(date ?? '') ?? [];
  return year ? `${month}/${day}/${year}` : (date ?? '');
}

/** A day that exists, in exactly the form "MM/DD/YYYY". */
export function strictDateValidator({ value }: AbstractControl): ValidationErrors | null {
  return !value || parse(value) ? null : { dateInvalid: true };
}

export function notInFutureValidator({ value }: AbstractControl): ValidationErrors | null {
  const date = parse(value);
  return date && date.valueOf() > Date.now() ? { dateIsInFuture: true } : null;
}

/** Midnight on the guest's own clock. */
function parse(text: unknown): Date | null {
  const [, month, day, year] = (/^(\d\d)\/(\d\d)\/(\d{4})$/.exec(String(text ?? '')) ?? []).map(Number);
  if (!month) return null;
  const date = new Date(2000, 0, 1);
  date.setFullYear(year, month - 1, day); // a year below 100 would count from 1900 in the constructor
  return date.getMonth() === month - 1 && date.getDate() === day ? date : null;
}
