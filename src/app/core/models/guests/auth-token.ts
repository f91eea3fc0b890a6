import { sessionCipher } from '../../util/session-cipher';
import { BaseModel, type Source } from '../base-model';
import { copyOf } from '../model-conversion';

/** Some of the platform's answers have names of their own for the token and its end. */
export type AuthTokenSource = AuthToken & { authToken?: string; authExpiresAt?: number };

/** The session token of the platform and the refresh token behind it. */
export class AuthToken extends BaseModel {
  token?: string;
  /** Milliseconds since 1970. */
  expiresAt?: number;
  /** Enciphered: state and storage never hold it in clear. */
  refreshToken?: string;
  /** True once `refreshToken` is enciphered. */
  ready?: boolean;

  constructor(source?: Source<AuthTokenSource>) {
    super();
    this.initialize(wrapped(source));
  }

  /**
   * The refresh token in clear. Only the session token that came with it opens it, so each renewal builds a new record
   * from the server's answer instead of changing this one.
   */
  getRefreshToken(): string | null {
    return this.refreshToken && this.token ? sessionCipher().decipher(this.refreshToken, phraseOf(this.token)) : null;
  }
}

/** A copy of the source with the platform's names translated and the refresh token enciphered. */
export function wrapped<T extends AuthTokenSource>(source: Source<T>): Partial<T> | null {
  if (!source) return null;
  const copy = copyOf<T>(source);
  copy.token ??= copy.authToken;
  copy.expiresAt ??= copy.authExpiresAt;
  if (copy.refreshToken && !copy.ready) {
    copy.refreshToken = sessionCipher().encipher(copy.refreshToken, phraseOf(copy.token));
    copy.ready = true;
    // The server's answer itself may end up in the state; it must not carry the open token there.
    Object.assign(source, { refreshToken: copy.refreshToken, ready: true });
  }
  return copy;
}

function phraseOf(token: unknown): string {
  return String(token ?? '').replace(/[^A-Za-z]/g, '');
}
