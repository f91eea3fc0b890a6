import type { Credentials, SocialCredentials } from '../models/guests/credentials';
import type { PasswordChange } from '../models/guests/password-change';
import type { PendingConfirmation } from '../models/guests/pending-confirmation';
import type { ProviderProfile } from '../models/providers/provider-profile';
import type { SocialLogin } from '../models/providers/social-login';
import type { User } from '../models/guests/user';

/** Extra wishes for a sign-in request. */
export interface SignInOptions {
  headers?: Record<string, string | number | boolean>;
}

/**
 * What keeps the guests' accounts must answer this. The facade knows the provider by nothing else, so an operation that
 * a provider lacks either gives nothing or rejects with `{ error: text }`; neither sends a request. A refused request
 * rejects with the HTTP failure as it came.
 */
export interface SsoProvider {
  /** One of `SsoProviderType`. */
  getProvider(): string;
  /** Confirms an account with the code that the guest received; nothing where accounts need no confirmation. */
  verifyUser(details: unknown): Promise<User | undefined>;
  login(credentials: Credentials, challengeResponse?: string | null, options?: SignInOptions): Promise<User>;
  /** The new guest, signed in, or a record that awaits the confirmation code. */
  createUser(signUp: unknown, challengeResponse?: string | null): Promise<User | PendingConfirmation>;
  /** The provider's own record of the changed profile. */
  updateUser(changes: unknown, user?: User | null): Promise<ProviderProfile>;
  /** The signed-in guest; a provider with sessions renews one that is about to end. */
  refreshAuthentication(refusedToken?: string | null): Promise<User>;
  /** The provider's own record of the guest; `fresh` asks the server even when the answer is known. */
  getUser(user?: User | null, fresh?: boolean): Promise<ProviderProfile>;
  updatePassword(change: PasswordChange, user?: User | null): Promise<unknown>;
  forgotPassword(email: string): Promise<unknown>;
  /** Signs in with another service's token and creates the account when there is none. */
  getOrCreateFromSocial(login: SocialCredentials, phone?: string | null): Promise<User>;
  connectWithFacebook(login: unknown): Promise<ProviderProfile>;
  connectWithApple(login: unknown): Promise<ProviderProfile>;
  connectWithGoogle(login: unknown): Promise<ProviderProfile>;
  authWithAccessCode(code: string, redirectUri: string): Promise<User>;
  /** Whether the value is this provider's own profile record. */
  checkProfileInstance(profile: unknown): boolean;
  logout(user?: User | null): Promise<unknown>;
  /** The classic account behind the provider's token, for providers that link one. */
  syncProfileToOlo(login: SocialLogin): Promise<User | undefined>;
  deleteUser(): Promise<unknown>;
  /** Sets a new password with the code from the reset mail. */
  confirmForgotPassword(details: unknown): Promise<unknown>;
  resendConfirmationCode(email: string): Promise<unknown>;
}
