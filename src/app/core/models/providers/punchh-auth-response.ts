/*
 * Splits the answer into a token model and a user model, storing what arrives as `access_token`
 * under `oauth`.
 */
import { BaseModel, type Source } from '../base-model';
import { OAuthToken } from '../guests/oauth-token';
import { PunchhUser } from './punchh-user';

/** The loyalty service's answer to a new account or a social sign-in. */
export class PunchhAuthResponse extends BaseModel {
  oauth: OAuthToken | null = null;
  user: PunchhUser | null = null;

  constructor(answer?: { access_token?: Source<OAuthToken>; user?: Source<PunchhUser> } | null) {
    super();
    // Without an answer both halves stay null; with one, a missing half is null on its own, so
    // check each.
    if (!answer) return;
    this.initialize({
      ...answer,
      oauth: answer.access_token ? new OAuthToken(answer.access_token) : null,
      user: answer.user ? new PunchhUser(answer.user) : null,
    });
  }
}
