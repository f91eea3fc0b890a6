import type { AppleSignIn } from '../providers/apple-sign-in';
import type { OAuthToken } from './oauth-token';

/** What the providers read of a sign-in, whichever record holds it. */
export interface Credentials {
  /** The e-mail address stands in one of these two. */
  login?: string;
  email?: string;
  password?: string;
  /** Authorisation code of a hosted sign-in. */
  code?: string;
  /** A social service, with its token. */
  provider?: string;
  authToken?: string;
}

/** A sign-in with another service's token. The services and the forms each have their own names for the guest's data. */
export interface SocialCredentials extends Pick<AppleSignIn, 'user' | 'state'> {
  provider?: string;
  providertoken?: string;
  provideruserid?: string;
  phone?: string;
  contactnumber?: string;
  firstname?: string;
  firstName?: string;
  lastname?: string;
  lastName?: string;
  email?: string;
  emailaddress?: string;
  emailAddress?: string;
  emailOptIn?: boolean;
  signupChannel?: string;
  redirectUri?: string;
  redirect_uri?: string;
}

/** The tokens that a provider or another site of the brand hands over, at times with the guest's phone number. */
export interface HandedToken extends Partial<OAuthToken> {
  contactnumber?: string;
  contactdetails?: string;
  phone?: string;
}
