import type { MobileAppSettings } from '../../../core/models/screens/mobile-app-settings';

const MONTHS_BETWEEN = 3;

/** Guests are asked for a review once in three months, and never again when they said so. */
export function isReviewDue({ lastAppReview, saidDoNotAskAboutReview }: MobileAppSettings, now: Date): boolean {
  if (saidDoNotAskAboutReview) return false;
  const due = new Date(lastAppReview ?? 0);
  const day = due.getDate();
  due.setMonth(due.getMonth() + MONTHS_BETWEEN);
  if (due.getDate() !== day) due.setDate(0); // three months after November 30 is the last day of February
  return !(now < due); // a date that can't be read is none
}
