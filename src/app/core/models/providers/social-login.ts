import { BaseModel, type Source } from '../base-model';

/** Sign-in with another service's token; also the platform's answer to it. */
export class SocialLogin extends BaseModel {
  static readonly PROVIDER_GOOGLE = 'google';
  provider?: string;
  providertoken?: string;
  provideruserid?: string;
  contactnumber?: string;
  basketid?: string;
  authtoken?: string | null;
  /** The account service's own tokens, in its answer. */
  cognito?: object;

  constructor(source?: Source<SocialLogin>) {
    super();
    this.initialize(source);
  }
}
