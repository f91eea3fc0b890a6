/** The slide that a review prompt is on. */
export enum AppReviewMode {
  INIT = 'init',
  NEGATIVE = 'negative',
  FEEDBACK = 'feedback',
  THANK_YOU = 'thank_you',
}

export enum AppReviewOutcome {
  GOOD = 'good',
  BAD = 'bad',
  DO_NOT_ASK_AGAIN = 'do_not_ask_again',
  /** No answer: the guest is asked another time. */
  DISMISS = 'dismiss',
}

/** What the brand's team gets when a guest tells what went wrong. */
export interface ReviewFeedback {
  outcome: AppReviewOutcome.BAD;
  issue_category: string | null;
  description: string | null;
  customer_name: string | null;
  customer_email: string | null;
  date: string;
  platform: string;
  app_version: string | null;
  orderId: string | null;
}
