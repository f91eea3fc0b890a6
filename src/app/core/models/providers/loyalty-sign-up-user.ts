import type { PunchhUser } from './punchh-user';

/** A new guest, in the loyalty service's names. */
export type LoyaltySignUpUser = Partial<PunchhUser> & { password?: string };
