import { Injectable, InjectionToken, inject } from '@angular/core';

/** What a social service tells of its user. */
export interface SocialUser {
  provider: string;
  id: string;
  authToken: string;
  idToken: string | null;
  email: string | null;
  name: string | null;
  photoUrl: string | null;
  firstName: string | null;
  lastName: string | null;
  authorizationCode: string;
  response: unknown;
}

export interface SocialLoginProvider {
  signIn(): Promise<SocialUser>;
}

export interface SocialAuthConfig {
  autoLogin: boolean;
  providers: { id: string; provider: SocialLoginProvider }[];
}

export const SocialAuthServiceConfig = new InjectionToken<SocialAuthConfig>('SocialAuthServiceConfig');

/** Sign-in on the web with a social service, by the service's id. `FacebookLoginModule` provides it with its services. */
@Injectable()
export class SharedSignInService {
  private readonly config = inject(SocialAuthServiceConfig);

  signIn(providerId: string): Promise<SocialUser> {
    return this.executeLogin(providerId);
  }

  async executeLogin(providerId: string): Promise<SocialUser> {
    const entry = this.config.providers.find(({ id }) => id === providerId);
    if (!entry) throw new Error(`Unknown sign-in provider: ${providerId}`);
    return entry.provider.signIn();
  }
}
