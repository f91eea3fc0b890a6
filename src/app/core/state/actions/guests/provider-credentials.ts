/*
 * Picks the class of a sign-in request from the configured provider and the kind of credentials.
 * It keeps no state and hands back either a new object or the very one it was given, so the class
 * of the result tells the caller whether a conversion took place.
 */
import { CognitoLogin } from '../../../models/providers/cognito-login';
import type { Credentials } from '../../../models/guests/credentials';
import { SsoProviderType } from '../../../models/enumerations';
import { Login } from '../../../models/guests/login';
import type { LoyaltySignUpUser } from '../../../models/providers/loyalty-sign-up-user';
import { ParLogin } from '../../../models/providers/par-login';
import { ParSignUp } from '../../../models/providers/par-sign-up';
import { PunchhLogin } from '../../../models/providers/punchh-login';
import { PunchhSignUp } from '../../../models/providers/punchh-sign-up';
import { SessionMLogin } from '../../../models/providers/session-m-login';

const { SESSIONM, PUNCHH, PAR, COGNITO } = SsoProviderType;

/** A sign-up serves as a sign-in too. */
export type SignIn = Credentials & { user?: LoyaltySignUpUser };

/** Puts an e-mail sign-in into the form that the sign-in provider reads; anything else stays as it is. */
export function providerCredentials(
  credentials: SignIn,
  ssoProvider: string | undefined,
  challengeResponse?: string | null,
): SignIn {
  if (credentials instanceof Login) {
    const fields = { email: credentials.login, password: credentials.password };
    if (ssoProvider === SESSIONM) return new SessionMLogin(fields);
    if (ssoProvider === PUNCHH) return new PunchhLogin(fields);
    if (ssoProvider === PAR) return new ParLogin(fields);
    // This is the one form that carries the answer to a challenge.
    if (ssoProvider === COGNITO) return new CognitoLogin({ ...fields, response: challengeResponse });
  }
  // With PAR a PunchhSignUp still becomes a PunchhLogin. A ParSignUp is converted for PAR alone;
  // with PUNCHH it falls through unchanged, and authenticate then refuses it.
  if (credentials instanceof PunchhSignUp && (ssoProvider === PUNCHH || ssoProvider === PAR))
    return new PunchhLogin({ ...credentials.user });
  if (credentials instanceof ParSignUp && ssoProvider === PAR) return new ParLogin({ ...credentials.user });
  return credentials;
}
