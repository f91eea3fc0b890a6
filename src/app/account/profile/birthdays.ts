import type { AbstractControl, ValidationErrors } from '@angular/forms';
import { isoDay } from '../../core/util/time/typed-day';

/** Forms hold a birthday as guests write it, "05/17/2000"; the guest's profile as "2000-05-17". */
export function birthdayToProfile(text: string): string {
  return isoDay(text) ?? text;
}

export function birthdayFromProfile(date: string | null | undefined): string {
  const [, year, month, day] = /^(\d{4})-(\d\d)-(\d\d)/.exec(date ?? '') ?? [];
  return year ? `${month}/${day}/${year}` : (date ?? '');
}

/** A day that exists, in exactly the form "MM/DD/YYYY". */
export function strictDateValidator({ value }: AbstractControl): ValidationErrors | null {
  return !value || strictDay(value) ? null : { dateInvalid: true };
}

export function notInFutureValidator({ value }: AbstractControl): ValidationErrors | null {
  const day = strictDay(value);
  const isInFuture = !!day && new Date(`${day}T00:00`).valueOf() > Date.now(); // midnight on the guest's own clock
  return isInFuture ? { dateIsInFuture: true } : null;
}

function strictDay(value: unknown): string | null {
  const text = String(value ?? '');
  return text.length === 'MM/DD/YYYY'.length ? isoDay(text) : null;
}
