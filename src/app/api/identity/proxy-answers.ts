import type { CognitoPendingUser } from '../../core/models/providers/cognito-pending-user';
import type { PunchhUser } from '../../core/models/providers/punchh-user';
import type { User } from '../../core/models/guests/user';

// What the platform's proxies of the other services answer, as far as it is read before it becomes a model.

export interface PunchhSignInAnswer {
  access_token: { token: string; refresh_token?: string };
  user?: PunchhUser;
}

/** The guest, bare or wrapped. */
export type PunchhUserAnswer = PunchhUser & { user?: PunchhUser };

/** Anything but the status "ok" is a refusal, and has `errors` in place of the rest. */
export type SessionMAnswer<Rest> = Rest & { status: string; errors?: object };

/** The offers service puts everything under `payload`. */
export type OffersAnswer<Payload> = { payload: Payload };

/** A guest of the service's own gets a code to fetch the account with; any other comes at once, bare or wrapped. */
export type CognitoSignInAnswer = User & { code: string; user?: User };

export type CognitoSignUpAnswer = User & CognitoPendingUser & { cognito?: CognitoPendingUser };
